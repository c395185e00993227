// What was said before the player came: it is asked for when he enters, and comes as CHAT_DATA like all that is said later.
#include "game/core/session.h"
#include "game/net/game_socket.h"

namespace {

constexpr int kHistory = 1;                                // among the questions of the chat
const Loads entry{Loads::ENTRY, [] { GameSocket::send(ProtocolSend::CHAT, Json::array({kHistory})); }};

}  // namespace
