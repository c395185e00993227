#include "game/battle/log.h"

#include "engine/draw/picture.h"
#include "engine/log.h"
#include "game/battle/log_sides.h"
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/amount.h"
#include "game/core/texts.h"
#include "game/net/ask.h"
#include "game/platform/profile.h"
#include "game/player/hero.h"
#include "game/shell/game_ui.h"
#include "game/state/season.h"

namespace {

constexpr int kPlayer = 10001;                             // a party that is one: his name is shown as he wrote it
constexpr size_t kMostColumns = 20;                        // more are no line-up of ours

// A name that becomes part of a file's.
std::string portrait(const Json& hero) {
  const std::string own = hero["headIcon"].text(), known = ConfigData::find("monst", Hero{hero}.id())["index"].text();
  for (const std::string& index : {own, known})
    if (!index.empty() && index.find_first_of("/.") == std::string::npos && pictures::exists(getHeroHeadPath(index))) return getHeroHeadPath(index);
  return getHeroHeadPath("");
}

Column column(const Json& row) {                           // {bloodBefore, bloodMax}, or [now, most] in newer logs
  const bool old = static_cast<bool>(row["bloodBefore"]);
  const int64_t soldiers = std::max<int64_t>(0, (old ? row["bloodBefore"] : row.el(1)).whole());
  return {soldiers, std::max(soldiers, (old ? row["bloodMax"] : row.el(2)).whole())};
}

Act readAct(const Json& act) {
  Act read{.hero = act["heroPos"].as<int>(), .skill = std::max(0, act["skill"].as<int>())};
  for (const Json& hit : act["moveInfo"]) {
    const Json info = hit["info"];
    const int64_t kind = info["st"].whole();
    read.hits.push_back({std::max<int64_t>(0, info["value"].whole()), kind == 1 ? Blow::Critical : kind == 2 ? Blow::Miss : Blow::Normal});
  }
  return read;
}

std::string nameOf(const LogSide& side) { return side.row["t"].whole() == kPlayer ? side.name() : trDb(side.name()).text(); }

Party readParty(const LogSide& side, const Json& heroes) {
  Party read{.name = nameOf(side), .photo = side.photo().as<int>()};
  if (side.state()) read.state = static_cast<int>(rounded(side.state().real()));
  for (const Json& hero : heroes) read.heroes.push_back(readFighter(hero));
  return read;
}

bool has(const Json& heroes, int64_t uid) {
  return std::any_of(heroes.begin(), heroes.end(), [uid](const Json& hero) { return Profile{hero}.uid() == uid; });
}

constexpr std::pair<std::string_view, const char*> kNames[] = {
    {BattleKind::PVE, "副本战"},        {BattleKind::CASTLE, "攻城战"},  {BattleKind::CITY, "攻城战"},    {BattleKind::WILD, "野地战"},
    {BattleKind::MONSTER, "野地战"},    {BattleKind::RES, "采集争夺战"}, {BattleKind::WORLD, "世界战斗"}, {BattleKind::BOSS, "世界BOSS"},
    {BattleKind::WILD_ATK, "叛军入侵"}, {BattleKind::PVP, "竞技场战斗"}};

}  // namespace

int Column::figures() const {
  constexpr int kMost = 9;
  return most <= 0 ? 1 : std::clamp(static_cast<int>(std::ceil(kMost * static_cast<double>(soldiers) / static_cast<double>(most))), 1, kMost);
}

Fighter readFighter(const Json& hero) {
  const Hero who{hero};
  Fighter read{.face = {.id = who.id(),
                        .level = who.level(),
                        .quality = hero["qua"].as<int>(),
                        .troop = std::clamp(hero["soldierType"].as<int>(), 1, 3),
                        .name = hero["name"].text(),
                        .portrait = portrait(hero)},
               .advanced = hero["soldierAdvanced"].as<int>(),
               .state = hero["state"].as<int>(),
               .uid = Profile{hero}.uid(),
               .owner = Profile{hero}.name(),
               .killed = hero["killCount"].whole(),
               .prestige = hero["getFace"].whole()};
  for (const Json& row : hero["soliders"] ? hero["soliders"] : hero["soldiers"]) {
    if (read.columns.size() == kMostColumns) break;
    if (const Column each = column(row); each.soldiers > 0) {
      read.columns.push_back(each);
      read.soldiers = plus(read.soldiers, each.soldiers);
    }
    if (row["bloodBefore"]) read.lost = plus(read.lost, std::max<int64_t>(0, row["bloodBefore"].whole() - row["blood"].whole()));
  }
  if (hero["h_blood_before"]) read.soldiers = std::max<int64_t>(0, hero["h_blood_before"].whole());
  if (read.columns.empty() && hero[Hero::kSoldiers]) read.lost = std::max<int64_t>(0, read.soldiers - who.soldiers());   // without columns
  read.most = std::max(read.soldiers, who.maxSoldiers() > 0 ? who.maxSoldiers() : hero["maxHp"].whole());
  if (read.columns.empty()) read.columns.push_back({read.soldiers, read.most});
  return read;
}

BattleLog readLog(const Json& given) {
  const bool named = given["isFake"].flag(), old = given["version"].whole() == 0;   // made by the client: its names stay
  Json log = named ? given : ConfigData::translateLogHero(given, currentSeason().imperial);
  const Json heroes = log["atk_hero"] ? log : log[old ? "hero_info" : "hero"];   // reports of the arena have them at the top
  BattleLog read{.kind = log[old ? "battle_type" : "type"].text(), .mission = static_cast<int>(rounded(log["mid"].real())), .record = log};
  read.parties = {readParty(LogSides{log}.attacker(), heroes[heroes["atk"] ? "atk" : "atk_hero"]),
                  readParty(LogSides{log}.defender(), heroes[heroes["def"] ? "def" : "def_hero"])};
  for (Party& party : read.parties)
    for (Fighter& hero : party.heroes)
      if (const Json known = ConfigData::find("monst", hero.face.id); known && !named) hero.face.name = Hero{known}.name();
  for (const Json& round : log["roundInfos"]) read.rounds.push_back({readAct(round["atk"]), readAct(round["def"])});
  return read;
}

std::string battleName(std::string_view kind) {
  const auto* const found = std::ranges::find(kNames, kind, &std::pair<std::string_view, const char*>::first);
  if (found != std::end(kNames)) return tr(found->second);
  if (!kind.empty()) Errors::handle("battle", fmt::format("Can't find the name of battleType: {}", kind), Errors::Harm::Slight);
  return tr("战斗");
}

// A fight, a report and a record of the arena each say in their own way who was there. A shared one is seen with the eyes of who has shared it.
FightView fightView(const Json& fight, int64_t me) {
  const auto either = [](const Json& one, const Json& other) { return one ? one : other; };
  const Json duel = either(fight["oth_info"], fight), heroes = fight["hero_info"];
  const int64_t eyes = duel["share_uid"] ? duel["share_uid"].whole() : me;
  const bool attacked = either(duel["atk_uid"], duel["uid_atk"]).whole() == eyes || has(heroes["atk_hero"], eyes),
             defended = either(duel["def_uid"], duel["uid_def"]).whole() == eyes || has(heroes["def_hero"], eyes),
             invaded = either(fight["battle_type"], fight["type"]).text() == BattleKind::WILD_ATK;
  const bool attacking = !invaded && (attacked || !defended), attackerWon = either(fight["win"], fight["result"]).whole() == 1;
  return {.attacking = attacking, .won = attacking == attackerWon};
}

void showBattle(const Json& log, const Watching& how) {
  if (GameUI::getCurUIName() == "Battle") return;          // one at a time
  DialogManager.closeAllDialog();
  const std::function<void(const Json&)> then = how.then ? [then = how.then](const Json&) { then(); } : std::function<void(const Json&)>();
  const std::string back(how.fought ? "City" : GameUI::getCurUIName());    // who watches an old one goes on where he was
  GameUI::switchUI("Battle", log, how.fought, how.sweep, how.plans, how.watcher, then, back);
}

void replay(Scope& scope, const Json& logId, int64_t watcher) { replay(scope, Request("getBattleLog", logId), watcher); }
void replay(Scope& scope, Request request, int64_t watcher, const Json& more) {
  ask(scope, std::move(request), [watcher, more](const Reply& reply) {
    const Json sent = reply.el(2);
    Json log = sent.kind() == Json::Kind::Text ? Json::parse(sent.text()) : sent;
    if (!log) return tell(Tell::Toast, runs("战报已失效"));
    for (const std::string& field : more.fields()) log.set(field, more[field]);
    showBattle(log, {.fought = false, .watcher = watcher});
  });
}
