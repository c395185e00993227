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

  // With the map at rest, as the player looks at it. In processor time, of which the drawing takes some on other cores.
  double before = Time::processor();
  for (int i = 0; i < kUpdates; ++i) {
    session.program.update();
    session.draw();
  }
  fmt::print("still_ms {:.2f}\n", (Time::processor() - before) * 1000 / kUpdates);

  const NodePtr map = City::map().node();
  const Point start = map->position();
  double update = 0, paint = 0, whole = 0;
  for (int i = 0; i < kUpdates; ++i) {
    const double turn = 2 * M_PI * i / kUpdates, begin = Time::steady();
    map->setPosition(start + Point{static_cast<float>(300 * std::sin(turn)), static_cast<float>(300 * std::sin(2 * turn))});
    session.program.update();
    update += Time::steady() - begin;
    paint += session.draw();
    whole += Time::steady() - begin;
  }
  fmt::print("frame_ms {:.2f}\nupdate_ms {:.3f}\npaint_ms {:.3f}\ndraw_calls {}\nnodes {}\nmemory_mb {}\n", whole * 1000 / kUpdates,
             update * 1000 / kUpdates, paint * 1000 / kUpdates, session.screen().drawCalls(), count(*session.program.scene()), memoryInMb());
}
