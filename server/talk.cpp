/*
 * Carries chat messages to those who are there and keeps the latest for those who aren't. say()
 * completes a message with its speaker in whole(), and spread() first keeps it and then gives it
 * to each connected player who hears() it. announce() goes past both, as it has no speaker and
 * goes to everybody. heard() picks from the kept messages by the same rule, so that a player finds
 * later what he would have heard.
 */
#include "server/talk.h"

#include <map>

#include "game/chat/chat_types.h"
#include "game/config/spot.h"
#include "game/core/rows.h"
#include "game/net/frame.h"
#include "game/net/pushes.h"
#include "server/clock.h"
#include "server/heroes.h"
#include "server/people.h"
#include "server/states.h"

namespace server {
namespace {

constexpr const char* kSaid = "said";                      // by everybody, the latest last

// A message to a country is heard where the player's state equals its channel2, which whole()
// takes from the speaker.
bool hears(const Player& player, const Json& message) {
  if (ignores(player, message["uid"].whole())) return false;
  return message["channel"].whole() != ChannelType::COUNTRY || message["channel2"] == player.profile().state();
}

// With who says it. Only those of a high VIP level have a crown, and bubbles of their own.
Json whole(const Json& speaker, Json message) {
  constexpr int kCrown = 9, kBubbles = 7, kKinds = 6;
  const int64_t uid = speaker["uid"].whole(), vip = speaker["vip"].whole();
  for (const char* field : {"uid", "uname", "ulevel", "ustate", "uchief", "uoffice_lv", "uphoto", "new_inner_frame"})
    message.set(field, speaker[field]);
  message.set("world_pos", Spot::of(speaker["castle_id"]).area());
  message.set("channel2", message["channel"].whole() == ChannelType::COUNTRY ? speaker["ustate"].whole() : 0);
  // What the speaker has chosen goes before what his VIP level gives. Without a choice, uid 20 at
  // level 7 gets 20 % 6, bubble 2.
  message.set("chat_bubble", speaker["chat_bubble"] ? speaker["chat_bubble"].whole() : vip >= kBubbles ? uid % kKinds : 0);
  message.set("u_vip_crown", speaker["u_vip_crown"] ? speaker["u_vip_crown"].whole() : vip >= kCrown ? 1 : 0);
  // A shared hero without data is filled in with the first of the speaker's. This has to happen
  // while data is still a record, as it is turned into text below.
  if (message["mtype"].whole() == LinkType::HERO && !message["data"]) {
    const Json best = heroesOf(speaker).el(1);
    message.set("data", Json::map({{"hid", best["h_id"]}, {"heroDetail", best}}));
  }
  message.set("data", message["data"] ? message["data"].write() : "{}");
  return message;
}

void keep(Player& player, Json& message) {                 // for those who come later
  constexpr int64_t kKept = 100;
  // The caller's own message gets the time, so those who hear it now see the same one as those who
  // read it later.
  message.set("ts", player.now());
  player.everybody->change(kSaid, [&](Json& all) {
    all.add(message);
    while (all.size() > kKept) all.remove(1);
  });
}

void spread(Player& player, Json message) {
  keep(player, message);
  for (const Player* other : player.everybody->there())
    if (other->line && hears(*other, message)) other->hear(message);
}

}  // namespace

void say(Player& player, Json message) { spread(player, whole(player.data("getPlayerInfo"), std::move(message))); }
void say(Player& player, const Json& person, Json message) { spread(player, whole(withOffice(player, person), std::move(message))); }

void whisper(const Player& player, std::string_view words) { player.push(EventName::PUSH_SIMPLE_TIP, words); }
void whisper(Player& player, std::string_view words, int64_t later) { pushAt(player, player.now() + later, EventName::PUSH_SIMPLE_TIP, words); }

void announce(Player& player, const Json& sentence) {
  constexpr int kBroadcast = 0;
  // With 0 as uid, heard() looks for no speaker to complete it.
  Json message = Json::map({{"uid", 0}, {"channel", ChannelType::SYSTEM}, {"msg", sentence.write()}});
  keep(player, message);
  const std::string text = Json::map({{"infotype", kBroadcast}, {"msg", message["msg"]}}).write();
  for (const Player* other : player.everybody->there())
    if (other->line) other->line(ProtocolReceive::PUSH_SYS, text);
}

Json heard(const Player& player) {
  constexpr int64_t kEach = 20;
  const Json all = player.everybody->world[kSaid];
  std::map<int64_t, int64_t> counts;
  Json latest = Json::array();
  // Going from the latest back and inserting at the front leaves the oldest first. Only what he
  // may hear counts toward the twenty, so ignored speakers take no room from others.
  for (int64_t number = all.size(); number > 0; --number) {
    Json message = all.el(number);
    // This comes before hears(), which needs the channel2 that whole() sets.
    if (message["uid"].flag() && !message["uname"]) message = whole(person(player, message["uid"].whole()), message);   // samples say only who
    int64_t& count = counts[message["channel"].whole()];
    if (!hears(player, message) || count >= kEach) continue;
    ++count;
    message.set("isHistory", 1);
    latest.insert(1, message);
  }
  return latest;
}

}  // namespace server
