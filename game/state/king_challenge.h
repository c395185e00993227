#pragma once
#include "game/core/scope.h"
#include "game/ui/widget.h"

// In the hub, while an imperial state seeks its king: who is nearest to the throne, and the challenge. It stands in the place of the notice.
class KingChallenge {
 public:
  KingChallenge(Scope& shown, Widget panel, Widget notice);
  void open();                                             // at each showing, and when the election has gone on

 private:
  void draw();
  void challenge();
  void fight();

  Scope& shown;
  const Widget panel, notice;
  Json candidate{}, own{};                                 // own without "attempt": he is too weak to challenge anybody
  int64_t end = 0, free = 0;
};
