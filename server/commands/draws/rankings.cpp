// Rankings of lords while an activity runs: by gold charged, by what else they have done, and by power within a state.
#include "engine/time.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "server/activities.h"
#include "server/clock.h"
#include "server/commands/draws/draw.h"
#include "server/deeds.h"
#include "server/endings.h"
#include "server/people.h"
#include "server/purse.h"
#include "server/states.h"
#include "server/today.h"

namespace server {
namespace {

constexpr int64_t kCharged = 301, kServers = 186, kPower = 404, kHour = 3600;
constexpr const char *kTaken = "placesTaken", *kBest = "bestPlaces";       // of each ranking: the steps, and the best place that counts

int64_t soldiersOf(const Player& player) {
  int64_t all = 0;
  for (const Json& troop : player.data("getAllSoldiers")) all += troop["scount"].whole();
  return all;
}

// Rankings of deeds: what counts, by the name of its column, and how much the most eager of the others do in a day; 0: as much as the power
// says that they began with.
struct Contest {
  int64_t activity;
  const char *title, *score;
  int64_t pace;
  // Counts for a lord who has a Player of his own; the pace serves for the others.
  int64_t (*own)(const Player&, int64_t since);
};
constexpr int64_t kBlue = 2;                               // the worst piece that counts as forged
// Services share one deed, so the filter picks the kind that a contest counts.
int64_t servedSince(const Player& player, int64_t since, int64_t service) {
  return didSince(player, since, Deed::Served, [service](int64_t of) { return of == service; });
}
// Goes by the quality in the equip table; didSince() uses it as a filter, so lesser pieces do not
// count as forged.
bool isFine(int64_t piece) { return ConfigData::find("equip", piece)["e_qua"].whole() >= kBlue; }
// The last three ignore the start and take what a lord has at this moment, so their scores can
// fall again when he spends iron or food or loses soldiers.
constexpr Contest kContests[] = {
    {kCharged, "充值排行", "充值数额", 0, [](const Player& player, int64_t since) { return didSince(player, since, Deed::Charged); }},
    {302, "建设排行", "建设次数", 9, [](const Player& player, int64_t since) { return servedSince(player, since, Service::Building); }},
    {303, "国战排行", "国战次数", 4, [](const Player& player, int64_t since) { return servedSince(player, since, Service::StateWar); }},
    {304, "城战排行", "城战次数", 6, [](const Player& player, int64_t since) { return servedSince(player, since, Service::CityWar); }},
    {305, "洗炼排行", "洗炼总数", 30, [](const Player& player, int64_t since) { return didSince(player, since, Deed::Washed); }},
    {306, "锻造排行", "锻造次数", 8, [](const Player& player, int64_t since) { return didSince(player, since, Deed::Forged, isFine); }},
    {307, "屯铁排行", "镔铁", 0, [](const Player& player, int64_t) { return held(player, IRON); }},
    {308, "屯粮排行", "粮草", 0, [](const Player& player, int64_t) { return held(player, FOOD); }},
    {309, "兵力排行", "兵力", 0, [](const Player& player, int64_t) { return soldiersOf(player); }}};
// The ranking of servers counts the same as that of gold charged, so it borrows that entry. The
// ranking of power has no entry and gives nullptr, as does an unknown number.
const Contest* contest(int64_t activity) {
  const auto* const found = std::ranges::find(kContests, activity == kServers ? kCharged : activity, &Contest::activity);
  return found == std::end(kContests) ? nullptr : found;
}

// The activity must have a contest, for the pointer is followed without a test; rankingBy() and
// placeOf() turn the ranking of power aside before they come here.
int64_t scoreOf(const Player& player, const Json& lord, const Json& activity) {
  constexpr int64_t kDay = 86400, kLeast = 20, kSpread = 81;
  const int64_t uid = lord["uid"].whole(), vip = lord["vip"].whole(), start = activity["startts"].whole();
  const Contest& counted = *contest(activity["aid"].whole());
  // The parameter hides the function of the same name, hence server::. A lord with a Player is
  // counted by his real deeds; for the others a score is worked out from their numbers, the same
  // at each look.
  if (const Player* const other = uid == player.uid ? &player : server::lord(player, uid)) return counted.own(*other, start);
  // With vip 3 and uid 10 it is 3 * 3 * 50 + 370 % 200 = 450 + 170 = 620, whatever the time.
  if (counted.activity == kCharged) return vip * vip * 50 + uid * 37 % 200;
  // Lies between 20 and 100. The number of the activity is mixed in so that the same lord is not
  // equally eager in each contest: uid 100 in 302 has 20 + 30200 % 81 = 88.
  const int64_t zeal = kLeast + uid * counted.activity % kSpread;          // of a hundred, another order for each
  // Stops at the end of the activity, so these scores stand still from then on.
  const int64_t time = std::min(player.now(), activity["endts"].whole()) - start;
  // With a pace of 9 and a zeal of 88, two days make 9 * 88 * 2 / 100 = 15. The multiplication
  // comes first, so that parts of a day count too. Without a pace the score comes from the power
  // at the beginning and does not grow.
  return counted.pace ? counted.pace * zeal * time / kDay / 100 : lord["began"].whole() * zeal / 100;
}

// The answer of rankingOf(): himself, then the first ten. Who has done nothing has no place.
Json rankingBy(const Player& player, const Json& activity) {
  if (activity["aid"].whole() == kPower)
    return ranking(player, 1, [state = player.profile().state()](const Json& lord) { return state > 0 && lord["ustate"].whole() == state; });
  Json lords = others(player), all = Json::array();
  // He is entered among the lords, so that he is sorted by the same rule as they are.
  lords.add(player.data("getPlayerInfo"));
  for (Json lord : lords) {
    const int64_t score = scoreOf(player, lord, activity);
    lord.set("value", score);
    if (score > 0) all.add(lord);
  }
  rows::sort(all, {{"value", Down}});
  return rankingOf(player, 1, all);
}

// ---- the place that counts: the best since the first evening, of power that of the last, and of the servers that at their close

int64_t opens(const Json& activity) { return hourOf(activity["startts"].whole(), 19); }

// The best place so far, with 0 for none. A kept 5 and a rank of 3 give 3; a kept 5 with a rank of
// 8 or 0 stays 5. For power and servers the rank of the moment is left out, and the place is what
// closeNow() has kept.
int64_t placeOf(const Player& player, const Json& activity) {
  const std::string name = activity["aid"].text();
  const int64_t best = player.world[kBest][name].whole();
  const bool counts = name != std::to_string(kPower) && name != std::to_string(kServers) && player.now() >= opens(activity);
  // The order matters: for the ranking of power counts is false, and scoreOf(), which has no
  // contest for it, is not reached. A score of 0 also spares the sorting.
  const bool competes = counts && scoreOf(player, player.data("getPlayerInfo"), activity) > 0;
  const int64_t rank = competes ? rankingBy(player, activity).el(2)["rank"].whole() : 0;
  return best == 0 || (rank > 0 && rank < best) ? rank : best;
}
// Overwrites without comparing, so whoever calls it must bring the place that is to stand, as a
// rule the answer of placeOf().
void keepPlace(Player& player, const Json& activity, int64_t rank) { player.set(kBest, activity["aid"].text(), rank); }

const Later followed{"placeCounts", [](Player& player, const Json& id) {
                       // The activity may be over by the time this runs, and then nothing is kept.
                       if (const Json activity = activityOf(player, id.whole())) keepPlace(player, activity, placeOf(player, activity));
                     }};
const Hears climbs{{Deed::Charged, Deed::Served, Deed::Washed, Deed::Forged, Deed::Levied, Deed::Gathered, Deed::Recruited},
                   [](Player& player, const Told&) {       // once it is done, or when the places begin to count
                     // The scores of other lords rise with time, so a place has to be noted when a
                     // deed brings it and not at the next look at the ranking. Deeds before the
                     // first evening are followed up at that hour. One deed can matter to several
                     // contests, so each one that runs is looked at.
                     for (const Contest& each : kContests)
                       if (const Json activity = activityOf(player, each.activity))
                         followed.at(player, std::max(player.now(), opens(activity)), each.activity);
                   }};

// ---- what places bring

Json stepsOf(const Player& player, int64_t activity) {
  // An activity without steps of its own uses those of the ranking of gold charged.
  const Json plans = player.world["rankingSteps"], own = plans[std::to_string(activity)];
  return placeRewards(own ? own : plans[std::to_string(kCharged)]);
}

// The values go to the client as they are, from power(): -1, 0 and 1.
enum Status { Open = -1, Ready, Taken };
std::vector<Status> statesOf(const Player& player, const Json& activity) {
  const int64_t place = placeOf(player, activity), id = activity["aid"].whole();
  const Json taken = player.world[kTaken][std::to_string(id)];
  std::vector<Status> all;
  for (const Json& step : stepsOf(player, id)) {
    // The upper bound alone decides, so a good place also earns the steps below it: with steps 1
    // to 1, 2 to 3 and 4 to 10, second place reaches the last two.
    const bool isReached = place > 0 && place <= step["max_rank"].whole();
    // The list grows by one with each step, so its size plus 1 is the number of this step, the
    // same number that claim() enters. Taken comes first, so that a claimed step cannot become
    // ready again.
    all.push_back(rows::has(taken, std::ssize(all) + 1) ? Taken : isReached ? Ready : Open);
  }
  return all;
}

Json claim(Player& player, int64_t id, int64_t step) {
  const Json activity = activityOf(player, id);
  if (!activity || (id != kPower && !contest(id))) return refuse("活动已关闭");
  // The place is kept before it is paid for, so that a later fall in the ranking does not undo it.
  keepPlace(player, activity, placeOf(player, activity));
  const std::vector<Status> states = statesOf(player, activity);
  // The step is the client's number, counted from 1, and is checked against the range before it is
  // used as an index.
  if (step < 1 || step > std::ssize(states) || states[static_cast<size_t>(step - 1)] != Ready) return refuse("未达成领取条件");
  // Entered under the same path that statesOf() reads, which turns the step from Ready to Taken.
  player.change(fmt::format("{}/{}", kTaken, id), [&](Json& taken) { taken.add(step); });
  return ok(give(player, stepsOf(player, id).el(step)["reward"]));
}

// What he has earned and not claimed comes when it is over.
void sendRest(Player& player, const Json& activity) {
  const std::vector<Status> states = statesOf(player, activity);
  const Json steps = stepsOf(player, activity["aid"].whole());
  std::vector<std::string> rewards;
  for (size_t step = 0; step < states.size(); ++step)
    if (states[step] == Ready) rewards.push_back(steps.el(static_cast<int64_t>(step) + 1)["reward"].text());
  const Contest* const deeds = contest(activity["aid"].whole());
  // The ranking of power has no contest and gets its title here.
  const std::string_view title = deeds ? deeds->title : "国家骨干";
  sendGift(player, title, fmt::format("“{}”已经结束，主公尚未领取的排名奖励已随信送到，请主公收下。", title), together(rewards));
}

// ---- the answers

Json deeds(Player& player, int64_t id) {
  const Contest* const counted = contest(id);
  const Json activity = activityOf(player, id);
  if (!counted || !activity) return refuse("活动未开启");
  const int64_t best = placeOf(player, activity);
  // Looking at the ranking also notes the place, which is then shown as history_rank and used by
  // statesOf().
  keepPlace(player, activity, best);
  const Json ranking = rankingBy(player, activity), own = ranking.el(2);
  const std::vector<Status> states = statesOf(player, activity);
  std::string taken;
  // One field for each step; Ready and Open both become 0 here, and redspot tells whether one can
  // be claimed.
  for (const Status state : states) addField(taken, std::to_string(state == Taken ? 1 : 0));
  return ok(Json::map({{"act_info", Json::map({{"reward_ts", opens(activity)}, {"desc", fmt::format("排名|{}", counted->score)}, {"avalue", taken}})},
                       {"act_params", Json::map({{"base_qua", kBlue}})},
                       {"cfg", stepsOf(player, id)},
                       {"me_info", Json::map({{"rank", own["rank"].whole()}, {"value", scoreOf(player, own, activity)}, {"history_rank", best}})},
                       {"rank_info", ranking.el(3)},
                       {"redspot", std::ranges::count(states, Ready) > 0 ? 1 : 0}}));
}

Json servers(const Player& player) {
  constexpr int64_t kOthers = 9;
  const Json activity = activityOf(player, kServers);
  if (!activity) return refuse("活动未开启");
  const Json ranking = rankingBy(player, activity), own = ranking.el(2);
  Json lords = Json::array();
  // Lords stand for servers here: each row is a copy that gets a server number from 1 to 9 by its
  // uid, so uid 20 has 20 % 9 + 1 = 3. The player's own row is given 1.
  for (Json lord : ranking.el(3)) {
    lord.set("charge", lord["value"]);
    lord.set("sign_name", "山河");
    lord.set("snum", lord["uid"] == own["uid"] ? 1 : lord["uid"].whole() % kOthers + 1);
    lords.add(lord);
  }
  return ok(stepsOf(player, kServers), lords,
            Json::map({{"rank", own["rank"] ? own["rank"].whole() : -1}, {"charge", scoreOf(player, own, activity)}}));
}

Json power(const Player& player) {
  const Json activity = activityOf(player, kPower);
  if (!activity) return refuse("活动未开启");
  Json steps = Json::array();
  for (const Json& step : stepsOf(player, kPower))
    steps.add(Json::map({{"rank_min", step["min_rank"]}, {"rank_max", step["max_rank"]}, {"reward", step["reward"]}}));
  std::string states;
  for (const Status state : statesOf(player, activity)) addField(states, std::to_string(static_cast<int>(state)));
  return ok(0, rankingBy(player, activity).el(3), steps, states);
}

// Each keeps its places and claims for one time, calls while something can be claimed, and sends the rest.
struct Entry {
  Entry(int64_t id) {
    const Fresh fresh{id, {fmt::format("{}/{}", kTaken, id), fmt::format("{}/{}", kBest, id)}};
    // Servers have no claims: their reward is sent by the last of the endings below, so the
    // sending of the rest and the red spot are left out.
    if (id == kServers) return;
    const Ending ending{id, sendRest};
    const RedSpot redSpot{id, [id](const Player& player) {
                            const Json activity = activityOf(player, id);
                            // The activity is tested first, since statesOf() needs the number and
                            // the times in it.
                            return activity && std::ranges::count(statesOf(player, activity), Ready) > 0;
                          }};
  }
};
const Entry entries[] = {301, 302, 303, 304, 305, 306, 307, 308, 309, kPower, kServers};
// Takes the rank as it is now, even when it is worse than before or 0. placeOf() does not look at
// the live ranking for these two, so without this they would have no place to reward.
void closeNow(Player& player, const Json& activity) { keepPlace(player, activity, rankingBy(player, activity).el(2)["rank"].whole()); }
const Ending endings[] = {{kPower, closeNow, 5 * kHour},   // at seven in the evening
                          {kServers, closeNow, 12 * kHour},
                          {kServers, [](Player& player, const Json& activity) {
                             // Reads the place that closeNow() kept twelve hours apart from this,
                             // not the ranking at the time of sending.
                             rewardPlace(player, "充值排行榜", placeOf(player, activity), stepsOf(player, kServers));
                           }}};

const Command replies[] = {
    {"getActRankInfo", [](Player& player, const Json& arguments) { return deeds(player, arguments.el(1).whole()); }},
    {"getActRankReward", [](Player& player, const Json& arguments) { return claim(player, arguments.el(1).whole(), arguments.el(2).whole()); }},
    {"getAct186Info", [](Player& player, const Json&) { return servers(player); }},
    {"getAct404Info", [](Player& player, const Json&) { return power(player); }},
    {"doAct404", [](Player& player, const Json& arguments) { return claim(player, kPower, arguments.el(1).whole()); }}};

}  // namespace
}  // namespace server
