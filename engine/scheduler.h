#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/basics.h"

using TimerId = uint64_t;                                  // never used twice in a run; 0 is no timer

// Calls that belong to no node. They run whatever screen is open, until they are cancelled.
class Scheduler {
 public:
  TimerId every(double interval, Fn);                      // first after one interval; 0: at every update
  TimerId after(double delay, Fn);                         // once; 0: in the next update, a drawing lies between
  void next(Fn);                                           // once, before all else in the next update: nothing of the program is at work then
  void cancel(TimerId);                                    // also from inside its own call, twice, or long after
  void advance(double seconds);                            // an update begins: what is added from here on waits for the next
  void run();                                              // calls what is due
  bool idle() const { return timers.empty(); }

 private:
  struct Timer;
  std::shared_ptr<Timer> add(double interval, bool repeats, Fn);
  std::vector<std::shared_ptr<Timer>> timers;
  std::vector<Fn> first;
  double now = 0;
  uint64_t round = 0;
  static inline TimerId last = 0;
};
Scheduler& timers();                                       // of the program: the director runs them
