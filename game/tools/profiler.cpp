// What the time of an update and its picture goes into, over every scene.
#include "engine/director.h"
#include "engine/stopwatch.h"
#include "engine/time.h"
#include "engine/ui/layout.h"
#include "game/config/screen.h"
#include "game/core/session.h"
#include "game/platform/config.h"
#include "game/shell/developer_tools.h"
#include "game/ui/widget.h"
#include "game/world/overlays.h"

namespace {

class Profiler {
 public:
  Profiler() {
    panel->setOrder(GetTopZOrder() + 1);
    Stopwatch::run(true);
    life.atEnd([] { Stopwatch::run(false); });
    life.every(0, [this] { update(); });
  }
  void show() {
    if (panel->parent() != director().scene().get()) director().scene()->add(panel);
  }

 private:
  void update() {
    constexpr double kInterval = 1;                        // seconds of work: a client that rests has nothing new to tell
    const Stopwatch::Sums last = Stopwatch::take();
    for (size_t phase = 0; phase < sums.size(); ++phase) sums[phase] += last.seconds[phase];
    ++frames;
    if (Time::processor() - mark > kInterval) tellAverages();
    ui["lbl_scheduler"].text(fmt::format("scheduler: {}/{:.2f}", last.timers, scheduler));
    ui["lbl_world_widget"].text(fmt::format("worldWidget: {}", overlays::count()));
  }

  void tellAverages() {
    const auto average = [this](Stopwatch::Phase phase) { return sums[phase] / frames * 1000; };
    scheduler = average(Stopwatch::Timers);
    ui["lbl_event"].text(fmt::format("event: {:.2f}", average(Stopwatch::Events)));
    ui["lbl_visit"].text(fmt::format("visit: {:.2f}", average(Stopwatch::Visit)));
    ui["lbl_draw"].text(fmt::format("draw: {:.2f}", average(Stopwatch::Draw)));
    sums = {};
    frames = 0;
    mark = Time::processor();
  }

  const NodePtr panel = layouts::make("profiler");         // it outlasts the scenes
  const Widget ui{panel};
  std::array<double, Stopwatch::kPhases> sums{};           // seconds
  double scheduler = 0, mark = Time::processor();
  int frames = 0;
  Scope life{};
};
AppState<Profiler> my;
const Tool entry{Config::ENABLE_PROFILING, [] { my->show(); }};

}  // namespace
