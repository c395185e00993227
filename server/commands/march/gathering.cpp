// Heroes who gather what the map yields, one at a place. Whoever comes later has to drive him off.
#include "server/commands/march/gathering.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/mail_types.h"
#include "game/core/rows.h"
#include "game/heroes/hero_types.h"
#include "game/march/gathering.h"
#include "game/world/land.h"
#include "server/activities.h"
#include "server/bonuses.h"
#include "server/changes.h"
#include "server/clock.h"
#include "server/commands/battle/aftermath.h"
#include "server/commands/battle/fights.h"
#include "server/commands/cabinet/drill_ground.h"
#include "server/commands/draws/treasures.h"
#include "server/commands/heroes/growth.h"
#include "server/commands/march/raids.h"
#include "server/commands/march/reports.h"
#include "server/commands/tasks/progress.h"
#include "server/commands/world/lands.h"
#include "server/fight.h"
#include "server/heroes.h"
#include "server/mail.h"
#include "server/marches.h"
#include "server/people.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr int64_t kHour = 3600, kOccupied = 2;

int resourceOf(int landType) {                             // 301 and 311 yield silver, 305 gold
  const int kind = landType % 10;
  return kind == 5 ? GOLD : kind;
}

int64_t secondsFor(const Land& land, int64_t quality) {    // until he is full, or the place empty; ruins take their time
  const int64_t hours = hero_clt_time[std::clamp<int64_t>(quality, 1, std::ssize(hero_clt_time)) - 1];
  const int64_t anHour = std::max<int64_t>(1, ConfigData::row("wild_res", land.type(), land.row["land_lv"].whole())["speed_h"].whole());
  const int64_t whole = land.row["res_count"].whole() * kHour / anHour;
  return std::max<int64_t>(1, Gathering::isRuin(land) ? whole : std::min(hours * kHour, whole));
}
int64_t gathered(const Player& player, const Army& army) {
  const int64_t needs = army.row["needs"].whole();
  return army.row["stock"].whole() * std::min(needs, player.now() - army.start()) / std::max<int64_t>(1, needs);
}

enum Outcome { Done = 2, DrivenOff = 3, Changed = 4, CalledBack = 5 };
constexpr const char* kFind = "6005|1";                    // in ruins, beside a treasure
bool hasExplored(const Army& army, Outcome outcome) { return outcome == Done && army.row["land"].whole() >= LandType::OLD_SILVER; }
struct Rival {                                             // who has driven him off, and the number of the fight
  Json lord{};
  int64_t fight = 0;
};

void tellOutcome(Player& player, const Army& army, const std::string& get, Outcome outcome, const Rival& rival = {}) {
  const Json own = player.data("getPlayerInfo");
  const auto named = [](const Json& lord) { return Json::map({{"s", lord["ustate"]}, {"n", lord["uname"]}, {"p", lord["uphoto"]}}); };
  Json content = Json::map({{"stu", outcome},
                            {"aim_pos", army.aim()},
                            {"ori_pos", own["castle_id"]},
                            {"res_type", army.row["land"]},
                            {"do_ts", player.now() - army.start()},
                            {"get", get}});
  if (hasExplored(army, outcome)) content.set("extra", kFind);
  Json mail = Json::map({{"mtype", MailType::COLLECT}, {"title", "采集归来"}});
  if (rival.lord) {
    content.set("pInfo", Json::map({{"a", named(rival.lord)}, {"d", named(own)}}));
    content.set("enemy_pos", rival.lord["castle_id"]);
    mail.set("fight", rival.fight);
  }
  mail.set("content", content);
  sendMail(player, mail);
}

// Who gathers at a place, or comes for it: with one hero.
struct Gatherer {
  Json lord{};
  Player* player = nullptr;                                // nobody where he is made up
  Army army{};

  Troops troops() const {
    if (player) return troopsOf(*player, army.heroes());
    const Troops all = troopsOf(lord);
    return {all.leader, Json::array({all.heroes.el(1)})};
  }
};
Gatherer gatherer(Player& player, const Army& army) { return {player.data("getPlayerInfo"), &player, army}; }
Gatherer gathererAt(Player& player, const Land& land) {    // where somebody plays him
  Player* const who = land.row["uid"].whole() == player.uid ? &player : lord(player, land.row["uid"].whole());
  if (!who || land.row["is_battle"].whole() != kOccupied) return {};
  for (const Army& army : armies(*who))
    if (army.staysAt("gather", land.castleId())) return gatherer(*who, army);
  return {};
}

Json heldBy(const Json& lord, const Json& left) {
  return Json::map({{"is_battle", kOccupied}, {"in_res_uname", lord["uname"]}, {"uid", lord["uid"]}, {"state", lord["ustate"]}, {"res_count", left}});
}

// It stays what it is, even where the rule of the land has something else: a change forgets the one before.
void keepPlace(Player& player, const Json& at, Json fields, int64_t until = 0) {
  const Json land = landAt(player, at).row;
  for (const char* const same : {"land_type", "land_lv"})
    if (land[same]) fields.set(same, land[same]);
  changeLand(player, Spot::of(at), fields, until);
}

void leavePlace(Player& player, Army army, Outcome outcome, const Rival& rival = {});

// A fight of the wild, whose report says who holds the place afterwards. Whoever loses it goes home with what he has, and hears of it there.
bool contest(const Land& land, const Gatherer& attacker, const Gatherer& holder) {       // whether it has another lord now
  const int64_t seed = nextFight(attacker.player ? *attacker.player : *holder.player);
  const Json log = fight("res", attacker.troops(), holder.troops(), seed);
  const bool taken = log["win"].flag();
  Json defender = partyOf(holder.lord);
  for (const char* field : {"land_type", "land_lv", "castle_id"}) defender.set(field, land.row[field]);
  const auto takePart = [&](Player& one, bool isTold) {
    const int64_t number = nextFight(one);
    Json his = log;
    const Json more = takeHome(one, his);
    keepFight(one, number, his);
    if (isTold) sendReport(one, {partyOf(attacker.lord), defender, number, taken, BATTLE_TYPE::ATK_NORMAL, more});
    return number;
  };
  if (attacker.player) takePart(*attacker.player, true);
  if (holder.player) {
    const int64_t number = takePart(*holder.player, !taken);
    if (taken) leavePlace(*holder.player, holder.army, DrivenOff, {attacker.lord, number});
  }
  return taken;
}

// Now and then a lord of another state wants the place for himself.
const Later rivalComes{"rivalComes", [](Player& player, const Json& id) {
                         const Army army = armyOf(player, id.whole());
                         if (const Json rival = enemyOf(player); army.isThere() && rival)
                           contest(landAt(player, army.aim()), {rival}, gatherer(player, army));
                       }};

// With his hero against the one who was there before.
bool driveOff(Player& player, const Army& army, const Land& land) {
  const Json who = person(player, land.row["uid"].whole());
  if (land.row["is_battle"].whole() != kOccupied || !who) return true;
  if (const Gatherer other = gathererAt(player, land); other.player) return contest(land, gatherer(player, army), other);
  return lord(player, who["uid"].whole()) || contest(land, gatherer(player, army), {who});
}

void work(Player& player, Army army, const Land& land) {
  constexpr int64_t kRivals = 4;                           // one for so many armies
  const Json hero = heroRecord(player, heroRow(player, army.heroes()[0]));
  if (!army.row["bonus"]) army.row.set("bonus", gatheringRate(player, land, hero["h_id"].whole()));   // else as he was promised when he set out
  const int64_t anHour = ConfigData::row("wild_res", land.type(), land.row["land_lv"].whole())["speed_h"].whole();
  const int64_t seconds = secondsFor(land, hero["h_qua"].whole()), left = land.row["res_count"].whole(), count = anHour * seconds / kHour;
  army.row.set("needs", seconds);
  army.row.set("stock", (left - count - 1) * kHour < anHour ? left : count);   // the last second's work is his too, else the place never empties
  army.row.set("before", left);
  keepPlace(player, army.aim(), heldBy(player.data("getPlayerInfo"), left));
  did(player, Deed::Gathered);                             // now, for it may take hours, and tasks wait for it
  stay(player, army, seconds);
  if (!Gathering::isRuin(land) && army.id() % kRivals == 0) rivalComes.at(player, player.now() + seconds / 2, army.id());
  player.everybody->push(kLandsChanged);
}

void begin(Player& player, Army army) {
  const Land land = landAt(player, army.aim());
  army.row.set("land", land.type());
  const bool isHis = land.row["is_battle"].whole() == kOccupied && land.row["uid"].whole() == player.uid;
  const bool isFellows = priceToSeize(player, land) > 0 && !army.row["seizes"].flag();        // one of his state was quicker
  const bool isFree = !isHis && !isFellows && land.kind().group == LandKind::Group::Resource;
  if (isFree && !driveOff(player, army, land)) return turnHome(player, army);
  if (const Land left = isFree ? landAt(player, army.aim()) : Land(); left.row) return work(player, army, left);   // as the other one has left it
  tellOutcome(player, army, "", Changed);
  turnHome(player, army);
}

// An hour there teaches him the more the higher he is.
void teachGatherer(Player& player, const Army& army) {
  const int64_t id = army.heroes()[0], level = heroRow(player, id)["h_lv"].whole();
  const int64_t seconds = std::min(army.row["needs"].whole(), player.now() - army.start());
  if (const int64_t exp = seconds * level * level / kHour; exp > 0) teach(player, id, drilled(player, id, exp));
}

// A place that is empty is another one some hours later. Ruins yield nothing to whoever leaves early.
void leavePlace(Player& player, Army army, Outcome outcome, const Rival& rival) {
  constexpr int64_t kPause = 4 * kHour;
  const bool isRuin = army.row["land"].whole() >= LandType::OLD_SILVER, hasFound = hasExplored(army, outcome);
  const int64_t count = isRuin && !hasFound ? 0 : gathered(player, army), left = army.row["before"].whole() - count;
  const int item = resourceOf(army.row["land"].as<int>());
  const double rate = item == GOLD || isRuin ? 0 : std::max(0., army.row["bonus"].real());
  const auto more = static_cast<int64_t>(static_cast<double>(count) * rate);
  const Json free = Json::map({{"is_battle", 0}, {"in_res_uname", ""}, {"uid", 0}, {"state", 0}, {"res_count", left}});
  if (const int64_t until = player.now() + kPause; left <= 0)
    changeLand(player, Spot::of(army.aim()), Json::map({{"land_type", LandType::NOTHING}}), until);
  else
    keepPlace(player, army.aim(), rival.lord ? heldBy(rival.lord, left) : free, until);
  const std::string get = itemText(item, count + more);
  if (hasFound) findTreasure(player);
  teachGatherer(player, army);
  army.row.set("load", hasFound ? fmt::format("{},{}", get, kFind) : get);
  tellOutcome(player, army, get, outcome, rival);
  turnHome(player, army);
  player.everybody->push(kLandsChanged);
}
void end(Player& player, const Army& army) { leavePlace(player, army, player.now() >= army.end() ? Done : CalledBack); }

const Errand gather{"gather", {.duty = HERO_STATU::IN_CLT, .there = "wild_res", .arrives = begin, .leaves = end}};

Json detail(Player& player, const Json& castleId) {
  const Land land = landAt(player, castleId);
  if (land.kind().group != LandKind::Group::Resource) return refuse("目标已消失");
  const Json full = ConfigData::row("wild_res", land.type(), land.row["land_lv"].whole());
  Json record = Json::map({{"atk_same_state_cost", priceToSeize(player, land)},
                           {"res_count", land.row["res_count"]},
                           {"max_res_count", full["max_count"]},
                           {"speed_hour", full["speed_h"]}});
  for (const char* field : {"uid", "land_type", "is_battle"}) record.set(field, land.row[field].whole());
  if (land.row["is_battle"].whole() != kOccupied) return ok(record);
  const Json own = player.data("getPlayerInfo");
  const bool isOwn = land.row["uid"] == own["uid"];
  const Json who = isOwn ? own : person(player, land.row["uid"].whole());
  Json hero = isOwn ? Json() : heroesOf(who).el(1);
  if (const auto [known, played, army] = gathererAt(player, land); played) {
    hero = heroRecord(*played, heroRow(*played, army.heroes()[0]));
    if (isOwn) record.set("wrid", army.id());
    record.set("res_ori", army.row["before"]);
    record.set("res_count", army.row["before"].whole() - gathered(*played, army));
  }
  for (const char* field : {"h_id", "h_lv", "h_qua", "h_blood"}) record.set(field, hero[field]);
  for (const char* field : {"ustate", "ulevel", "uname"}) record.set(field, who[field]);
  return ok(record);
}

const Command replies[] = {{"getResLandDetail", [](Player& player, const Json& arguments) { return detail(player, arguments.el(1)); }}};

}  // namespace

bool isTaken(const Player& player, const Land& land) { return land.row["is_battle"].whole() == kOccupied && land.row["uid"].whole() != player.uid; }
int64_t priceToSeize(const Player& player, const Land& land) {
  constexpr int64_t kPrice = 20;
  return isTaken(player, land) && land.state() == player.profile().state() ? kPrice : 0;
}

}  // namespace server
