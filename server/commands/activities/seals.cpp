// Lanterns, some every day, are exchanged for other things.
#include "game/core/dice.h"
#include "server/activities.h"
#include "server/deeds.h"
#include "server/purse.h"
#include "server/today.h"

namespace server {
namespace {

// Hands out an item once a day and after fights, and takes it back in exchange for offers. The
// item, its daily amount, the offers and the most that fights may bring in a day are all read from
// "seals". Two counters of the day are kept apart, so the daily gift uses up none of the room for
// finds.
constexpr int64_t kActivity = 192;
constexpr const char *kDaily = "dailySeals", *kFound = "foundSeals";

Json info(const Player& player) {
  const Json plan = player.world["seals"];
  Json offers = Json::array();
  for (const Json& offer : plan["offers"]) offers.add(Json::map({{"id", offers.size() + 1}, {"need", offer.el(1)}, {"reward", offer.el(2)}}));
  const std::string daily = itemText(plan["item"].whole(), plan["daily"].whole());
  return ok(offers, doneToday(player, kDaily), daily, held(player, plan["item"].whole()), plan["most"]);
}

Json takeDaily(Player& player) {
  if (doneToday(player, kDaily) > 0) return refuse("今日奖励已领取");
  const Json plan = player.world["seals"];
  countToday(player, kDaily);
  give(player, itemText(plan["item"].whole(), plan["daily"].whole()));
  return ok();
}

Json exchange(Player& player, int64_t id) {
  const Json plan = player.world["seals"], offer = plan["offers"].el(id);
  // The order matters: an unknown id stops at the first test, so nothing is paid without an offer
  // to give for it.
  if (!offer || !pay(player, itemText(plan["item"].whole(), offer.el(1).whole()))) return refuse("道具数量不足");
  give(player, offer.el(2));
  return ok();
}

// Fights of five kinds bring one now and then, up to the most of a day.
const Hears finds{{Deed::WonMission, Deed::BeatBandits, Deed::BeatLord, Deed::WonStateWar, Deed::WonDuel}, [](Player& player, const Told& told) {
                    constexpr int kChance = 40;
                    const Json plan = player.world["seals"];
                    if (!activityOf(player, kActivity)) return;
                    int64_t found = 0, room = plan["most"].whole() - doneToday(player, kFound);
                    // Each fight rolls for itself, with 40 chances in 100. If the most is 10 and 8
                    // were found today, room is 2, and a report of 6 fights stops at the second
                    // find. Without room there is no roll at all.
                    for (int64_t time = 0; time < told.count && found < room; ++time) found += roll(1, 100) <= kChance ? 1 : 0;
                    // Counted one by one, so that the next report finds its room smaller by all
                    // that was found here.
                    for (int64_t each = 0; each < found; ++each) countToday(player, kFound);
                    if (found) present(player, itemText(plan["item"].whole(), found));
                  }};

// Lights up for the daily gift alone; an offer that he could pay for does not count.
const RedSpot redSpot{kActivity, [](const Player& player) { return doneToday(player, kDaily) == 0; }};
const Command replies[] = {{"getAct192Info", [](Player& player, const Json&) { return info(player); }},
                           {"getAct192DailyReward", [](Player& player, const Json&) { return takeDaily(player); }},
                           {"doAct192Swap", [](Player& player, const Json& arguments) { return exchange(player, arguments.el(1).whole()); }}};

}  // namespace
}  // namespace server
