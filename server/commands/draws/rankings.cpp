// Rankings of lords while an activity runs: by gold charged, by what else they have done, and by power within a state.
#include "engine/time.h"
#include "game/core/rows.h"
#include "server/activities.h"
#include "server/commands/draws/draw.h"
#include "server/people.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr int64_t kCharged = 301, kServers = 186, kPower = 404;
constexpr const char* kTaken = "placesTaken";              // of each ranking, the steps

int64_t scoreOf(const Player& player, const Json& lord, int64_t activity) {
  const int64_t uid = lord["uid"].whole(), vip = lord["vip"].whole(), power = lord["upower"].whole();
  if (activity != kCharged) return power * (50 + uid * activity % 41) / 100;   // another order for each
  return uid == player.uid ? player.world["goldCharged"].whole() : vip * vip * 50 + uid * 37 % 200;
}

// The answer of rankingOf(): himself, then the first ten. Who has done nothing has no place.
Json rankingBy(const Player& player, int64_t activity) {
  Json lords = people(player), all = Json::array();
  lords.add(player.data("getPlayerInfo"));
  for (Json lord : lords) {
    const int64_t score = scoreOf(player, lord, activity);
    lord.set("value", score);
    if (score > 0) all.add(lord);
  }
  rows::sort(all, {{"value", Down}});
  return rankingOf(player, 1, all);
}
Json rankingInState(const Player& player) {
  return ranking(player, 1, [state = player.data("getPlayerInfo")["ustate"]](const Json& lord) { return lord["ustate"] == state; });
}

// ---- what places bring

Json stepsOf(const Player& player, int64_t activity) {
  const Json plans = player.world["rankingSteps"], own = plans[std::to_string(activity)];
  return placeRewards(own ? own : plans[std::to_string(kCharged)]);
}

enum Status { Open = -1, Ready, Taken };
std::vector<Status> statesOf(const Player& player, int64_t activity, const Json& ranking) {
  const int64_t rank = ranking.el(2)["rank"].whole();
  const Json taken = player.world[kTaken][std::to_string(activity)];
  std::vector<Status> all;
  for (const Json& step : stepsOf(player, activity)) {
    const bool isReached = rank > 0 && rank <= step["max_rank"].whole();
    all.push_back(rows::has(taken, std::ssize(all) + 1) ? Taken : isReached ? Ready : Open);
  }
  return all;
}

std::vector<Status> statesOf(const Player& player, int64_t activity) {
  return statesOf(player, activity, activity == kPower ? rankingInState(player) : rankingBy(player, activity));
}

Json claim(Player& player, int64_t activity, int64_t step) {
  const std::vector<Status> states = statesOf(player, activity);
  if (step < 1 || step > std::ssize(states) || states[static_cast<size_t>(step - 1)] != Ready) return refuse("未达成领取条件");
  Json taken = player.world[kTaken], steps = taken[std::to_string(activity)];
  steps.add(step);
  taken.set(std::to_string(activity), steps);
  player.world.set(kTaken, taken);
  return ok(give(player, stepsOf(player, activity).el(static_cast<int>(step))["reward"]));
}

// ---- the answers

Json deeds(const Player& player, int64_t activity) {
  constexpr const char* kScores[] = {"充值元宝", "建设次数", "国战次数", "城战次数", "洗炼次数", "锻造次数", "镔铁", "粮草", "兵力"};
  constexpr int64_t kEvening = 19 * 3600;                  // of the first day: from then on places are rewarded
  const int64_t kind = activity - kCharged;
  if (kind < 0 || kind >= std::ssize(kScores)) return refuse("活动未开启");
  const Json ranking = rankingBy(player, activity), own = ranking.el(2);
  const std::vector<Status> states = statesOf(player, activity, ranking);
  const int64_t start = activityOf(player, activity)["startts"].whole();
  std::string taken;
  for (const Status state : states) taken += fmt::format("{}{}", taken.empty() ? "" : ",", state == Taken ? 1 : 0);
  return ok(Json::map(
      {{"act_info", Json::map({{"reward_ts", Time::midnight(start) + kEvening}, {"desc", fmt::format("排名|{}", kScores[kind])}, {"avalue", taken}})},
       {"act_params", Json::map({{"base_qua", 2}})},
       {"cfg", stepsOf(player, activity)},
       {"me_info", Json::map({{"rank", own["rank"].whole()}, {"value", scoreOf(player, own, activity)}, {"history_rank", own["rank"].whole()}})},
       {"rank_info", ranking.el(3)},
       {"redspot", std::ranges::count(states, Ready) > 0 ? 1 : 0}}));
}

Json servers(const Player& player) {
  constexpr int64_t kOthers = 9;
  const Json ranking = rankingBy(player, kCharged), own = ranking.el(2);
  Json lords = Json::array();
  for (Json lord : ranking.el(3)) {
    lord.set("charge", lord["value"]);
    lord.set("sign_name", "山河");
    lord.set("snum", lord["uid"] == own["uid"] ? 1 : lord["uid"].whole() % kOthers + 1);
    lords.add(lord);
  }
  return ok(stepsOf(player, kServers), lords,
            Json::map({{"rank", own["rank"] ? own["rank"].whole() : -1}, {"charge", scoreOf(player, own, kCharged)}}));
}

Json power(const Player& player) {
  Json steps = Json::array();
  for (const Json& step : stepsOf(player, kPower))
    steps.add(Json::map({{"rank_min", step["min_rank"]}, {"rank_max", step["max_rank"]}, {"reward", step["reward"]}}));
  const Json ranking = rankingInState(player);
  std::string states;
  for (const Status state : statesOf(player, kPower, ranking)) states += fmt::format("{}{}", states.empty() ? "" : ",", static_cast<int>(state));
  return ok(0, ranking.el(3), steps, states);
}

bool calls(const Player& player, int64_t activity) { return std::ranges::count(statesOf(player, activity), Ready) > 0; }
const RedSpot redSpots[] = {{kCharged, [](const Player& player) { return calls(player, kCharged); }},
                            {kPower, [](const Player& player) { return calls(player, kPower); }}};
const Command replies[] = {
    {"getActRankInfo", [](Player& player, const Json& arguments) { return deeds(player, arguments.el(1).whole()); }},
    {"getActRankReward", [](Player& player, const Json& arguments) { return claim(player, arguments.el(1).whole(), arguments.el(2).whole()); }},
    {"getAct186Info", [](Player& player, const Json&) { return servers(player); }},
    {"getAct404Info", [](Player& player, const Json&) { return power(player); }},
    {"doAct404", [](Player& player, const Json& arguments) { return claim(player, kPower, arguments.el(1).whole()); }}};

}  // namespace
}  // namespace server
