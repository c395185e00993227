// A reward for each day with a recharge. Nobody can pay here: the days are those that goals.json says, and only their rewards are taken.
#include "game/core/rows.h"
#include "server/activities.h"
#include "server/deeds.h"
#include "server/endings.h"
#include "server/ladder.h"
#include "server/purse.h"

namespace server {
namespace {

// The gold is only shown, as need_gold of each day; whether a day is reached is read from the
// saved list.
constexpr int64_t kActivity = 144, kGold = 100;
constexpr const char* kDays = "chargedDays";
using enum StepStatus::Id;

// A pair of status and time for each day reached, in their order. With nothing saved the first day
// alone counts as reached, at the start of the activity.
Json chargedDays(const Player& player) {                   // the free gift waits from the beginning
  const Json reached = player.world[kDays];
  return reached.size() ? reached : Json::array({Json::array({Ready, activityOf(player, kActivity)["startts"]})});
}

Json days(const Player& player) {
  Json all = Json::array();
  for (const Json& row : player.world["ladders"][std::to_string(kActivity)]) {
    // all.size() is the number of rows already built, so the third row reads el(3) but goes out as
    // day 2: the client counts days from 0. A day not yet reached has an empty text.
    const Json reached = chargedDays(player).el(all.size() + 1);
    const std::string value = reached ? fmt::format("{},{}", reached.el(1).whole(), reached.el(2).whole()) : "";
    all.add(Json::map({{"day", all.size()}, {"need_gold", kGold}, {"reward", row.el(2)}, {"avalue", value}}));
  }
  return all;
}
bool calls(const Player& player) {
  return std::ranges::any_of(chargedDays(player), [](const Json& day) { return day.el(1).whole() == Ready; });
}

Json claim(Player& player, int64_t day) {
  // The day comes counted from 0, hence the + 1 here and below.
  Json reached = chargedDays(player), one = reached.el(day + 1);
  if (one.el(1).whole() != Ready) return refuse("无法领取");
  one.set("1", Taken);
  reached.set(std::to_string(day + 1), one);
  // The whole list is written back, with the first day too if it was only assumed so far; from
  // then on chargedDays() finds it saved.
  player.world.set(kDays, reached);
  const Json gain = give(player, rows::find(days(player), "day", day)["reward"]);
  return ok(gain, days(player));
}

const Unclaimed unclaimed{kActivity, "每日充值", [](const Player& player) {
                            std::vector<std::string> rewards;
                            // The day moves on with each row, Ready or not, to keep in step with
                            // the list of days reached.
                            for (int64_t day = 1; const Json& row : days(player))
                              if (chargedDays(player).el(day++).el(1).whole() == Ready) rewards.push_back(row["reward"].text());
                            return rewards;
                          }};
const Fresh fresh{kActivity, {kDays}};
const RedSpot redSpot{kActivity, calls};
const Command replies[] = {
    {"getAct144Info", [](Player& player, const Json&) { return ok(days(player), chargedToday(player), calls(player) ? 1 : 0); }},
    {"getAct144Reward", [](Player& player, const Json& arguments) { return claim(player, arguments.el(1).whole()); }}};

}  // namespace
}  // namespace server
