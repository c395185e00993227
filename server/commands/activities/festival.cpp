// The festival in spring: signing in day by day, and packs for gold.
#include "game/core/rows.h"
#include "server/activities.h"
#include "server/endings.h"
#include "server/purse.h"
#include "server/today.h"

namespace server {
namespace {

constexpr int64_t kSignIn = 601;
// Gifts 1 to 15 are the days; 16, 17 and 18 are the extra ones for 5, 10 and 15 days.
constexpr int kDays = 15, kExtraDays[] = {5, 10, 15};      // the extra gifts follow the days by number
// kDay serves twice: in the world it is the number of the last day signed, and it also names the
// count of today's signing.
constexpr const char *kDay = "festivalDay", *kTaken = "festivalExtraTaken", *kBought = "festivalBought";

// When an extra gift was taken, in the order of their days; 0 for not yet.
Json extraOf(const Player& player) {
  // Only extras whose days are reached are listed. As kExtraDays rises, the entry at place n is
  // still the extra gift n. The place moves on in each round, also when the gift is left out.
  Json all = Json::array();
  for (int place = 1; const int days : kExtraDays)
    if (const int64_t at = player.world[kTaken].el(place++).whole(); player.world[kDay].whole() >= days)
      all.add(Json::map({{"day", days}, {"get_ts", at}}));
  return all;
}
bool canTake(const Player& player, int64_t number) {
  // Days are taken strictly one after the other and one on a calendar day: after day 7 only 8 will
  // do, and only if nothing was signed today. A missed day thus delays the rest but loses nothing.
  if (number <= kDays) return number == player.world[kDay].whole() + 1 && doneToday(player, kDay) == 0;
  // After 7 days the list has one entry, so 16 finds the first extra gift while 17 finds none and
  // is refused.
  const Json record = extraOf(player).el(number - kDays);
  return record && record["get_ts"].whole() == 0;
}

Json days(const Player& player) {
  Json all = Json::array();
  for (const Json& reward : player.world["festivalGifts"]) all.add(Json::map({{"id", all.size() + 1}, {"reward", reward}}));
  return ok(all, Json::map({{"day", player.world[kDay]}, {"is_get", doneToday(player, kDay)}, {"extra", extraOf(player)}}));
}
Json take(Player& player, int64_t number) {
  // The same test decides on the red spot and on the claim, so the two cannot disagree.
  if (!canTake(player, number)) return refuse("无法领取");
  if (number <= kDays) {
    player.world.set(kDay, number);
    countToday(player, kDay);
  } else {
    // Gift 17 is saved at place 2. The time itself is the mark, as 0 means not yet taken.
    player.set(kTaken, std::to_string(number - kDays), player.now());
  }
  give(player, player.world["festivalGifts"].el(number));
  return ok();
}

// A pack's id is its place in the list, and bought ids are saved, so the order of the packs
// matters.
Json packs(const Player& player) {
  Json all = Json::array(), bought = Json::array();
  for (const Json& pack : player.world["festivalPacks"])
    all.add(Json::map(
        {{"id", all.size() + 1}, {"desc", pack.el(1)}, {"original_price", pack.el(2)}, {"present_price", pack.el(3)}, {"reward", pack.el(4)}}));
  for (const Json& id : player.world[kBought]) bought.add(Json::map({{"cid", id}}));
  return ok(Json::map({{"cfg", all}, {"buy", bought}}));
}
Json buy(Player& player, int64_t id) {
  const Json pack = player.world["festivalPacks"].el(id);
  if (!pack || rows::has(player.world[kBought], id)) return refuse("礼包已购买");
  // Paid before the purchase is noted: if the gold does not suffice, the pack can still be bought
  // later.
  if (!payGold(player, pack.el(3).whole())) return refuse("元宝不足");
  player.change(kBought, [&](Json& bought) { bought.add(id); });
  return ok(pack.el(3), give(player, pack.el(4)));
}

const Unclaimed extras{kSignIn, "春节活动", [](const Player& player) {
                         std::vector<std::string> rewards;
                         // Starts at 16: only extra gifts already earned count as unclaimed, not
                         // days that he could still have signed.
                         for (int number = kDays + 1; number <= kDays + std::ssize(kExtraDays); ++number)
                           if (canTake(player, number)) rewards.push_back(player.world["festivalGifts"].el(number).text());
                         return rewards;
                       }};
// Signing in and the packs are two activities, each with its own fields.
const Fresh fresh[] = {{kSignIn, {kDay, kTaken}}, {604, {kBought}}};
const RedSpot redSpot{kSignIn, [](const Player& player) {
                        for (int number = 1; number <= kDays + std::ssize(kExtraDays); ++number)
                          if (canTake(player, number)) return true;
                        return false;
                      }};
const Command replies[] = {{"getAct601Info", [](Player& player, const Json&) { return days(player); }},
                           {"gainAct601Reward", [](Player& player, const Json& arguments) { return take(player, arguments.el(1).whole()); }},
                           {"getAct604Info", [](Player& player, const Json&) { return packs(player); }},
                           {"gainAct604Reward", [](Player& player, const Json& arguments) { return buy(player, arguments.el(1).whole()); }}};

}  // namespace
}  // namespace server
