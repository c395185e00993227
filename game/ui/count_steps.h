#pragma once
#include "game/ui/widget.h"

// How many, chosen with the buttons of the layout count_steps: by one, by ten, or held down.
class CountSteps {
 public:
  explicit CountSteps(const Widget& ui, Fn changed = {});
  void start(int64_t most, int64_t first = 1);             // with most 0 it stays at the first
  int64_t count() const { return now; }

 private:
  void step(int64_t by);
  Widget label;
  Fn changed;
  int64_t now = 1, limit = 0;
};
