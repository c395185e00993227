#pragma once
#include <functional>

#include "game/ui/widget.h"

// A list that the server hands out page by page, counted from 1. A page turns only when its rows have arrived.
class Pager {
 public:
  explicit Pager(std::function<void(int page)> fetcher) : fetch(std::move(fetcher)) {}
  Pager(const Pager&) = delete;
  Pager& operator=(const Pager&) = delete;

  void first() { fetch(1); }
  void next();                                             // on the last page nothing
  void previous();
  void turnByPulling(const Widget& list);                  // far beyond its ends, and letting go
  bool arrived(int page, int rows, int total = -1);        // false: there is no such page, keep what shows. total: of all rows, where it is known
  void turned(int page) { now = page; }                    // also to an empty one
  int page() const { return now; }

 private:
  std::function<void(int page)> fetch;
  int now = 0, longest = 0;
  bool last = true;
};
