#include "game/core/server_time.h"

#include "engine/time.h"

namespace {
int64_t offset = 0;
}

int64_t deviceTime() { return static_cast<int64_t>(std::floor(Time::wall())); }
int64_t getSvcTime() { return deviceTime() + offset; }
void setServerTimeOffset(int64_t seconds) { offset = seconds; }
int64_t serverTimeOffset() { return offset; }
