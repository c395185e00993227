#pragma once
#include "server/player.h"

namespace server {

constexpr int kTalksFrom = 30;                             // the level of a lord who may talk and write, also of a made-up one

// What is said in the chat. It reaches all who may hear it, him too, and waits for those who come later.
// A message has its channel and msg; what is shared has mtype and data as well.
void say(Player&, Json message);                           // he himself
void say(Player&, const Json& person, Json message);       // a made-up player
void announce(Player&, const Json& sentence);              // the server itself, across all screens: as a line in the log of a state, see states.h
void whisper(const Player&, std::string_view words);       // to him alone, over his screen and soon gone
void whisper(Player&, std::string_view words, int64_t later);   // in so many seconds
Json heard(const Player&);                                 // the latest of each channel, the oldest first

}  // namespace server
