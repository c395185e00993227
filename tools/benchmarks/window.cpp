#include "tools/benchmarks/window.h"

#include <cstdio>
#include <stdexcept>

#include "engine/time.h"
#include "tools/benchmarks/session.h"
#include "tools/login.h"

void benchWindow(const std::string& size) {
  constexpr double kSettles = 3;                           // its people come out after a second
  constexpr int kUpdates = 300;
  int width = 740, height = 1316;
  if (!size.empty() && std::sscanf(size.c_str(), "%dx%d", &width, &height) != 2) throw std::runtime_error("a size reads 740x1316");
  Session session(width, height);
  if (!session.inWindow()) throw std::runtime_error("there is no display: xvfb-run tools/bench window gives it one that nobody sees");
  session.showLogin();
  tapLogin();
  session.enterGame();
  for (const double end = Time::steady() + kSettles; Time::steady() < end;) session.turn();
  session.work = 0;
  session.drawn = 0;
  session.longest = 0;
  for (int i = 0; i < kUpdates; ++i) session.step();       // without a rest, so that nobody else's work changes the result
  fmt::print("core_percent {:.1f}\npixels_per_update {:.0f}\nlongest_ms {:.1f}\nmemory_mb {}\n", session.work / (kUpdates * kUpdate) * 100,
             session.drawn / kUpdates, session.longest * 1000, memoryInMb());
}
