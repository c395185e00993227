// Armies of the made-up players. Each goes to a place near its castle and home again, and rests before the next time: a rule of who he is and of
// the hour, so all players see the same.
#include "game/config/spot.h"
#include "game/core/rows.h"
#include "game/world/land.h"
#include "server/clock.h"
#include "server/commands/world/lands.h"
#include "server/game_time.h"
#include "server/marches.h"
#include "server/people.h"

namespace server {
namespace {

Json madeUpPlaces(Player& player) {                        // who marches against somebody who is played comes as a raid
  const std::vector<Player*> played = lords(player);
  Json all = Json::array();
  for (const Json& place : Realm{player}.places())
    if (place["uid"].whole() != player.uid && std::ranges::none_of(played, [&](const Player* lord) { return lord->uid == place["uid"].whole(); }))
      all.add(place);
  return all;
}

// The nearest place that serves another state; none when all are far away.
Json aimOf(const Json& person, const Json& places) {
  constexpr int kMost = 60;
  const Spot home = Spot::of(person["castle_id"]);
  Json best;
  for (const Json& place : places) {
    const int fields = home.fieldsTo(Land{place}.spot());
    if (place["state"] != person["ustate"] && fields > 1 && fields < (best ? home.fieldsTo(Land{best}.spot()) : kMost)) best = place;
  }
  return best;
}

// The march that he is on at that time, or the next one.
Json marchAt(const Json& person, const Json& aim, int64_t now) {
  constexpr int64_t kField = 8, kRest = 90;
  const int64_t way = kField * Spot::of(person["castle_id"]).fieldsTo(Land{aim}.spot()), round = 2 * way + kRest;
  const int64_t start = now - (now + person["uid"].whole() * 997) % round, fights = start + way;
  return Json::map({{"bid", person["uid"]},
                    {"type", 1},
                    {"castle_id_atk", person["castle_id"]},
                    {"castle_id_def", aim["castle_id"]},
                    {"atk_state", person["ustate"]},
                    {"atk_uname", person["uname"]},
                    {"finished", now < fights ? 0 : 1},
                    {"ts_start", start},
                    {"ts_battle", fights},
                    {"ts_end", fights + way},
                    {"join_type", 0}});
}

int64_t endOfLeg(const Json& march, int64_t now) {         // after the rest the next one begins
  const int64_t fights = march["ts_battle"].whole(), home = march["ts_end"].whole();
  return now < fights ? fights : now < home ? home : now + 30;
}

const Later next{"neighbourMarches", [](Player& player, const Json& uid) {
                   const int64_t now = gameTime();         // what nobody has seen is not made up for
                   const Json who = person(player, uid.whole()), aim = player.line ? aimOf(who, madeUpPlaces(player)) : Json();
                   if (!aim) return;                       // he asks again when he comes back
                   const Json march = marchAt(who, aim, now);
                   if (march["ts_end"].whole() > now) player.push(kSetsOut, march.write());
                   next.at(player, endOfLeg(march, now), uid);
                 }};

Json marchesIn(Player& player, int64_t area) {
  const Json places = madeUpPlaces(player);
  Json all = Json::array();
  for (const Json& person : people(player)) {
    if (Spot::of(person["castle_id"]).area() != area) continue;
    const Json aim = aimOf(person, places);
    if (!aim) continue;
    const Json march = marchAt(person, aim, player.now());
    all.add(march);
    next.at(player, endOfLeg(march, player.now()), person["uid"]);
  }
  for (const Player* const other : neighbours(player))     // and those of other accounts
    for (const Army& army : armies(*other))
      if (const Json march = marchSeen(*other, army)) all.add(march);
  return ok(all);
}

const Command answer{"getAllMarchInWorldPos", [](Player& player, const Json& arguments) { return marchesIn(player, arguments.el(1).whole()); }};

}  // namespace
}  // namespace server
