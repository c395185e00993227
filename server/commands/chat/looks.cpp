// How a player shows in the chat.
#include "game/core/rows.h"
#include "server/player.h"

namespace server {
namespace {

// Sets what a player wears in the chat, a field of getPlayerInfo, once it is clear that he owns
// it: a bubble needs its row in getChatBubble, a crown a level other than 0.
Json wearBubble(Player& player, int64_t bubble) {
  if (!rows::find(player.data("getChatBubble"), "chat_bubble", bubble)) return refuse("尚未获得该气泡");
  player.set("getPlayerInfo", "chat_bubble", bubble);
  return ok();
}

Json wearCrown(Player& player, bool on) {
  const Json own = player.data("getPlayerInfo")["u_vip_crown_lv"];
  if (own.whole() == 0) return refuse("尚未获得王冠");
  // The field holds the level itself: with level 3 it becomes 3 or 0.
  player.set("getPlayerInfo", "u_vip_crown", on ? own.whole() : 0);
  return ok(on ? own.whole() : 0);
}

const Command replies[] = {
    {"changeChatBubble", [](Player& player, const Json& arguments) { return wearBubble(player, arguments.el(1).whole()); }},
    {"changeUserVipCrown", [](Player& player, const Json& arguments) { return wearCrown(player, arguments.el(1).flag()); }},
};

}  // namespace
}  // namespace server
