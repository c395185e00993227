#include "game/ui/run_light.h"

#include "engine/director.h"
#include "game/core/dice.h"
#include "game/core/flow.h"
#include "game/ui/hold.h"

namespace {

void putAround(const Widget& light, const Widget& cell) {
  constexpr float kRim = 6;
  const NodePtr node = cell.node();
  if (!node || !light) return;
  const Size size = node->size();
  light.node()->setAnchor({0, 0});
  light.place(light.node()->parent()->toLocal(node->toWorld({-kRim, -kRim})));
  light.size({size.width + 2 * kRim, size.height + 2 * kRim});
}

}  // namespace

std::vector<LightStep> lightAround(int cells, int steps, std::initializer_list<std::pair<int, int>> changes) {
  constexpr int kLast = 5;
  std::vector<LightStep> plan;
  for (int step = 1, updates = 1; step <= steps; ++step) {
    for (const auto& [from, pace] : changes)
      if (step == from) updates = pace;
    plan.push_back({.cell = step % cells + 1, .updates = updates});
    if (const int left = steps - step; left < kLast) updates += roll(0, kLast + 1 - left);
  }
  return plan;
}

void runLight(Scope& scope, const Widget& light, std::function<Widget(int cell)> cellOf, std::vector<LightStep> plan, Fn arrived) {
  light.show();
  std::vector<Step> steps;
  for (const LightStep& next : plan)
    steps.push_back([&scope, light, cellOf, next](const Fn& done) {
      scope.after(next.updates * kUpdate, [light, cell = cellOf(next.cell), done] {
        putAround(light, cell);
        done();
      });
    });
  steps.push_back([arrived = std::move(arrived)](const Fn& done) {
    done();
    arrived();
  });
  play(scope, std::move(steps), [hold = holdTouches()]() mutable { hold.reset(); });
}
