/*
 * Lets officers summon lords of their state to settle near them, for an hour and up to eight
 * places. A player's own call is kept in his world under kCalls, while calls of officers who are
 * not played follow from the clock and their uid, with only the count of followers stored. call()
 * checks, charges and records a call, then sets the timer that moves one lord after another and
 * announces it in the chat. Castles on the map show the places left, and takePlace() counts
 * somebody who has followed a call.
 */
#include "server/commands/world/summons.h"

#include "game/chat/chat_types.h"
#include "game/config/spot.h"
#include "game/state/offices.h"
#include "server/activities.h"
#include "server/changes.h"
#include "server/clock.h"
#include "server/commands/world/lands.h"
#include "server/people.h"
#include "server/purse.h"
#include "server/talk.h"
#include "server/today.h"

namespace server {
namespace {

constexpr const char* kCalls = "calls";
constexpr int64_t kBetween = 420;                          // seconds, until the next friend is there
constexpr int64_t kHour = 3600, kPlaces = 8, kFree = 1, kPrice = 10;

struct Call {
  int64_t begun = 0, come = 0;                             // when, and how many have followed it; 0 without one
};
Call ownCall(const Player& player) { return {player.world[kCalls]["begun"].whole(), player.world[kCalls]["come"].whole()}; }
// Nothing has to start these calls. At 7300 seconds the hour is 2 and began at 7200, and an
// officer with uid 100 calls, as 2 + 100 divides by 3. The stored count holds only if it was
// written for this same beginning, so that each new call starts with 0 followers.
Call officersCall(const Json& person, int64_t now) {       // each in every third hour
  const int64_t hour = now / kHour, begun = hour * kHour;
  const bool calls = person["uchief"].whole() > 0 && (hour + person["uid"].whole()) % 3 == 0;
  return calls ? Call{begun, person["called"].whole() == begun ? person["come"].whole() : 0} : Call{};
}

const OnCastles shownCalls{[](Json& castle, const Json& lord, const Player* played, int64_t now) {
  const auto [begun, come] = played ? ownCall(*played) : officersCall(lord, now);
  if (begun <= 0 || now >= begun + kHour) return;
  // takePlace() adds to the count without an upper limit, hence the floor of 0.
  castle.set("sms_count", std::max<int64_t>(0, kPlaces - come));
  castle.set("sms_max", kPlaces);
  castle.set("sms_ets", begun + kHour);
}};

int64_t moreToday(const Player& player) {                  // free ones, while the activity runs
  constexpr int64_t kActivity = 151, kMore = 2;
  return activityOf(player, kActivity) ? kMore : 0;
}

// The activity raises this limit and the number of free calls by the same 2, so it adds free calls
// and no paid ones.
int64_t most(const Player& player) { return ofOffice(kCallsADay, player.profile().post()) + moreToday(player); }

Json counts(const Player& player) {
  const int64_t today = doneToday(player, kCalls);
  return ok(Json::map({{"cost", kPrice},
                       {"call_players", kPlaces},
                       {"docount", today},
                       {"max", most(player)},
                       {"free_docount", std::min(today, kFree + moreToday(player))},
                       {"s_free_max", kFree + moreToday(player)}}));
}

// His state reads it in the chat, and a touch leads there.
Json invite(Player& player) {
  // Also guards the command that repeats the message, so that the chat does not invite to a call
  // that is over. In call() the record must therefore be written before this runs.
  if (player.now() >= ownCall(player).begun + kHour) return refuse("召唤已结束");
  const Spot home = player.home();
  say(player, Json::map({{"channel", ChannelType::COUNTRY},
                         {"msg", fmt::format("我在[{},{}]召集同袍，速来为邻！", home.x, home.y)},
                         {"mtype", LinkType::CALL},
                         {"data", Json::map({{"castle_id", home.castleId()}, {"lv_lower_bound", player.world[kCalls]["level"]}})}}));
  return ok();
}

// One lord of his state after the other builds his castle near him.
const Later settles{"friendSettles", [](Player& player, const Json&) {
                      constexpr int64_t kGrown = 45;
                      constexpr int kNear = 12;
                      // Even a call open to lower levels brings only lords of 45 or more by this
                      // way.
                      const int64_t level = std::max(kGrown, player.world[kCalls]["level"].whole());
                      const Spot home = player.home();
                      const auto [begun, come] = ownCall(player);
                      const auto follows = [&](const Json& who) {
                        const bool isNear = home.ringTo(Spot::of(who["castle_id"])) <= kNear;
                        // Officers stay where they are, and whoever lives within 12 rings is
                        // passed over, which also keeps a lord who has just settled from being
                        // chosen again.
                        return who["ustate"] == player.profile().state() && who["ulevel"].whole() >= level && who["uchief"].whole() == 0 && !isNear;
                      };
                      if (player.now() >= begun + kHour || come >= kPlaces) return;
                      const Json all = people(player);
                      const auto found = std::ranges::find_if(all, follows);
                      const std::optional<Spot> place = Realm{player}.near(home);
                      if (found == all.end() || !place) return;
                      changePerson(player, (*found)["uid"].whole(), [place](Json& who) { who.set("castle_id", place->castleId()); });
                      player.set(kCalls, "come", come + 1);
                      player.everybody->push(kLandsChanged);
                      settles.at(player, player.now() + kBetween);
                    }};

Json call(Player& player, int64_t level) {                 // only those of that level may come
  const int64_t today = doneToday(player, kCalls);
  if (player.profile().post() <= 0) return refuse("只有官员才能召唤");
  if (today >= most(player)) return refuse("今日召唤次数已达上限");
  if (player.now() < ownCall(player).begun + kHour) return refuse("召唤正在进行");
  // The payment is the last condition, so no other refusal can follow it. Without the activity the
  // second call of a day costs 10 of the item, with it the fourth.
  if (today >= kFree + moreToday(player) && !pay(player, fmt::format("11000|{}", kPrice))) return refuse("道具数量不足");
  countToday(player, kCalls);
  // Replaces the whole record, so the count of the call before is gone and "come" starts from 0.
  player.world.set(kCalls, Json::map({{"begun", player.now()}, {"level", level}}));
  settles.at(player, player.now() + kBetween);
  player.everybody->push(kLandsChanged);
  return invite(player);
}

const Command replies[] = {{"getSummonsInfo", [](Player& player, const Json&) { return counts(player); }},
                           {"singsSummons", [](Player& player, const Json& arguments) { return call(player, arguments.el(1).whole()); }},
                           {"sendSummonsToChat", [](Player& player, const Json&) { return invite(player); }}};

}  // namespace

void takePlace(Player& player, int64_t caller) {
  if (Player* const played = lord(player, caller)) return played->set(kCalls, "come", ownCall(*played).come + 1);
  if (!person(player, caller)) return;
  // The beginning is written together with the count, because officersCall() ignores a count that
  // belongs to another hour.
  changePerson(player, caller, [&](Json& officer) {
    const Call call = officersCall(officer, player.now());
    officer.set("called", call.begun);
    officer.set("come", call.come + 1);
  });
}

}  // namespace server
