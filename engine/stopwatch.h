#pragma once
#include <array>
#include <cstdint>

// What updates and pictures spend their time on. It is off until somebody wants to know, and costs a look at one switch meanwhile.
class Stopwatch {
 public:
  enum Phase : uint8_t { Events, Timers, Visit, Draw, kPhases };   // Visit: movements, and what stands where
  struct Sums {
    std::array<double, kPhases> seconds{};
    int timers = 0;                                        // calls of the scheduler
  };
  static void run(bool on);
  static Sums take();                                      // all since the last time
  static void countTimer() { sums.timers += running; }

  explicit Stopwatch(Phase first) { turn(first); }
  ~Stopwatch() { turn(kPhases); }
  Stopwatch(const Stopwatch&) = delete;
  Stopwatch& operator=(const Stopwatch&) = delete;
  void turn(Phase next) {
    if (running) note(next);
  }

 private:
  void note(Phase next);
  static inline bool running = false;
  static Sums sums;
  Phase phase = kPhases;
  double since = 0;
};
