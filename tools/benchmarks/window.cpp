#include "tools/benchmarks/window.h"

#include <cmath>
#include <cstdio>
#include <stdexcept>

#include "engine/time.h"
#include "game/battle/log.h"
#include "game/shell/game_ui.h"
#include "game/ui/managers.h"
#include "tools/benchmarks/battle.h"
#include "tools/benchmarks/session.h"
#include "tools/login.h"

namespace {
using Finger = std::function<void(double seconds)>;        // what it does by then

// With the rests between updates that the game takes, for after each the processor has to begin anew.
void measure(const char* what, Session& session, const Finger& finger = [](double) {}) {
  constexpr double kSeconds = 10;
  session.drawn = 0;
  session.longest = 0;
  const double start = Time::steady(), before = Time::processor();
  double seconds = 0;
  for (; seconds < kSeconds; seconds = Time::steady() - start) {
    finger(seconds);
    session.turn();
  }
  fmt::print("{}: core_percent {:.1f}  pixels_per_update {:.0f}  longest_ms {:.1f}  memory_mb {}\n", what,
             (Time::processor() - before) / seconds * 100, session.drawn / seconds * kUpdate, session.longest * 1000, memoryInMb());
}

void measureDragged(const char* what, Session& session, Point reach) {   // round and round
  constexpr double kRound = 3;                             // seconds
  const Point middle{375, 600};
  Touches& touches = session.program.touches;
  touches.press(1, middle);
  measure(what, session, [&](double seconds) {
    const double turn = 2 * M_PI * seconds / kRound;
    touches.move(1, middle + Point{reach.x * static_cast<float>(std::sin(turn)), reach.y * static_cast<float>(1 - std::cos(turn))});
  });
  touches.lift(1);
}

void settle(Session& session, double wait = 3) {
  for (const double end = Time::steady() + wait; Time::steady() < end;) session.turn();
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
  settle(session);
  measure("login", session);
  tapLogin();
  session.enterGame();
  settle(session, 10);                                     // by then a city has come to life
  measure("city", session);
  measureDragged("dragged city", session, {160, 100});
  openDialog("ModBag");
  settle(session);
  measureDragged("dragged list", session, {0, 150});
  DialogManager.closeAllDialog();
  GameUI::switchUI("MapModNext");
  settle(session, 10);
  measure("map", session);
  measureDragged("dragged map", session, {160, 100});
  showBattle(largestFight(), {.then = [] {}});             // without the pages around it
  settle(session);
  measure("battle", session);
}
