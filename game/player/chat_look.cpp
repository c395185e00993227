#include "game/player/chat_look.h"

#include "game/player/kept.h"

namespace {

int read(const char* field) { return kept(InfoType::PLAYER)[field].as<int>(); }

}  // namespace

int ChatLook::bubble() { return read("chat_bubble"); }
int ChatLook::crown() { return read("u_vip_crown"); }
int ChatLook::ownCrown() { return read("u_vip_crown_lv"); }
void ChatLook::setBubble(int bubble) { changing(InfoType::PLAYER).set("chat_bubble", bubble); }
void ChatLook::setCrown(int crown) { changing(InfoType::PLAYER).set("u_vip_crown", crown); }
