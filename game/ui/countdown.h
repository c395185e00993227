#pragma once
#include <memory>

#include "game/core/scope.h"
#include "game/core/time_text.h"
#include "game/ui/runs.h"

struct Clock {
  int64_t end = 0;                                         // in the time of the server
  TimeText style = TimeText::Clock;
  Runs pattern{};                                          // "剩余时间：{1}"; the time alone without one. Several colours need a panel,
  Stand stand{};                                           // where they stand so
  Widget bar{};                                            // fills up within the total
  int64_t total = 0;                                       // seconds
  bool late = false;                                       // the first text comes after a second
};

// Writes the time that is left, each second, until it is over or something else is written there; a label has one countdown at a time.
// Where a bar loses more than ten seconds at once, as after a speed-up, text and bar run to their new value.
// atEnd is never called from inside, also when the end has long passed.
void countdown(Scope&, const Widget& label, Clock, Fn atEnd = {});

// Fetches once when a time has come. If the new time has passed as well: again after 1, 2, 5 up to 60 seconds.
// That of a dialog waits while the dialog asks the player something: once the server has told of other goods, his "yes" would buy one of those.
class Deadline {
 public:
  Deadline(Scope&, Fn fetch);
  void due(int64_t time);                                  // 0: never. May be told again and again

 private:
  struct State;
  std::shared_ptr<State> state;
};
