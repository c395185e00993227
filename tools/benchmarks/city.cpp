#include "tools/benchmarks/city.h"

#include <cmath>

#include "engine/time.h"
#include "game/city/city.h"
#include "tools/benchmarks/session.h"
#include "tools/login.h"

namespace {

constexpr int kWidth = 750, kHeight = 1334, kUpdates = 600;

int count(const Node& tree) {
  int all = 1;
  for (const NodePtr& child : tree.children()) all += count(*child);
  return all;
}

}  // namespace

void benchCity() {
  Session session(kWidth, kHeight);
  session.showLogin();
  tapLogin();
  session.enterGame();
  for (const double end = Time::steady() + 3; Time::steady() < end;) session.turn();   // its people come out after a second

  const NodePtr map = City::map().node();
  const Point start = map->position();
  session.work = 0;
  session.longest = 0;
  for (int i = 0; i < kUpdates; ++i) {
    const double turn = 2 * M_PI * i / kUpdates;
    map->setPosition(start + Point{static_cast<float>(300 * std::sin(turn)), static_cast<float>(300 * std::sin(2 * turn))});
    session.step();
  }
  fmt::print("update_ms {:.2f}\nlongest_ms {:.1f}\ndraw_calls {}\nnodes {}\nmemory_mb {}\n", session.work * 1000 / kUpdates, session.longest * 1000,
             session.screen().drawCalls(), count(*session.program.scene()), memoryInMb());
}
