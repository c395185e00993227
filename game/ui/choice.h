#pragma once
#include <functional>

#include "game/ui/widget.h"

// One of several: tabs, heroes in a strip. Marks the new key, unmarks the old one.
class Choice {
 public:
  static constexpr int kNone = -1;
  Choice(std::function<void(int key, bool chosen)> painter, std::function<void(int key)> told, bool mayClear = false)
      : paint(std::move(painter)), changed(std::move(told)), canClear(mayClear) {}

  void choose(int key) {                                   // a tap; on the chosen one it clears the choice, where that is allowed
    if (key == now && !canClear) return;
    const int next = key == now ? kNone : key;
    mark(next);
    changed(next);
  }
  void start(int key) {                                    // with each opening: told also when the key is the same
    mark(key);
    changed(key);
  }
  int chosen() const { return now; }

 private:
  void mark(int next) {
    const int before = std::exchange(now, next);
    if (before != kNone) paint(before, false);
    if (now != kNone) paint(now, true);
  }
  std::function<void(int, bool)> paint;
  std::function<void(int)> changed;
  bool canClear;
  int now = kNone;
};

void setTabButtonFontColor(const Widget& tab, bool current);   // of a tab with its picture, or of a label alone
