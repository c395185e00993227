// What a player is given for telling others of the game: each day for a shared link, once for the friends whom he has invited.
#include "game/core/rows.h"
#include "server/purse.h"

namespace server {
namespace {

// Leads two offers in the player's data through the states Open, Done and Taken. The finish
// commands turn an open offer into a done one, and the reward commands pay a done one and move it
// on. The shared link then opens again, while the invitation stays taken.
constexpr const char* kOffers = "getAllFBActivity";
enum Value { Open = 0, Done = 1, Taken = 2 };

Json offerOf(const Player& player, int64_t id) { return rows::find(player.data(kOffers), "fbactid", id); }

// Answers ok in any state, but an offer that is done or taken isn't touched.
Json finish(Player& player, int64_t id) {
  if (offerOf(player, id)["value"].whole() == Open) player.change(kOffers, "fbactid", id, [](Json& offer) { offer.set("value", Done); });
  return ok();
}

Json claim(Player& player, int64_t id, bool daily) {
  constexpr int64_t kDay = 86400;
  const Json offer = offerOf(player, id);
  // The daily one may be done again early, but is paid only when its time has come: claimed at
  // 1000, it pays again from 87400 on.
  if (offer["value"].whole() != Done || (daily && offer["ts"].whole() > player.now())) return refuse("尚未达成");
  player.change(kOffers, "fbactid", id, [&](Json& now) {
    now.set("value", daily ? Open : Taken);
    if (daily) now.set("ts", player.now() + kDay);
  });
  return ok(give(player, offer["reward"]));
}

constexpr int64_t kShare = 1001, kInvite = 102;
const Command replies[] = {
    {"getFBAct1001Info", [](Player& player, const Json&) { return ok(offerOf(player, kShare)); }},
    {"getFBAct102Info", [](Player& player, const Json&) { return ok(offerOf(player, kInvite)); }},
    {"finishFBAct1001", [](Player& player, const Json&) { return finish(player, kShare); }},
    {"finishFBAct102", [](Player& player, const Json&) { return finish(player, kInvite); }},
    {"getFBAct1001Reward", [](Player& player, const Json&) { return claim(player, kShare, true); }},
    {"getFBAct102Reward", [](Player& player, const Json&) { return claim(player, kInvite, false); }},
};

}  // namespace
}  // namespace server
