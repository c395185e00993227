#pragma once
#include <cstdint>

// The clock of the server, which decides every time in the game. Whole seconds since 1970.
int64_t getSvcTime();
int64_t deviceTime();                                      // what the device takes for it
void setServerTimeOffset(int64_t seconds);                 // server minus device; 0 until the player state has measured it
int64_t serverTimeOffset();
