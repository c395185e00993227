/*
 * Books the time since the last change of phase to the phase that ends, in sums shared by all
 * stopwatches.
 */
#include "engine/stopwatch.h"

#include <utility>

#include "engine/time.h"

Stopwatch::Sums Stopwatch::sums;

void Stopwatch::run(bool on) {
  running = on;
  sums = {};
}

Stopwatch::Sums Stopwatch::take() { return std::exchange(sums, {}); }

void Stopwatch::note(Phase next) {
  const double now = Time::steady();
  if (phase != kPhases) sums.seconds[phase] += now - since;
  phase = next;
  since = now;
}
