// Goals of all kinds, each a ladder that the wire writes in another way: gold spent and recharged, what the server and the state have reached.
#include "game/config/ids.h"
#include "server/activities.h"
#include "server/deeds.h"
#include "server/endings.h"
#include "server/ladder.h"

namespace server {
namespace {

// Adds up the same rows that byAllInfo() sends as state_pay, so the total and the figures by state
// agree.
int64_t chargedByAll(const Player& player) {
  int64_t gold = 0;
  for (const Json& state : player.world["chargedByState"]) gold += state["pay"].whole();
  return gold;
}
// Lords of all the levels listed are added into one number, which the steps are measured by.
int64_t vipLords(const Player& player) {
  int64_t lords = 0;
  for (const Json& level : player.world["vipLords"]) lords += level["num"].whole();
  return lords;
}

// Each ladder joins an activity, its title and a function that says how far the player has come;
// steps, needs and rewards come from the ladder itself.
const Ladder spent{124, "消费有礼", [](const Player& player) { return doneIn(player, 124, Deed::Paid, GOLD); }};
// The same recharge of today counts for both 123 and 106, while 158 has a measure of its own.
const Ladder today{123, "每日返利", chargedToday, Ladder::EachDay}, recharged{106, "充值有礼", chargedToday, Ladder::EachDay},
    rechargedMore{158, "充值送礼", chargedIn<158>}, byAll{130, "全服返利", chargedByAll}, vip{113, "大咖带队", vipLords};
const Ladder conquests{114, "攻城掠地", [](const Player& player) { return doneIn(player, 114, Deed::TookTown); }};

// What 126 asks for: towns of a kind by their level, or better ones. Its first step is a free supply.
constexpr struct {
  // level is only what the client is told; least decides which towns count.
  int64_t level, least;                                    // the best of that kind, by which it is called, and the least
} kTowns[] = {{0, 0}, {5, 3}, {9, 6}, {29, 22}};
// Steps count from 1, and those beyond the fourth use the last entry. Step 3 gives {9, 6}.
const auto& townsOf(int64_t step) { return kTowns[std::min<int64_t>(step, std::size(kTowns)) - 1]; }
// The measure gets the step, because each step counts other towns. One of level 29 counts for all
// four steps, one of level 6 for the first three. Without a record of the activity there is no
// start to count from, and the answer is 0.
const Ladder captures{126, "强国策", [](const Player& player, int64_t step) {
                        const Json activity = activityOf(player, 126);
                        return activity ? didSince(player, activity["startts"].whole(), Deed::TookTown,
                                                   [step](int64_t level) { return level >= townsOf(step).least; })
                                        : 0;
                      }};

// Writes one text for each step in the order of the ladder, so that the place alone tells the
// client which step is meant. Three steps of which the first is taken give 1,0,0 with flag() and a
// comma.
std::string join(const Ladder& ladder, const Player& player, const char* separator, std::string (*text)(const LadderStep&)) {
  std::vector<std::string> all;
  for (const LadderStep& step : ladder.steps(player)) all.push_back(text(step));
  return fmt::format("{}", fmt::join(all, separator));
}
std::string flag(const LadderStep& step) { return step.isTaken ? "1" : "0"; }
std::string needOf(const LadderStep& step) { return fmt::format("1|{}", step.need); }
std::string rewardOf(const LadderStep& step) { return step.reward; }

// ---- What each answers when it is asked. An empty record: he has had everything.

Json spentInfo(const Player& player) {
  Json steps = Json::array(), enabled = Json::array(), received = Json::array();
  // One pass fills three lists: all steps with their needs, the ids of those reached, and the ids
  // of those taken.
  for (const LadderStep& step : spent.steps(player)) {
    steps.add(Json::map({{"id", step.id}, {"gold", step.need}, {"reward", step.reward}}));
    if (step.isReached) enabled.add(step.id);
    if (step.isTaken) received.add(step.id);
  }
  if (spent.hasAll(player)) return Json::map();
  return Json::map({{"cfg", steps}, {"enable", enabled}, {"received", received}, {"cost_gold", spent.have(player)}});
}

// The parameter reward is the field name under which a step carries its reward: "item" for 106,
// "reward" for 123 and 158. The outer "reward" holds the list of steps for all three. The text
// about what is taken comes ready-made, since its form differs too.
Json chargeInfo(const Player& player, const Ladder& ladder, const char* reward, const std::string& taken) {
  Json steps = Json::array();
  for (const LadderStep& step : ladder.steps(player)) steps.add(Json::map({{"id", step.id}, {"gold", step.need}, {reward, step.reward}}));
  return Json::map({{"reward", steps}, {"charge", ladder.have(player)}, {"info", taken}});
}
Json todayInfo(const Player& player) {
  // Gives pairs of id and flag: with step 1 taken and step 2 not, the text is 1|1,2|0. The other
  // two that use chargeInfo() send flags alone, parted by semicolons.
  const auto mark = [](const LadderStep& step) { return fmt::format("{}|{}", step.id, flag(step)); };
  return chargeInfo(player, today, "reward", join(today, player, ",", mark));
}

// Returns Json rather than a string, so that claim() can use it as the state to add to its answer.
Json vipFlags(const Player& player) { return join(vip, player, ",", flag); }
Json vipInfo(const Player& player) {
  // Needs and flags are parted by commas, rewards by semicolons. Needs of 5 and 10 go out as
  // 1|5,1|10.
  return ok(Json::map({{"vip_level_num", join(vip, player, ",", needOf)}, {"rewards", join(vip, player, ";", rewardOf)}}),
            Json::map({{"avalue", vipFlags(player)}}), player.world["vipLords"]);
}

Json conquestInfo(const Player& player) {
  Json steps = Json::array(), done = Json::array();
  for (const LadderStep& step : conquests.steps(player)) {
    steps.add(Json::map({{"id", step.id}, {"count", step.need}, {"desc2", "随国家攻占城池"}, {"reward", step.reward}}));
    // Progress and flag share one text: with 3 towns taken and the reward not yet claimed it is
    // 3|0. The progress is the same in each row, only the flag differs.
    done.add(Json::map({{"atype", step.id}, {"avalue", fmt::format("{}|{}", conquests.have(player), flag(step))}}));
  }
  return conquests.hasAll(player) ? Json::map() : Json::map({{"cfg", steps}, {"act_info", done}});
}

// Used both for what byAllInfo() shows and for what the mail brings, so a change here reaches
// both.
constexpr const char* kStateReward = "10|200";
Json byAllInfo(const Player& player) {
  Json steps = Json::array();
  for (const LadderStep& step : byAll.steps(player))
    steps.add(Json::map({{"id", step.id}, {"count", step.need}, {"desc", "全服累计充值"}, {"reward", step.reward}}));
  if (byAll.hasAll(player)) return Json::map();
  return Json::map({{"cfg", steps},
                    {"cur_gold", byAll.have(player)},
                    {"act_info", Json::map({{"avalue", join(byAll, player, ",", flag)}})},
                    {"state_pay", player.world["chargedByState"]},
                    {"state_reward", kStateReward}});
}
// The first row is taken as the winner without comparing, so chargedByState has to have the
// highest pay in front.
const Ending stateReward{130, [](Player& player, const Json&) {            // for the state whose lords have charged most
                           const Json first = player.world["chargedByState"].el(1);
                           if (first["ustate"] == player.profile().state())
                             sendGift(player, "全服返利", "本国在“全服返利”中充值最多，国家奖励已随信送到，请主公收下。", kStateReward);
                         }};

// type_params names the level by which the kind is called, although the progress counts from the
// least one: step 3 with a need of 2 says 1001,9,2, while towns from level 6 on count in dovalue.
Json captureInfo(const Player& player) {
  constexpr int64_t kVariant = 1301;
  Json steps = Json::array();
  for (const LadderStep& step : captures.steps(player))
    steps.add(Json::map({{"id", step.id},
                         {"type", step.id == 1 ? 0 : 1},
                         {"reward", step.reward},
                         {"status", step.status()},
                         {"type_params", fmt::format("1001,{},{}", townsOf(step.id).level, step.need)},
                         {"dovalue", step.have}}));
  return Json::map({{"cfg", steps}, {"avalue", kVariant}});
}

// These are the three whose info turns into an empty record once everything is taken; both go by
// the same hasAll().
const Finished finished[] = {{124, [](const Player& player) { return spent.hasAll(player); }},
                             {114, [](const Player& player) { return conquests.hasAll(player); }},
                             {130, [](const Player& player) { return byAll.hasAll(player); }}};

// ---- The commands

Json claim(Player& player, const Ladder& ladder, const Json& step, Json (*now)(const Player&)) {
  // A first element of 1 means that the claim went through. Only then is the present state added,
  // and as it is read after the claim, the step just taken already shows as taken.
  Json answer = ladder.answer(player, step.whole());
  if (answer.el(1).whole() == 1) answer.add(now(player));
  return answer;
}
Json claimText(Player& player, const Json& step) {         // answers with the reward as the ladder writes it
  // The list is read before the claim, and its reward is used only if that succeeded. Step 2
  // stands at index 1.
  const std::vector<LadderStep> steps = recharged.steps(player);
  const Json answer = recharged.answer(player, step.whole());
  return answer.el(1).whole() == 1 ? ok(steps[static_cast<size_t>(step.whole()) - 1].reward) : answer;
}

// The client counts the steps of 113 from 0, so 1 is added there; the others are passed on as they
// come. Claims for 124, 123, 113 and 126 also bring the new state, those for 158, 114 and 130 only
// the ladder's own answer.
const Command replies[] = {
    {"getAct124Info", [](Player& player, const Json&) { return ok(spentInfo(player)); }},
    {"getAct124Reward", [](Player& player, const Json& arguments) { return claim(player, spent, arguments.el(1), spentInfo); }},
    {"getAct123Info", [](Player& player, const Json&) { return ok(todayInfo(player)); }},
    {"getAct123Reward", [](Player& player, const Json& arguments) { return claim(player, today, arguments.el(1), todayInfo); }},
    {"getAct106Info", [](Player& player, const Json&) { return ok(chargeInfo(player, recharged, "item", join(recharged, player, ";", flag))); }},
    {"gainChargeReward", [](Player& player, const Json& arguments) { return claimText(player, arguments.el(1)); }},
    {"getAct158Info",
     [](Player& player, const Json&) { return ok(chargeInfo(player, rechargedMore, "reward", join(rechargedMore, player, ";", flag))); }},
    {"gainAct158Reward", [](Player& player, const Json& arguments) { return rechargedMore.answer(player, arguments.el(1).whole()); }},
    {"getAct113Info", [](Player& player, const Json&) { return vipInfo(player); }},
    {"getAct113Reward", [](Player& player, const Json& arguments) { return claim(player, vip, arguments.el(1).whole() + 1, vipFlags); }},
    {"getAct114Info", [](Player& player, const Json&) { return ok(conquestInfo(player)); }},
    {"getAct114Reward", [](Player& player, const Json& arguments) { return conquests.answer(player, arguments.el(1).whole()); }},
    {"getAct130Info", [](Player& player, const Json&) { return ok(byAllInfo(player)); }},
    {"getAct130Reward", [](Player& player, const Json& arguments) { return byAll.answer(player, arguments.el(1).whole()); }},
    {"getAct126Info", [](Player& player, const Json&) { return ok(captureInfo(player)); }},
    {"getAct126Reward", [](Player& player, const Json& arguments) { return claim(player, captures, arguments.el(1), captureInfo); }}};

}  // namespace
}  // namespace server
