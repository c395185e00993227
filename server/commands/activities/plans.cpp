// Plans for gold that pay themselves back: by the level of the lord, twice over with VIP, and day by day from colonies.
#include "game/core/rows.h"
#include "server/activities.h"
#include "server/endings.h"
#include "server/ladder.h"
#include "server/purse.h"
#include "server/today.h"

namespace server {
namespace {

// Sells two plans and three colonies for gold and pays their rewards out over time. buyPlan notes
// the activity under "plans", and without that note no ascension step can be claimed and growth
// measures 0. Growth leaves its steps to a Ladder, while ascension keeps two flags of its own for
// each step, as the VIP half may come due later than the usual one. Colonies are records of the
// opening time and the days taken, from which yieldsOf works out what is still owed for the
// harvest, the red spot and the closing letter.
int64_t levelOf(const Player& player) { return player.profile().level(); }
int64_t vipOf(const Player& player) { return player.profile().vip(); }
bool hasPlan(const Player& player, int64_t activity) { return rows::has(player.world["plans"], activity); }

// Payment is the last check, so a refusal costs no gold, and the plan is noted only after the gold
// is paid.
Json buyPlan(Player& player, int64_t activity, int64_t price, int64_t vip) {
  if (hasPlan(player, activity)) return refuse("已开启");
  if (vipOf(player) < vip) return refuse("VIP等级不足");
  if (!payGold(player, price)) return refuse("元宝不足");
  player.change("plans", [&](Json& plans) { plans.add(activity); });
  return ok(price);
}

// ---- 115

constexpr int64_t kGrowth = 115;
// Without the plan the measure is 0, so a step that needs level 1 or more stays out of reach
// whatever the lord's level. Once he buys it, his present level counts at once, with all the steps
// below it.
const Ladder growth{kGrowth, "成长计划", [](const Player& player) { return hasPlan(player, kGrowth) ? levelOf(player) : 0; }};

Json growthInfo(const Player& player) {
  Json steps = Json::array(), taken = Json::array();
  for (const LadderStep& step : growth.steps(player)) {
    steps.add(
        Json::map({{"id", step.id}, {"need_level", step.need}, {"desc2", fmt::format("主公等级达到{}级", step.need)}, {"reward", step.reward}}));
    if (step.isTaken) taken.add(Json::map({{"atype", step.id}, {"avalue", 1}}));
  }
  // When all steps are taken the client gets an empty map instead of the lists.
  if (growth.hasAll(player)) return Json::map();
  return Json::map({{"cfg", steps}, {"act_info", taken}, {"ulevel", levelOf(player)}, {"is_open", hasPlan(player, kGrowth) ? 1 : 0}});
}

const Finished grown{kGrowth, [](const Player& player) { return growth.hasAll(player); }};

// ---- 169: a row is the level, its reward, that of the VIP, and from which VIP level on

constexpr int64_t kAscension = 169;
constexpr const char* kTaken = "ascended";                 // "1,0" of each step: the reward, and that of the VIP

struct Ascent {
  bool usual = false, vip = false;                         // what he may take
};
// A step that was never claimed has no text yet; "0,0" takes its place, so callers can count on
// two flags.
std::string takenOf(const Player& player, int64_t step) {
  const std::string taken = player.world[kTaken][std::to_string(step)].text();
  return taken.empty() ? "0,0" : taken;
}
// A step outside the table, a missing plan or too low a level closes both halves. Otherwise each
// is judged alone: with "1,0" taken, a fourth field of 6 and a lord of VIP 6, usual is false and
// vip is true.
Ascent ascentOf(const Player& player, int64_t step) {
  const Json row = player.world["ladders"][std::to_string(kAscension)].el(step);
  if (!row || !hasPlan(player, kAscension) || levelOf(player) < row.el(1).whole()) return {};
  const std::vector<int64_t> taken = numbers(takenOf(player, step));
  return {taken[0] == 0, taken[1] == 0 && vipOf(player) >= row.el(4).whole()};
}

// Walks down from the last step as long as both halves are taken, and 0 means that none is left. A
// step at "1,0" stops the walk, so a lord below its VIP level keeps the activity unfinished. An
// empty table counts as finished.
bool hasAscended(const Player& player) {
  int64_t step = player.world["ladders"][std::to_string(kAscension)].size();
  while (step > 0 && takenOf(player, step) == "1,1") --step;
  return step == 0;
}

Json ascensionInfo(const Player& player) {
  Json steps = Json::array(), taken = Json::array();
  for (const Json& row : player.world["ladders"][std::to_string(kAscension)]) {
    // Taken before the row is added, so the first one gets 1, the same number by which el and
    // takenOf find the step.
    const int64_t id = steps.size() + 1;
    steps.add(Json::map({{"id", id},
                         {"lv", row.el(1)},
                         {"description", fmt::format("主公等级达到{}级", row.el(1).whole())},
                         {"award", row.el(2)},
                         {"vip_award", row.el(3)},
                         {"vip_limit", row.el(4)}}));
    taken.add(Json::map({{"aid", kAscension}, {"atype", std::to_string(id)}, {"avalue", takenOf(player, id)}}));
  }
  return hasAscended(player) ? Json::map() : Json::map({{"isOpen", hasPlan(player, kAscension)}, {"cfg", steps}, {"infoList", taken}});
}

Json claimAscent(Player& player, int64_t step) {
  // This must be read before the flags are written: afterwards ascentOf would find the halves
  // taken and nothing would be given.
  const Ascent ascent = ascentOf(player, step);
  if (!ascent.usual && !ascent.vip) return refuse("无法领取");
  const Json row = player.world["ladders"][std::to_string(kAscension)].el(step);
  Json gain = Json::map();
  const bool hadVip = takenOf(player, step).ends_with('1');
  // The first flag may be 1 in either case: if the usual reward is not due now, it was taken
  // earlier. With "1,0" and the VIP half now due this writes "1,1", and only that half is given
  // below.
  player.set(kTaken, std::to_string(step), fmt::format("1,{:d}", hadVip || ascent.vip));
  if (ascent.usual) gain.set("nomalAward", give(player, row.el(2)));
  if (ascent.vip) gain.set("vipAward", give(player, row.el(3)));
  return ok(gain);
}
const Finished ascended{kAscension, hasAscended};
const RedSpot ascensionCalls{kAscension, [](const Player& player) {
                               for (int64_t step = 1; step <= player.world["ladders"][std::to_string(kAscension)].size(); ++step)
                                 if (const Ascent ascent = ascentOf(player, step); ascent.usual || ascent.vip) return true;
                               return false;
                             }};

// ---- 109: three colonies, each open since some day, with the days whose yield he has taken

constexpr int64_t kColony = 109, kColonies = 3, kDays = 5, kPrice = 500;

struct Colony {
  // 0 stands for a colony that is not open, which openColony and yieldsOf test for.
  int64_t days = 0;                                        // since it was opened, that one counted
  Json taken{};
};
Colony colonyOf(const Player& player, int64_t number) {
  const Json record = player.world["colonies"][std::to_string(number)];
  return record ? Colony{dayOf(player, record["since"].whole()), record["taken"]} : Colony();
}
void keepColony(Player& player, int64_t number, const Json& record) { player.set("colonies", std::to_string(number), record); }

Json colonyInfo(const Player& player) {
  Json days = Json::array(), state = Json::map();
  // The three columns belong to colonies 1, 2 and 3 in this order; yieldsOf picks its column by
  // the colony's number.
  for (const Json& row : player.world["colonyYields"])
    days.add(Json::map({{"day", days.size() + 1}, {"resource", row.el(1)}, {"battle", row.el(2)}, {"gold", row.el(3)}}));
  std::vector<std::string> flags;
  for (int64_t number = 1; number <= kColonies; ++number) {
    const Colony colony = colonyOf(player, number);
    std::string text = "0,0";
    // Five flags follow the two fixed fields: with days 1 and 2 taken the text becomes
    // "0,0,1,1,0,0,0".
    for (int64_t day = 1; day <= kDays; ++day) text += rows::has(colony.taken, day) ? ",1" : ",0";
    flags.push_back(text);
    state.set(fmt::format("day{}", number), colony.days);
  }
  state.set("info", fmt::format("{}", fmt::join(flags, ";")));
  return ok(days, state);
}

Json openColony(Player& player, int64_t number) {
  // The number comes from the client and is checked before it serves as a key. Any counted day
  // means that the colony is already open, so its record and the days taken are not overwritten.
  if (number < 1 || number > kColonies || colonyOf(player, number).days > 0) return refuse("无法开启");
  if (!payGold(player, kPrice)) return refuse("元宝不足");
  keepColony(player, number, Json::map({{"since", player.now()}, {"taken", Json::array()}}));
  return ok(kPrice);
}

std::string yieldsOf(const Player& player, int64_t number, int64_t days) {   // of so many, but for those that he has taken
  const Colony colony = colonyOf(player, number);
  std::string all;
  // The test of colony.days keeps a closed colony empty even when the caller asks for all five
  // days, as the ending does.
  for (int64_t day = 1; colony.days > 0 && day <= days; ++day)
    if (!rows::has(colony.taken, day)) addField(all, player.world["colonyYields"].el(day).el(number).text());
  return all;
}

Json harvest(Player& player, int64_t number) {
  // On the third day this is min(5, 3) = 3, and if day 1 was taken before, days 2 and 3 are paid.
  // After the fifth day the bound stays at 5, so late harvests still bring what is left.
  const int64_t days = std::min(kDays, colonyOf(player, number).days);
  const std::string all = yieldsOf(player, number, days);
  if (all.empty()) return refuse("无法领取");
  Json record = player.world["colonies"][std::to_string(number)], taken = Json::array();
  // Days taken earlier lie within this bound, so writing the list anew from 1 loses none of them.
  for (int64_t day = 1; day <= days; ++day) taken.add(day);
  record.set("taken", taken);
  keepColony(player, number, record);
  give(player, all);
  return ok(all);
}

bool yieldWaits(const Player& player) {
  for (int64_t number = 1; number <= kColonies; ++number)
    if (!yieldsOf(player, number, std::min(kDays, colonyOf(player, number).days)).empty()) return true;
  return false;
}
// The next day's yield comes due as the day changes, hence hour 0 as the time to look again.
const RedSpot colonyCalls{kColony, yieldWaits, [](const Player& player) { return nextHour(player.now(), 0); }};

const Fresh fresh{kColony, {"colonies"}};
const Ending ending{kColony, [](Player& player, const Json&) {
                      // There is one record for each opened colony, so two of them give back 2 *
                      // 500 = 1000, written as "10|1000".
                      const Json all = player.world["colonies"];
                      sendGift(player, "屯田活动", fmt::format("屯田活动已经结束，主公开启{}处屯田投入的元宝如数返还，请主公收下。", all.size()),
                               all.size() ? fmt::format("10|{}", kPrice * all.size()) : "");
                      std::string rest;                    // he was promised five days, however late he began
                      for (int64_t number = 1; number <= kColonies; ++number)
                        if (const std::string yields = yieldsOf(player, number, kDays); !yields.empty()) addField(rest, yields);
                      sendGift(player, "屯田所得", "屯田活动已经结束，主公尚未收取的屯田所得已随信送到，请主公收下。", rest);
                    }};

// The price and the least VIP level of each plan are set here: 1000 from VIP 4 for growth, 3000
// from VIP 5 for ascension.
const Command replies[] = {{"getAct115Info", [](Player& player, const Json&) { return ok(growthInfo(player)); }},
                           {"startAct115Task", [](Player& player, const Json&) { return buyPlan(player, kGrowth, 1000, 4); }},
                           {"getAct115Reward", [](Player& player, const Json& arguments) { return growth.answer(player, arguments.el(1).whole()); }},
                           {"getAct169", [](Player& player, const Json&) { return ok(ascensionInfo(player)); }},
                           {"openActivity", [](Player& player, const Json&) { return buyPlan(player, kAscension, 3000, 5); }},
                           {"getAct169Award", [](Player& player, const Json& arguments) { return claimAscent(player, arguments.el(1).whole()); }},
                           {"getAct109Info", [](Player& player, const Json&) { return colonyInfo(player); }},
                           {"startAct109", [](Player& player, const Json& arguments) { return openColony(player, arguments.el(1).whole()); }},
                           {"gainAct109Reward", [](Player& player, const Json& arguments) { return harvest(player, arguments.el(1).whole()); }}};

}  // namespace
}  // namespace server
