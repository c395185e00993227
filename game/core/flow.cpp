/*
 * Runs steps one at a time by handing each a done that holds the chain and starts the next step.
 * Once play has returned, these callbacks alone keep the chain alive; when the last is dropped
 * uncalled, the destructor runs finally. finish empties finally before calling it, so it runs
 * once, whichever end comes first.
 */
#include "game/core/flow.h"

namespace {

struct Chain {
  std::vector<Step> steps;
  Fn finally;
  size_t next = 0;
  ~Chain() { finish(); }                                   // whoever held it has gone: the scope, or a step that never answers
  void finish() {
    if (const Fn last = std::exchange(finally, {})) last();
  }
};

void goOn(const std::shared_ptr<Chain>& chain) {
  if (chain->next == chain->steps.size()) return chain->finish();
  const size_t number = ++chain->next;
  const Step step = std::move(chain->steps[number - 1]);
  step([chain, number] {
    if (chain->next == number) goOn(chain);
  });
}

}  // namespace

void play(Scope& scope, std::vector<Step> steps, Fn finally) {
  const auto chain = std::make_shared<Chain>(std::move(steps), std::move(finally));
  const std::weak_ptr<const void> life = scope.life();
  for (Step& step : chain->steps)
    step = [life, step = std::move(step)](Fn done) {
      if (!life.expired()) step(std::move(done));
    };
  // Weak, or the scope would hold the chain, and a step that drops its done could no longer end
  // it.
  scope.atEnd([chain = std::weak_ptr(chain)] {             // half-way
    if (const auto running = chain.lock()) running->finish();
  });
  goOn(chain);
}

Fn whenAll(int calls, Fn then) {
  if (calls <= 0) {
    then();
    return [] {};
  }
  return [left = std::make_shared<int>(calls), then = std::move(then)] {
    // Copies share the counter; further calls take it below zero and do nothing.
    if (--*left == 0) then();
  };
}
