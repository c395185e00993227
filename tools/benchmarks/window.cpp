#include "tools/benchmarks/window.h"

#include <cstdio>
#include <stdexcept>

#include "engine/time.h"
#include "game/shell/game_ui.h"
#include "tools/benchmarks/session.h"
#include "tools/login.h"

namespace {
void measure(const char* what, Session& session, const std::function<void(int update)>& before = [](int) {}) {
  constexpr int kUpdates = 300;
  session.work = 0;
  session.drawn = 0;
  session.longest = 0;
  for (int i = 0; i < kUpdates; ++i) {                     // without a rest, so that nobody else's work changes the result
    before(i);
    session.step();
  }
  fmt::print("{}: core_percent {:.1f}  pixels_per_update {:.0f}  longest_ms {:.1f}  memory_mb {}\n", what, session.work / (kUpdates * kUpdate) * 100,
             session.drawn / kUpdates, session.longest * 1000, memoryInMb());
}

void settle(Session& session) {                            // by then a city has come to life
  for (const double end = Time::steady() + 10; Time::steady() < end;) session.turn();
}
}  // namespace

void benchWindow(const std::string& size) {
  int width = 740, height = 1316;
  if (!size.empty() && std::sscanf(size.c_str(), "%dx%d", &width, &height) != 2) throw std::runtime_error("a size reads 740x1316");
  Session session(width, height);
  if (!session.inWindow()) throw std::runtime_error("there is no display: xvfb-run tools/bench window gives it one that nobody sees");
  const Size real = session.program.fit().frame;
  fmt::print("window {:.0f}x{:.0f}\n", real.width, real.height);
  if (real != Size{static_cast<float>(width), static_cast<float>(height)})
    throw std::runtime_error("the display is smaller than that: xvfb-run -s \"-screen 0 1280x1700x24\" tools/bench window");
  session.showLogin();
  tapLogin();
  session.enterGame();
  settle(session);
  measure("city", session);
  GameUI::switchUI("MapModNext");
  settle(session);
  measure("map", session);
  constexpr int kDrag = 30;                                // updates, before the finger goes back
  const Point start{375, 400};
  measure("moving map", session, [&](int update) {
    const int at = update % kDrag;
    if (at == 0) session.program.touches.press(1, start);
    session.program.touches.move(1, start + Point{5, 15} * static_cast<float>(at));
    if (at == kDrag - 1) session.program.touches.lift(1);
  });
}
