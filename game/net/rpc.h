#pragma once
#include "game/net/ask.h"
#include "game/net/traffic.h"

// What is known of a frame that expects an answer.
struct Call {
  std::string name = "nil";                                // for log and time-out
  std::function<void(const Reply*)> answered{};            // once, whatever happens; nothing: refused, an error frame, or the line was lost
  Wait wait = Wait::Quiet;
  bool secret = false;
};

// The questions under way, oldest first, and whose turn it is to be answered.
namespace Rpc {
void alert(const std::string& title, std::string_view text);   // a window above all others
int nextIndex();                                           // 1 to 1000, one count for the whole run
void add(int index, Call);
void reply(int index, std::string_view text, bool secret); // secret texts are neither shown nor logged
void error(int index, std::string_view text);
void describe(Traffic::Frame& answer);                     // whose it is. What nobody waits for may be anybody's secret
std::string overdue(double seconds);                       // counts that time against the oldest; its name when it has waited too long
void clear();                                              // the line is gone: all end without an answer
}  // namespace Rpc
