// Whom the player doesn't want to hear.
#include "game/core/rows.h"
#include "server/people.h"

namespace {

Json ignore(Player& player, int64_t uid) {
  const Json who = person(player, uid);
  if (!who) return refuse("对方不存在");
  Json all = player.data("getblockChatUid"), row = Json::map({{"buid", uid}});
  for (const char* field : {"uname", "ulevel", "uphoto", "ustate"}) row.set(field, who[field]);
  rows::put(all, "buid", row);
  player.setData("getblockChatUid", all);
  return ok();
}

Json hearAgain(Player& player, int64_t uid) {
  Json all = player.data("getblockChatUid");
  rows::remove(all, "buid", uid);
  player.setData("getblockChatUid", all);
  return ok();
}

const Command replies[] = {
    {"blockChatUid", [](Player& player, const Json& given) { return ignore(player, given.el(1).whole()); }},
    {"unblockChatUid", [](Player& player, const Json& given) { return hearAgain(player, given.el(1).whole()); }},
};

}  // namespace
