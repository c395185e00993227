#pragma once
#include "server/player.h"

namespace server {

// How often a player has done something today; each day begins anew.
int64_t doneToday(const Player&, std::string_view what);
void countToday(Player&, std::string_view what);           // once more
int64_t weekOf(int64_t now);                               // its number; they begin on Mondays
int64_t nextWeek(int64_t now);                             // when it begins
int64_t hourOf(int64_t time, int hour);                    // when the clock shows it on that day
int64_t nextHour(int64_t now, int hour);                   // when the clock shows it next; 0: at midnight
int64_t nextFriday(int64_t now, int hour);                 // the same on that day of the week
int64_t dayOf(const Player&, int64_t since);               // which day it is of what has begun then: 1 is the first

// How many seconds he has been in the game today.
int64_t playedToday(const Player&);
void countPlayed(Player&);                                 // up to now: when he comes, and when he goes
int64_t leftAt(const Player&);                             // when he went the last time

}  // namespace server
