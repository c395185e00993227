#include "game/core/server_time.h"

#include "engine/time.h"
#include "game/core/session.h"

namespace {

int64_t offset = 0;

struct State {
  Scope& session;
  int64_t timeZone = 0;
};
SessionState<State> my;

}  // namespace

int64_t deviceTime() { return static_cast<int64_t>(std::floor(Time::wall())); }
int64_t getSvcTime() { return deviceTime() + offset; }
void setServerTimeOffset(int64_t seconds) { offset = seconds; }
int64_t serverTimeOffset() { return offset; }

void Uinfo::setSvcTime(int64_t svcTime, int64_t preTime) {
  const int64_t now = deviceTime(), way = std::max<int64_t>(0, now - preTime);
  constexpr int64_t kNever = 100'000'000'000;              // seconds: above this, and at 0, the time is a mistake
  if (svcTime > 0 && svcTime < kNever)
    setServerTimeOffset(svcTime + (way + 1) / 2 - now);    // the answer took half of the time between question and now
}

void Uinfo::initTimeZone(int64_t milliseconds) {
  constexpr int64_t kHour = 3'600'000;
  my->timeZone = milliseconds / kHour + (milliseconds % kHour > 0);
}
int64_t Uinfo::getSvcTimeZone() { return my->timeZone; }
