/*
 * Takes armies through the phases "out", "there" and "home". Each army is a row among its player's
 * armies, and each phase is entered through enter(), which stores the row, sets the time at which
 * it goes on and tells the clients. When that time comes, goesOn lets the errand act or brings the
 * heroes home. What an errand does on arrival and on leaving is registered from elsewhere under
 * its name. The commands at the end of the first part let a player hurry an army, call it back or
 * withdraw it.
 */
#include "server/marches.h"

#include <fmt/ranges.h>

#include <cmath>

#include "engine/time.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/spot.h"
#include "game/core/rows.h"
#include "game/player/hero.h"
#include "game/player/march_food.h"
#include "game/player/player_ids.h"
#include "game/world/land.h"
#include "server/bonuses.h"
#include "server/changes.h"
#include "server/clock.h"
#include "server/heroes.h"
#include "server/people.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr const char* kArmies = "armies";

// The map lives inside a function so that it exists as soon as the first errand enters itself,
// whichever source file is initialized first.
std::map<std::string, Errand::Deeds, std::less<>>& errands() {
  static std::map<std::string, Errand::Deeds, std::less<>> all;     // they enter themselves before main() starts
  return all;
}
std::vector<Homecoming::Act>& whoWaits() {
  static std::vector<Homecoming::Act> all;                 // likewise
  return all;
}
// Throws for an errand that nobody has registered.
const Errand::Deeds& deedsOf(const Army& army) { return errands().at(army.errand()); }

Json rowsOf(const Player& player) { return player.world[kArmies] ? player.world[kArmies] : Json::array(); }

void keep(Player& player, const Army& army) {
  player.change(kArmies, [&](Json& all) { rows::put(all, "id", army.row); });
}

// Numbers only rise and are not given again, so a time that was set for an army that is gone can't
// hit a newer one.
int64_t nextArmy(Player& player) {
  const int64_t id = player.world["lastArmy"].whole() + 1;
  player.world.set("lastArmy", id);
  return id;
}

// The mark in in_attack is what whyNot() looks at, so a hero can't be sent twice. Duty 0 takes it
// away. Heroes that the player no longer has are passed over.
void keepBusy(Player& player, const Army& army, int duty) {
  for (const int64_t id : army.heroes())
    if (heroRow(player, id)) player.change("heroes", "h_id", id, [&](Json& hero) { duty ? hero.set("in_attack", duty) : hero.remove("in_attack"); });
}

// ---- What his client is told. Each list has rows of its own

Json marching(const Player&, const Army& army) {
  // The client gets the whole journey in either direction. Out from 100 to 160 gives start 100,
  // battle 160, end 220; on the way back, from 160 to 220, the same three numbers come out.
  const int64_t start = army.start(), end = army.end();
  const bool isBack = army.isReturning(), stays = army.isThere();
  return Json::map({{"bid", army.id()},
                    {"aim_pos", army.aim()},
                    {"hero_ids", army.row["heroes"]},
                    {"finished", isBack  ? 1
                                 : stays ? 2
                                         : 0},
                    {"ts_start", isBack ? 2 * start - end : start},
                    {"ts_battle", isBack ? start : end},
                    {"ts_end", isBack || stays ? end : 2 * end - start}});
}

Json goingToHelp(const Player& player, const Army& army) {
  Json from = player.home().castleId(), to = army.aim();
  // The client wants the way that it goes now, so home and aim change places on the return.
  if (army.isReturning()) std::swap(from, to);
  return Json::map({{"whid", army.id()},
                    {"ori_castle_id", from},
                    {"aim_castle_id", to},
                    {"hid", army.row["heroes"]},
                    {"ts_start", army.start()},
                    {"ts_end", army.end()}});
}

Json helping(const Player&, const Army& army) {
  return Json::map({{"fhid", army.row["heroes"]}, {"castle_id", army.aim()}, {"arrive_ts", army.start()}, {"endts", army.end()}});
}

Json gathering(const Player&, const Army& army) {
  return Json::map({{"wrid", army.id()}, {"h_id", army.row["heroes"]}, {"aim_pos", army.aim()}, {"ts_start", army.start()}, {"ts_end", army.end()}});
}

Json inCapitalWar(const Player&, const Army& army) {
  return Json::map({{"h_id", army.row["heroes"]}, {"meet_ts", army.start()}, {"create_ts", army.start()}});
}

Json inWar(const Player& player, const Army& army) {       // with others
  const int64_t start = army.start(), end = army.end();
  const bool stays = army.isThere();
  return Json::map({{"gtid", army.row["group"]},
                    {"teamid", army.id()},
                    {"hid", army.row["heroes"]},
                    {"aim_pos", army.aim()},
                    {"ori_pos", player.home().castleId()},
                    {"s_ts", stays ? start - army.row["way"].whole() : start},
                    {"r_ts", stays ? start : end},
                    {"stu", stays ? 2 : 1},
                    {"create_ts", start},
                    {"end_ts", army.row["until"]},
                    {"left_ts", stays ? 0 : std::max<int64_t>(0, end - player.now())}});
}

using Row = Json (*)(const Player&, const Army&);
// The names that an errand's deeds may use for out, there and home. lists() throws for one that is
// not here.
const std::map<std::string, Row, std::less<>> kLists{
    {"battle", marching}, {"go_help_defend", goingToHelp}, {"in_help_defend", helping}, {"wild_res", gathering}, {"center", inCapitalWar},
    {"group", inWar},     {"group_player", inWar},         {"group_act", inWar}};

std::string listOf(const Army& army) {
  const Errand::Deeds& deeds = deedsOf(army);
  if (army.isReturning()) return deeds.home;
  return army.isThere() ? deeds.there : deeds.out;
}

Json lists(const Player& player) {
  // "battle" is there even when it is empty; the other lists appear with their first army.
  Json all = Json::map({{"battle", Json::array()}});
  for (const Army& army : armies(player)) {
    const std::string list = listOf(army);
    Json rows = all[list] ? all[list] : Json::array();
    rows.add(kLists.at(list)(player, army));
    all.set(list, rows);
  }
  return all;
}

void tellAll(const Player& player) {
  // Sends the complete lists and not just what has changed, so one message is enough after any
  // step.
  player.push(kArmiesMoved, Json::array({1, player.data("getCastleDefInfo"), 1, Json::array({lists(player)})}).write());
}

// ---- Their phases

void comeHome(Player& player, const Army& army) {
  // The row goes first and the heroes are freed next, so whoever hears of the homecoming finds
  // them at home, and tellAll() no longer shows the army.
  player.change(kArmies, [&](Json& all) { rows::remove(all, "id", army.id()); });
  keepBusy(player, army, 0);
  for (const Homecoming::Act hear : whoWaits()) hear(player, army.heroes());
  give(player, army.row["load"]);
  tellAll(player);
}

void leave(Player& player, const Army& army) {
  const Errand::Deeds& deeds = deedsOf(army);
  // An errand may have its own way of leaving, and then has to send the army home itself. Without
  // one it turns home directly.
  if (deeds.leaves)
    deeds.leaves(player, army);
  else
    turnHome(player, army);
}

const Later goesOn{"armyGoesOn", Missed::All, [](Player& player, const Json& id) {
                     // One copy serves all three questions. What arrives() changes in the record
                     // is not seen here, so a single call takes the army through one phase only.
                     const Army army = armyOf(player, id.whole());
                     if (army.isOnItsWay()) deedsOf(army).arrives(player, army);
                     if (army.isThere()) leave(player, army);
                     if (army.isReturning()) comeHome(player, army);
                   }};

void enter(Player& player, Army army, std::string_view phase, int64_t start, int64_t end) {
  army.row.set("phase", phase);
  army.row.set("start", start);
  army.row.set("end", end);
  // Stored before the clients are told, because tellAll() reads the armies from the record again.
  keep(player, army);
  goesOn.at(player, end, army.id());
  tellAll(player);
  // marchSeen() gives nothing for an army that stands, so neighbours hear only of those that move.
  if (const Json march = marchSeen(player, army))
    for (const Player* const other : neighbours(player)) other->push(kSetsOut, march.write());
}

// ---- What he changes on their way

// It stands where it stood, and what is left of its way takes so many seconds.
void hasten(Player& player, const Army& army, int64_t left) {
  // Start is moved so that the share of the way behind it stays the same. From 100 to 200, at 140
  // with 30 seconds left to give: 140 - 40 * 30 / 60 = 120, and the end is 170. 20 of 50 is gone,
  // as 40 of 100 was. At least 1 in before avoids a division by zero.
  const int64_t now = player.now(), before = std::max<int64_t>(1, army.end() - now), gone = now - army.start();
  enter(player, army, army.row["phase"].text(), now - gone * left / before, now + left);
}

struct Means {                                             // to change a march: two items, the second works at once
  int item, best;
};
constexpr Means kHurry{11004, 11015}, kRecall{11005, 11016};

Json recalls(Player& player) {                             // free ones; new each day
  return player.change("getMarchBackVipFree", [&](Json& record) {
    const int64_t today = Time::midnight(player.now());
    // The count starts anew with the first look on another day; max is left as the record has it.
    if (record["day"].whole() == today) return;
    record.set("used", 0);
    record.set("day", today);
  });
}

// 1 and 2: with one of the items; 3 and 4: bought for this; 5: a free recall. Answers with the gold, nothing when he can't.
std::optional<int64_t> payFor(Player& player, const Means& means, int64_t how) {
  constexpr int64_t kBought = 2, kFree = 5;
  // Only a recall can be free. With 5 for a hurry the next check ends it, and nothing is paid.
  if (how == kFree && means.item == kRecall.item) {
    const Json free = recalls(player);
    if (free["used"].whole() >= free["max"].whole()) return {};
    player.set("getMarchBackVipFree", "used", free["used"].whole() + 1);
    return 0;
  }
  if (how < 1 || how >= kFree) return {};
  // Odd numbers mean the plain item and even ones the better, both for owned items (1, 2) and for
  // bought ones (3, 4). The callers use the same parity for the effect.
  const int item = how % 2 == 1 ? means.item : means.best;
  if (how <= kBought) return pay(player, fmt::format("{}|1", item)) ? std::optional<int64_t>(0) : std::nullopt;
  const int64_t price = ConfigData::row("item", item)["price"].whole();
  return payGold(player, price) ? std::optional(price) : std::nullopt;
}

Json hurry(Player& player, int64_t id, int64_t how) {
  const Army army = armyOf(player, id);
  const int64_t left = army.end() - player.now();
  // Refused before anything is paid, also with a single second left, where nothing could be
  // gained.
  if (!army.row || army.isThere() || left <= 1) return refuse("武将已抵达");
  const std::optional<int64_t> gold = payFor(player, kHurry, how);
  if (!gold) return refuse("道具数量不足");
  // The plain item halves what is left, 61 seconds to 30; the better one leaves 1.
  hasten(player, army, how % 2 == 1 ? left / 2 : 1);
  return ok(0, *gold);
}

Json callBack(Player& player, int64_t id, int64_t how) {
  const Army army = armyOf(player, id);
  if (!army.row || army.isReturning()) return refuse("武将正在返回");
  const std::optional<int64_t> gold = payFor(player, kRecall, how);
  if (!gold) return refuse("道具数量不足");
  // An army that stands leaves as its errand wants; one on its way just turns round.
  if (army.isThere())
    leave(player, army);
  else
    turnHome(player, army);
  // The better item also shortens the way back to a second. The army is read again, since the copy
  // above still has its old phase and times.
  if (how % 2 == 0) hasten(player, armyOf(player, id), 1);
  return ok(0, *gold);
}

// From where they gather or keep watch: nothing has to be paid for that.
Json withdraw(Player& player, const std::function<bool(const Army&)>& isMeant, int64_t onlyHero = 0) {
  // Only the first army that fits is withdrawn. With onlyHero that hero is split off and the
  // others stay.
  for (const Army& army : armies(player))
    if (army.isThere() && isMeant(army)) {
      leave(player, onlyHero ? alone(player, army, onlyHero) : army);
      return ok();
    }
  return refuse("武将正在返回");
}

const Command replies[] = {
    {"getMyHeroBattleInfo", [](Player& player, const Json&) { return ok(lists(player)); }},
    {"getMarchBackVipFree", [](Player& player, const Json&) { return ok(recalls(player)); }},
    {"fastMarchTime", [](Player& player, const Json& arguments) { return hurry(player, arguments.el(1).whole(), arguments.el(2).whole()); }},
    {"fastHelpHeroMarchTime", [](Player& player, const Json& arguments) { return hurry(player, arguments.el(1).whole(), arguments.el(2).whole()); }},
    {"callMarchBack",                                      // with a group: 0, how, the group, and the troop in it
     [](Player& player, const Json& arguments) { return callBack(player, arguments.el(arguments.el(4) ? 4 : 1).whole(), arguments.el(2).whole()); }},
    {"callHelpHeroMarchBack",
     [](Player& player, const Json& arguments) { return callBack(player, arguments.el(1).whole(), arguments.el(2).whole()); }},
    {"callResBack",
     [](Player& player, const Json& arguments) {
       return withdraw(player, [id = arguments.el(1).whole()](const Army& army) { return army.id() == id; });
     }},
    {"backHeroHelp",                                       // one hero, or all who went together
     [](Player& player, const Json& arguments) {
       const std::vector<int64_t> heroes = numbers(arguments.el(1).text());
       const auto isMeant = [&](const Army& army) {
         // The empty list has to be ruled out before heroes[0] is read. The first hero is enough
         // to find the army, as all who are named went together.
         return !heroes.empty() && army.errand() == "help" && std::ranges::count(army.heroes(), heroes[0]) > 0;
       };
       return withdraw(player, isMeant, heroes.size() == 1 ? heroes[0] : 0);
     }},
};

}  // namespace

std::vector<int64_t> Army::heroes() const { return numbers(row["heroes"].text()); }
bool Army::staysAt(std::string_view what, const Json& castleId) const { return errand() == what && isThere() && aim().whole() == castleId.whole(); }

Homecoming::Homecoming(Act act) { whoWaits().push_back(act); }
Errand::Errand(const char* name, Deeds deeds) {
  // Registration happens before main(), so two errands of one name stop the program at its start.
  if (!errands().try_emplace(name, std::move(deeds)).second) throw std::logic_error(fmt::format("two errands are called {}", name));
}

// Takes one hero out of an army. Of "3,5,8" with 5, the row keeps its number and "3,8", and the
// result has a new number and "5". The result is not stored yet: the caller has to bring it into a
// phase. The hero must be one of the army's.
Army alone(Player& player, Army army, int64_t hero) {
  std::vector<int64_t> others = army.heroes();
  std::erase(others, hero);
  // He is all there is, so the army goes as it is, under its old number.
  if (others.empty()) return army;
  Army rest = army;
  rest.row.set("heroes", fmt::format("{}", fmt::join(others, ",")));
  keep(player, rest);
  army.row.set("id", nextArmy(player));
  army.row.set("heroes", std::to_string(hero));
  return army;
}

std::vector<Army> armies(const Player& player) {
  std::vector<Army> all;
  for (const Json& row : rowsOf(player)) all.push_back({row});
  return all;
}
// A copy, with an empty row when there is no such army; callers test row before they go on.
Army armyOf(const Player& player, int64_t id) { return {rows::find(rowsOf(player), "id", id)}; }

Json marchSeen(const Player& player, const Army& army) {
  constexpr int kPlayed = 2;                               // those of made-up players are 1
  const Profile own = player.profile();
  const int64_t start = army.start(), end = army.end();
  const bool isBack = army.isReturning();
  // Unlike in marching(), the times below are those of the present way alone: out from 100 to 160
  // gives 100, 160, 160, and back from 160 to 220 gives 160, 160, 220.
  if (army.isThere()) return {};
  return Json::map({{"bid", sharedNumber(player, army.id())},
                    {"type", kPlayed},
                    {"castle_id_atk", player.home().castleId()},
                    {"castle_id_def", army.aim()},
                    {"atk_state", own.state()},
                    {"atk_uname", own.name()},
                    {"finished", isBack ? 1 : 0},
                    {"ts_start", start},
                    {"ts_battle", isBack ? start : end},
                    {"ts_end", end},
                    {"join_type", army.errand() == "cityWar" ? 1 : 0}});
}

std::vector<Player*> neighbours(const Player& player) {
  std::vector<Player*> all = lords(player);
  // Leaves those who share both the home's area and the answer to whether they are in the season.
  std::erase_if(all, [&](const Player* each) { return isInSeason(*each) != isInSeason(player) || each->home().area() != player.home().area(); });
  return all;
}

// An empty result means that all of them may go. setOut() doesn't ask this itself, so it has to be
// asked before.
Json whyNot(const Player& player, std::string_view heroes) {
  const std::vector<int64_t> ids = numbers(heroes);
  if (ids.empty()) return refuse("请选择一位出击武将");
  for (const int64_t id : ids) {
    const Json row = heroRow(player, id);
    const Duty duty = Hero{row}.duty();
    // A hero named twice, as in "5,5", is refused like one that he doesn't have; otherwise his
    // soldiers would count double in marchFood().
    if (!row || (duty != Duty::Army && duty != Duty::Resource) || std::ranges::count(ids, id) > 1) return refuse("没有这名武将");
    if (row["in_attack"].flag()) return refuse("武将出征中");
    if (heroRecord(player, row)["h_blood"].whole() <= 0) return refuse("武将兵力不足");
  }
  return {};
}

namespace {
int64_t secondsTo(const Player& player, Spot to, double perField) {
  // Rounded up, but a product that is a hair above a whole number is not: 12.0000000001 gives 12,
  // while 12.3 gives 13. Even the shortest way takes a second.
  return std::max<int64_t>(1, static_cast<int64_t>(std::ceil(player.home().fieldsTo(to) * perField - 1e-9)));
}
}  // namespace

int64_t marchSeconds(const Player& player, const Json& aim, int landType) {
  constexpr int64_t kOutOfCentre = 299;                    // from there to any castle of the other areas
  const bool isOut = player.home().isCentral() && !Spot::of(aim).isCentral();
  // The fixed time holds only for castles, and only from a home in the centre to a place outside
  // it. All else goes by distance.
  return landType == LandType::CASTLE && isOut ? kOutOfCentre : secondsTo(player, Spot::of(aim), secondsAField(player, landType));
}

int64_t secondsFed(const Player& player, const Json& aim, int landType) {
  const Spot to = Spot::of(aim);
  // By distance in every case, without the fixed time, so it can differ from marchSeconds() for
  // the same aim.
  return secondsTo(player, to, secondsAField(player, landType, to.isCentral()));
}

std::string marchFood(const Player& player, std::string_view heroes, int64_t seconds) {
  int64_t soldiers = 0;
  for (const int64_t id : numbers(heroes)) soldiers += heroRecord(player, heroRow(player, id))["h_blood"].whole();
  // The leading colons are needed: without them the name would mean this function and not the
  // game's formula.
  return itemText(FOOD, ::marchFood(seconds, soldiers));
}

int64_t setOut(Player& player, const char* errand, const Json& sent, int64_t seconds) {
  Army army{sent};
  army.row.set("id", nextArmy(player));
  // Must be set before keepBusy() is called, since deedsOf() looks the errand up by it.
  army.row.set("errand", errand);
  // Kept beside start and end because those change when the army is hurried; turnHome() needs the
  // full way.
  army.row.set("way", seconds);
  keepBusy(player, army, deedsOf(army).duty);
  enter(player, army, "out", player.now(), player.now() + seconds);
  return army.id();
}

// When the seconds are over, goesOn makes it leave.
void stay(Player& player, const Army& army, int64_t seconds) { enter(player, army, "there", player.now(), player.now() + seconds); }

void turnHome(Player& player, const Army& army) {
  const int64_t now = player.now(), start = army.start(), whole = std::max<int64_t>(1, army.end() - start);
  // The way back is as long as the share of the way that is done. With a way of 60, out from 100
  // to 160 and called at 120, it is 60 * 20 / 60 = 20. A hurried march, 120 to 170 and called at
  // 140, gives 60 * 20 / 50 = 24: the return is not hurried. One that has stood takes the full
  // way.
  const int64_t way = army.row["way"].whole(), back = army.isOnItsWay() ? way * std::min(whole, now - start) / whole : way;
  // Start lies in the past as if it had come all the way: in the first example 120 + 20 - 60 = 80,
  // with the end at 140, so two thirds of the return are already behind it.
  enter(player, army, "home", now + back - way, now + std::max<int64_t>(1, back));         // called back on its way, it is nearer
}

void loseSoldiers(Player& player, const Json& fought) {
  for (const Json& entry : fought) {
    const int64_t id = entry["h_id"].whole();
    const Json before = entry["h_blood_before"];
    // Heroes that are not his are passed over too, so a report may be given as it is, with both
    // sides in it. Without a number from before, the new one is written in any case.
    if (!heroRow(player, id) || (before && before == entry["h_blood"])) continue;      // who is full stays full when he may lead more
    player.change("heroes", "h_id", id, [&](Json& hero) {
      hero.remove("wounded");
      hero.set("h_blood", entry["h_blood"]);
    });
  }
}

}  // namespace server
