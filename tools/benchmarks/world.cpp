/*
 * Logs in to a session, opens the map and measures what updates and paintings cost, first at rest
 * and then over ten stretches of flight. A minute here is 1800 updates, however long they really
 * take. Each stretch starts in another area with fresh Costs, which fly() fills while it plays the
 * finger, and ends in one printed line.
 */
#include "tools/benchmarks/world.h"

#include <cmath>

#include "engine/time.h"
#include "game/shell/game_ui.h"
#include "game/world/world.h"
#include "tools/benchmarks/session.h"
#include "tools/login.h"

namespace {

constexpr int kWidth = 750, kHeight = 1334, kMinutes = 10, kUpdatesAMinute = 1800;

// The node itself counts too: a root with two leaves gives 3.
int count(const Node& tree) {
  int all = 1;
  for (const NodePtr& child : tree.children()) all += count(*child);
  return all;
}

struct Costs {
  double update = 0, longest = 0, paint = 0;               // seconds
  int updates = 0, paintings = 0;
};

// A finger drags for half a second, then the map glides on. The way turns slowly, so that it leads everywhere.
void fly(Session& session, Costs& costs) {
  constexpr int kDrag = 15, kRound = 45, kDrawn = 10;      // updates; not all are drawn, for the card does that in software
  constexpr float kStep = 26;
  constexpr Point kStart{375, 667};
  for (int i = 0; i < kUpdatesAMinute; ++i) {
    const int at = i % kRound;
    // A round is one drag and its glide, so a minute has 1800 / 45 = 40 of them, each turned 9
    // degrees further. The small addend bends the way within a round as well.
    const double way = 2 * M_PI * (i / kRound) / (kUpdatesAMinute / kRound) + costs.updates * 0.001;
    const Point step{static_cast<float>(kStep * std::cos(way)), static_cast<float>(kStep * std::sin(way))};
    if (at == 0) session.program.touches.press(1, kStart);
    if (at < kDrag) session.program.touches.move(1, kStart + step * static_cast<float>(at + 1));
    if (at == kDrag) session.program.touches.lift(1);
    // Only update() lies between the two readings, so touches and painting don't count.
    const double begin = Time::processor();
    session.program.update();
    const double took = Time::processor() - begin;
    costs.update += took;
    costs.longest = std::max(costs.longest, took);
    ++costs.updates;
    if (i % kDrawn == 0) {
      costs.paint += session.draw();
      ++costs.paintings;
    }
  }
}

}  // namespace

void benchWorld() {
  Session session(kWidth, kHeight);
  session.showLogin();
  tapLogin();
  session.enterGame();
  GameUI::switchUI("MapModNext");
  for (const double end = Time::steady() + 3; Time::steady() < end;) session.turn();

  double before = Time::processor();
  for (int i = 0; i < kUpdatesAMinute; ++i) session.program.update();
  fmt::print("still_update_ms {:.4f}  nodes {}  memory_mb {}\n", (Time::processor() - before) * 1000 / kUpdatesAMinute,
             count(*session.program.scene()), memoryInMb());
  for (int minute = 1; minute <= kMinutes; ++minute) {
    Costs costs;
    // 7 and 25 have no common divisor, so the ten areas differ: minute 1 gives area 7, at 150 250,
    // and minute 4 area 3, at 50 350.
    const int area = minute * 7 % 25;                      // another one each time
    World::jump({area / 5 * 100 + 50, area % 5 * 100 + 50});
    fly(session, costs);
    fmt::print("minute {}  update_ms {:.3f}  longest_ms {:.2f}  paint_ms {:.3f}  nodes {}  memory_mb {}  at {:.0f} {:.0f}\n", minute,
               costs.update * 1000 / costs.updates, costs.longest * 1000, costs.paint * 1000 / costs.paintings, count(*session.program.scene()),
               memoryInMb(), World::centre().x, World::centre().y);
  }
}
