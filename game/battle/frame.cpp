#include "game/battle/frame.h"

#include "engine/action.h"
#include "game/config/pictures.h"
#include "game/core/amount.h"
#include "game/core/texts.h"
#include "game/core/time_text.h"
#include "game/player/mission.h"
#include "game/state/state_look.h"
#include "game/ui/colors.h"

namespace {

constexpr Color kWaiting{220, 200, 160};
constexpr double kNumberAfter = 0.4;                       // as on the field

Widget part(const Widget& ui, std::string_view name, int side) { return ui[fmt::format("{}{}", name, side + 1)]; }

// The chapters of the campaign lie in twelve lands, one after the other. In the desert and in the snow the field looks like them.
std::string_view landOf(int mission) {
  constexpr std::string_view kLands[] = {"", "", "", "", "", "", "", "sand", "", "sand", "snow", ""};
  const int chapter = Mission::of(mission).chapter();
  return chapter > 0 ? kLands[static_cast<size_t>(chapter - 1) % std::size(kLands)] : "";
}

std::string groundOf(const BattleLog& log) {
  constexpr std::pair<std::string_view, int> kGrounds[] = {{BattleKind::MONSTER, 2}, {BattleKind::RES, 2}, {BattleKind::PVP, 5}};
  if (log.record["isFake"].flag()) return "ui/battle/battle_bg_6.jpg";       // a village: robbers, in the first days of a lord
  if (log.kind == BattleKind::PVE) {
    const int ground = std::abs(log.mission) % 3 + 2;
    const std::string_view land = landOf(log.mission);
    return land.empty() ? fmt::format("ui/battle/battle_bg_{}.jpg", ground) : fmt::format("battle/ground-{}-{}.png", ground, land);
  }
  const auto* const found = std::ranges::find(kGrounds, log.kind, &std::pair<std::string_view, int>::first);
  return fmt::format("ui/battle/battle_bg_{}.jpg", found != std::end(kGrounds) ? found->second : 1);
}

}  // namespace

std::array<std::optional<WaitingHero>, 3> waitingHeroes(int heroes, int now) {
  std::array<std::optional<WaitingHero>, 3> places;
  const int count = static_cast<int>(places.size());
  const bool allFit = now >= heroes && heroes <= count;
  for (int hero = 0; hero < heroes; ++hero) {
    if (hero == now) continue;                             // he fights. Who comes after him stands before those who have fought
    const int place = allFit ? hero : hero - now - 1 + (hero < now ? heroes : 0);
    if (place >= 0 && place < count) places[place] = {hero, hero < now};
  }
  return places;
}

void drawFigure(const Widget& figure, const HeroFace& hero) { figure.picture(getHeroHeadPath(getHeroIndex(hero.portrait), 2)); }
void drawLeader(const Widget& figure, const Party& party) {
  figure.show(!party.heroes.empty());
  if (!party.heroes.empty()) drawFigure(figure, party.heroes.front().face);
}

void drawParty(const Widget& flag, const Widget& name, const Party& party) {
  flag.show(party.state.has_value());
  if (party.state) flag.picture(stateLook(*party.state).flag);
  name.text(party.name);
}

BattleFrame::BattleFrame(const Widget& ui, BattleDirector& director) : BattleListener(director), ui(ui) {
  const BattleLog& log = director.log;
  ui["background"].picture(groundOf(log));
  ui["battleType"].text(battleName(log.kind));
  const bool ownLords = log.kind == BattleKind::CASTLE || log.kind == BattleKind::CITY;    // each hero may have another
  for (int side = 0; side < 2; ++side) {
    drawParty(part(ui, "flag", side), part(ui, "playername", side), log.parties[side]);
    part(ui, "side_", side).show(!ownLords);
    part(ui, "hero_", side)["player"].show(ownLords);
    part(ui, "hero_", side).hide();
    showTeam(side, 0);
  }
}

void BattleFrame::meets() {
  for (int side = 0; side < 2; ++side) {
    const Widget head = part(ui, "hero_", side);
    const Fighter& hero = director.fighter(side);
    head.show();
    drawHero(head["pariot"], hero.face);
    head["name"].text(hero.face.name).color(DarkWindowTxtColorByQua[hero.face.quality]);
    head["player_name"].text(tr("[{1}] {2}", {stateLook(hero.state).name, quoted(hero.owner)}));
    showSoldiers(side);
    showTeam(side, director.army(side)->hero);
  }
}

void BattleFrame::showSoldiers(int side) const {
  const int64_t now = director.army(side) ? std::max<int64_t>(0, director.army(side)->soldiers) : 0,
                before = director.army(side) ? director.fighter(side).soldiers : 1;
  const Widget head = part(ui, "hero_", side);
  head["hp_bar"].percent(percentOf(now, before, 100));
  head["hpText"].text(countText(now));
}

void BattleFrame::loses(int side, const Hit&) {
  director.clock.after(kNumberAfter, [this, side] { showSoldiers(side); });
}

void BattleFrame::leaves(int side) {                       // another takes his place, unless he was the last
  const Widget head = part(ui, "hero_", side);
  head["hp_bar"].percent(0);
  head["hpText"].text("0");
  head["pariot"]["face"].grey();
  showTeam(side, director.army(side)->hero + 1);
}

void BattleFrame::showTeam(int side, int now) const {
  const std::vector<Fighter>& heroes = director.log.parties[side].heroes;
  const auto places = waitingHeroes(static_cast<int>(heroes.size()), now);
  for (size_t place = 0; place < places.size(); ++place) {
    const Widget cell = part(ui, "team_", side)[fmt::format("p_{}", place + 1)];
    cell.show(places[place].has_value());
    if (!places[place]) continue;
    const auto& [hero, fallen] = *places[place];
    HeroFace face = heroes[hero].face;
    if (fallen) face.quality = 0;
    drawHero(cell["icon"], face, {.grey = fallen});
    cell["flag"].show(fallen);
    cell["name"].text(face.name).color(fallen ? Colors::GRAY : kWaiting);
  }
}
