#pragma once
#include <cstdint>

// The clock of the server, which decides every time in the game. Whole seconds since 1970.
int64_t getSvcTime();
int64_t deviceTime();                                      // what the device takes for it
void setServerTimeOffset(int64_t seconds);                 // server minus device; 0 until the player state has measured it
int64_t serverTimeOffset();

namespace Uinfo {
void setSvcTime(int64_t svcTime, int64_t preTime);         // as a reply says, and when it was asked for by the clock of the device
void initTimeZone(int64_t milliseconds);                   // of the server, against UTC
int64_t getSvcTimeZone();                                  // in hours, a part of one counts as a whole
}  // namespace Uinfo
