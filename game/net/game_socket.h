#pragma once
#include "game/net/frame.h"
#include "game/net/rpc.h"

namespace EventName {
inline constexpr Event GAME_SOCKET_CLOSE{"game_socket_close"};
}

// The one connection to a game server: it beats while nothing else moves, and ends when the oldest question waits too long.
// To open one, see ConnectManager; to ask something, ask().
namespace GameSocket {
using Failed = std::function<void(int code, const std::string& why)>;
void connect(const std::string& ip, const std::string& port, Fn onConnected, Failed);   // at once when that line is open already
void send(ProtocolSend::Id, const Json& values, Call = {});   // game commands only after setGameLogined
void close(const std::string& reason, bool silent = false);   // also one that is still opening; not silent: GAME_SOCKET_CLOSE with the reason
bool hasConnected();
void setGameLogined(bool);
void setUidKey(std::string_view key);                      // of the player: it joins the cipher
struct Stats {
  int64_t received = 0, sent = 0;
  double opening = 0, seconds = 0;                         // that the connect took, and since then
  std::string name{}, peer{};
};
Stats getSocketStats();
size_t frameOnWire();                                      // the bytes that the frame just received took there
}  // namespace GameSocket

namespace HeartBeat {
void doHeartBeat();
void onHeartBeat();                                        // the server's answer
void onHeartBeatPush();                                    // the server asks the same
}  // namespace HeartBeat
