#pragma once
#include <deque>
#include <vector>

#include "game/chat/chat_types.h"
#include "game/chat/message.h"
#include "game/core/events.h"

namespace EventName {
inline constexpr Event CHAT_CHANGED{"chat_changed"};       // a channel has other lines
}

// The talk of the players, as it is kept: a list for each channel, the last hundred messages. "ChatUI" draws it.
namespace Chat {
struct Line {
  int64_t number = 0;                                      // counted through
  Message message{};                                       // its text can be shown as it is
  int64_t pause = 0;                                       // in place of a message: the talk went on at that time
};
const std::deque<Line>& lines(int channel);
int channel();                                             // the one that he has chosen
void turnTo(int channel);

std::vector<int> channelsOf(const Message& message, int chosen, int ownArea);   // whose lists it joins
std::string textOf(const Message& message);                // what it says; nothing for one that can't be read

constexpr int kHorn = 14001;                               // the item that a word to the world costs

// What he says himself. To the world it costs a horn; false: it was not sent, and he has been told why.
bool say(std::string_view text, int channel);
bool fitsWorld(std::string_view text);                     // the same answer before he buys one
void note(std::string_view text);                          // a line of the client's own
void playSystemBroadcast();                                // from now on it asks the server for notices, and lets them run across the screen
void stopSystemBroadcast();                                // no more of them, nor those that wait
}  // namespace Chat
