// Whom the player doesn't want to hear, and whom he has silenced as king.
#include "game/core/rows.h"
#include "server/people.h"

namespace server {
namespace {

// Keeps two lists for a player, the people he ignores and those he has muted, through the same
// code: a Silence names the stored list and the field that identifies a person in it. silence puts
// a row there and hearAgain removes it. mute checks for the king's post and adds the times before
// it hands over to silence.
struct Silence {
  const char *list, *number;                               // the command that tells of them, and their number there
};
constexpr Silence kIgnored{"getblockChatUid", "buid"}, kMuted{"getBannedPlayer", "uid"};

// row may arrive with fields of its own, as from mute; the uid and a copy of how the person looks
// now are added.
Json silence(Player& player, const Silence& how, int64_t uid, Json row = Json::map()) {
  const Json who = person(player, uid);
  if (!who) return refuse("对方不存在");
  row.set(how.number, uid);
  for (const char* field : {"uname", "ulevel", "uphoto", "ustate"}) row.set(field, who[field]);
  player.change(how.list, [&](Json& all) { rows::put(all, how.number, row); });
  return ok();
}

Json hearAgain(Player& player, const Silence& how, int64_t uid) {
  player.change(how.list, [&](Json& all) { rows::remove(all, how.number, uid); });
  return ok();
}

Json mute(Player& player, int64_t uid, int64_t seconds) {
  constexpr int kKing = 1;
  if (player.profile().post() != kKing || seconds <= 0) return refuse("只有国王才能禁言");
  // ts is the end, not the length: 600 seconds from 1000 give start 1000 and ts 1600.
  return silence(player, kMuted, uid, Json::map({{"start", player.now()}, {"ts", player.now() + seconds}}));
}

const Command replies[] = {
    {"blockChatUid", [](Player& player, const Json& arguments) { return silence(player, kIgnored, arguments.el(1).whole()); }},
    {"unblockChatUid", [](Player& player, const Json& arguments) { return hearAgain(player, kIgnored, arguments.el(1).whole()); }},
    {"bannedPlayer", [](Player& player, const Json& arguments) { return mute(player, arguments.el(1).whole(), arguments.el(2).whole()); }},
    {"removeBanned", [](Player& player, const Json& arguments) { return hearAgain(player, kMuted, arguments.el(1).whole()); }},
};

}  // namespace
}  // namespace server
