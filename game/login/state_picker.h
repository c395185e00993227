#pragma once
#include <functional>

#include "game/ui/widget.h"

// The map of the three states; a touch on one lights it up.
class StatePicker {
 public:
  StatePicker(const Widget& ui, std::function<void(int state)> touched);
  void choose(int state);
  int chosen() const { return now; }                       // 1 to 3, 0 before the first choice

 private:
  Widget ui;
  int now = 0;
};
