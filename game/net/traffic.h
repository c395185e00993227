#pragma once
#include <functional>
#include <string>

// What goes through the line to the game server, told to one watcher: a tool for developers, or a test. Without one nothing is gathered.
namespace Traffic {
enum class Way { Sent, Received, Closed };                 // closed: the line has gone, and all that was counted for it

struct Frame {
  Way way = Way::Closed;
  int opcode = 0, index = 0;
  std::string name{};                                      // of the question that it asks or answers; "" for all else that the server sends
  size_t bytes = 0, onWire = 0;                            // of the frame itself, and packed as it travelled
  double seconds = 0;                                      // since the question was asked
  int served = -1;                                         // milliseconds that the server says it took
  bool secret = false;                                     // a login, a password: its text is told to nobody
  std::string text{};
};
using Watcher = std::function<void(const Frame&)>;
void watch(Watcher);                                       // nothing: nobody
bool watched();
void tell(Frame);
}  // namespace Traffic
