#include "game/wars/war_group.h"

#include "engine/animation.h"
#include "game/config/lookups.h"
#include "game/core/server_time.h"
#include "game/core/time_text.h"
#include "game/heroes/attack.h"
#include "game/net/ask.h"
#include "game/player/boss_unrest.h"
#include "game/player/lord.h"
#include "game/state/season.h"
#include "game/state/state_look.h"
#include "game/ui/countdown.h"
#include "game/world/areas.h"
#include "game/world/land_look.h"
#include "game/world/world.h"

namespace {

Json firstOf(const Json& row, std::initializer_list<const char*> names) {
  for (const char* name : names)
    if (const Json value = row[name]) return value;
  return {};
}

int stateIn(const Json& value) {
  const int64_t state = value.whole();
  return state >= 1 && state <= 3 ? static_cast<int>(state) : 0;
}

std::optional<int64_t> soldiersIn(const Json& row, std::initializer_list<const char*> names) {
  const Json count = firstOf(row, names);
  return count ? std::optional(std::max<int64_t>(0, count.whole())) : std::nullopt;
}

Land targetOf(const Json& war, int state) {
  const Spot spot = Spot::of(war["aim_pos"]);
  const Json rooms = firstOf(war, {"new_inner_castle", "new_inner_castle_lv"});
  return {Json::map({{"pos_x", spot.x},
                     {"pos_y", spot.y},
                     {"castle_id", war["aim_pos"]},
                     {"land_type", firstOf(war, {"land_type", "def_land_type"})},
                     {"land_lv", firstOf(war, {"land_lv", "def_land_lv"})},
                     {"new_inner_castle_lv", rooms},
                     {"castle_name", Land{war}.name()},
                     {"castle_name2", Land{ConfigData::getNpcCastle(spot, currentSeason().imperial)}.name()},
                     {"state", state}})};
}

bool isTyrants(const Land& town) {                         // the capital, while he unsettles the land
  return (town.type() == LandType::CAPITAL || town.type() == LandType::NEW_CAPITAL) && Uinfo::checkBossUnrestInfo();
}

void drawTarget(const Widget& place, const Land& town) {
  constexpr float kSmall = 0.5f, kBelow = 62;              // a rider's horse, under the middle of his animation
  place.scale(kSmall);
  if (!isTyrants(town)) return drawLand(place, town);
  const AnimationPtr rider = Animation::of(Uinfo::getBossUnrestStep() == TyrantStep::Vanguard ? "boss_01" : "boss_02");
  rider->setPosition({0, kBelow});
  rider->play();
  place.clear().add(rider);
}

void drawSide(const Widget& cell, const WarView::Side& side, int place) {
  const auto part = [&](const char* name) { return cell[fmt::format("{}_{}", name, place)]; };
  part("flag").picture(stateLook(side.state).town);
  part("kind").text(tr(side.role));
  part("name").text(side.forces);
  part("num").text(side.soldiers ? countText(*side.soldiers) : "-");
}

int shareOf(const WarGroup& war, bool attacks) {           // of the own side in the power of both, which tells who wins
  constexpr int kEven = 50;
  const auto worth = [&war](const char* force, const WarSide& side) {
    return war.row[force] ? war.row[force].real() : static_cast<double>(side.soldiers.value_or(0));
  };
  const double attacker = worth("atk_force", war.attacker), defender = worth("def_force", war.defender);
  return attacker + defender > 0 ? static_cast<int>(100 * (attacks ? attacker : defender) / (attacker + defender)) : kEven;
}

}  // namespace

WarGroup readWarGroup(const Json& row) {
  const int holder = stateIn(firstOf(row, {"aim_state", "def_state"}));
  return {.row = row,
          .attacker = {stateIn(firstOf(row, {"atk_state", "state"})), soldiersIn(row, {"atk_blood", "atknum"})},
          .defender = {holder, soldiersIn(row, {"def_blood", "defnum"})},
          .end = firstOf(row, {"end_ts", "timestamp"}).whole(),
          .target = targetOf(row, holder)};
}

Request warsAround() { return Request(Spot::of(Uinfo::getCastleId()).isCentral() ? "getAllCenterGroups" : "getAllGroups").wait(Wait::Quiet); }

WarView warView(const WarGroup& war, int state, WarList list) {
  const WarSide &attacker = war.attacker, &defender = war.defender;
  const bool attacks = attacker.state == state, isOthers = !attacks && defender.state != state;
  if (isOthers) {                                          // he looks on: both go by their names
    const auto forces = [](int whose) { return tr("{1}参战兵力", {stateLook(whose).name}); };
    return {{defender.state, "防守方", forces(defender.state), defender.soldiers},
            {attacker.state, "进攻方", forces(attacker.state), attacker.soldiers}};
  }
  if (!attacks)
    return {{defender.state, "防守方", list == WarList::OfTown ? tr("本国守备兵力") : tr("本国参战兵力"), defender.soldiers},
            {attacker.state, "进攻方", tr("敌国参战兵力"), attacker.soldiers}};
  const bool isGarrison = list == WarList::OfTown ? defender.state == 0 : war.target.type() == LandType::TOWN;
  return {{attacker.state, "进攻方", tr("本国参战兵力"), attacker.soldiers},
          {defender.state, "防守方", isGarrison ? tr("据点守军兵力") : tr("敌国参战兵力"), defender.soldiers},
          true};
}

void drawFightTime(Scope& scope, const Widget& label, int64_t end, const char* pattern) {
  const auto fight = [label] { label.text(tr("战斗中")); };
  if (end <= getSvcTime()) return fight();
  countdown(scope, label, {.end = end, .pattern = runs(pattern)}, fight);
}

void drawWar(Scope& scope, const Widget& cell, const WarGroup& war, WarList list, Fn joined) {
  WarView view = warView(war, Uinfo::getUState(), list);
  if (view.attacks && isTyrants(war.target)) view.other.forces = tr("BOSS血量");
  drawSide(cell, view.own, 1);
  drawSide(cell, view.other, 2);
  cell["img_arw_1"].show(view.attacks);
  cell["img_arw_2"].show(!view.attacks);
  cell["pb_force"].percent(shareOf(war, view.attacks));

  drawTarget(cell["place"], war.target);
  cell["area_name"].text(titleOf(war.target));
  const Spot spot = war.target.spot();
  cell["lbl_pos"].text(tr("[{1}.{2}]", {spot.x, spot.y}));
  cell["area_pos"].onTap([spot] { World::visit(spot); });
  drawFightTime(scope, cell["time"], war.end, "倒计时:{1}");
  cell["btn_jion"].enable(war.id() != 0 && war.attacker.soldiers.has_value()).onTap([row = war.row, end = war.end, joined = std::move(joined)] {
    attack({.kind = AttackKind::StateWar, .land = row, .group = row["gtid"], .begins = end, .done = joined});
  });
}
