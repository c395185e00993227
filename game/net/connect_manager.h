#pragma once
#include "game/net/game_socket.h"

// The one way to a game server and back: tries again, tells the player when the line is lost, and finds out after a stay in the
// background whether it has to be opened anew.
namespace ConnectManager {
void create(Fn reconnectInGame);                           // with each login view; lasts until logout
void connect(Scope&, const std::string& address, Fn onConnected, GameSocket::Failed onConnectFailed);   // "host:port"
void disconnect(const std::string& reason, bool silent = false);   // also ends a connect that is under way
}  // namespace ConnectManager
