#include "engine/scheduler.h"

#include <algorithm>
#include <utility>

#include "engine/log.h"
#include "engine/stopwatch.h"

Scheduler& timers() {
  static auto& all = *new Scheduler;                       // outlives all that cancels
  return all;
}

struct Scheduler::Timer {
  TimerId id;
  double start, interval;
  bool repeats;
  uint64_t born;                                           // the round that made it: never called in that one
  Fn call;
  int64_t calls = 0;
  bool over = false;
  double due() const { return start + static_cast<double>(calls + 1) * interval; }
};

std::shared_ptr<Scheduler::Timer> Scheduler::add(double interval, bool repeats, Fn call) {
  timers.push_back(std::make_shared<Timer>(Timer{++last, now, std::max(0.0, interval), repeats, round, std::move(call)}));
  return timers.back();
}

TimerId Scheduler::every(double interval, Fn call) { return add(interval, true, std::move(call))->id; }
TimerId Scheduler::after(double delay, Fn call) { return add(delay, false, std::move(call))->id; }

void Scheduler::next(Fn call) { first.push_back(std::move(call)); }

void Scheduler::cancel(TimerId id) {
  const auto found = std::ranges::find(timers, id, &Timer::id);
  if (found == timers.end()) return;
  const auto held = *found;                                // what it holds may cancel others when it goes
  held->over = true;
  timers.erase(found);
}

void Scheduler::advance(double seconds) {
  now += seconds;
  ++round;
  for (const Fn& call : std::exchange(first, {})) Errors::guarded("next update", call);
}

void Scheduler::run() {
  constexpr double kRounding = 1e-9;                       // thirty steps of 1/60 s are half a second
  const auto present = timers;                             // a call may add, cancel, or end the session
  for (const auto& timer : present) {
    if (timer->born == round) continue;
    while (!timer->over && timer->due() <= now + kRounding) {
      if (!timer->repeats) cancel(timer->id);              // first, so that an error can't repeat it
      ++timer->calls;
      Stopwatch::countTimer();
      Errors::guarded("timer", timer->call);
      if (!timer->repeats || timer->interval == 0) break;
    }
  }
}
