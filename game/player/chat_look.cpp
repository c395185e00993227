/*
 * Reads and writes the chat fields of the kept PLAYER record, and pairs a bubble's number with its
 * translated note.
 */
#include "game/player/chat_look.h"

#include "game/core/texts.h"
#include "game/player/kept.h"

namespace {

int read(const char* field) { return kept(InfoType::PLAYER)[field].as<int>(); }

}  // namespace

int ChatLook::bubble() { return read("chat_bubble"); }
int ChatLook::crown() { return read("u_vip_crown"); }
int ChatLook::ownCrown() { return read("u_vip_crown_lv"); }
void ChatLook::setBubble(int bubble) { changing(InfoType::PLAYER).set("chat_bubble", bubble); }
void ChatLook::setCrown(int crown) { changing(InfoType::PLAYER).set("u_vip_crown", crown); }

Json Uinfo::getBubble(int64_t bubble) {
  constexpr const char* kNotes[] = {"普通气泡", "一球成名气泡，名将足球活动获得", "周年庆聊天气泡", "圣诞聊天气泡", "春节聊天气泡", "二周年聊天气泡"};
  // The number is the index into kNotes, so 0 to 5 have a note; -1 or 6 gives an empty Json.
  if (bubble < 0 || bubble >= std::ssize(kNotes)) return {};
  return Json::map({{"bubble", bubble}, {"note", tr(kNotes[bubble])}});
}
