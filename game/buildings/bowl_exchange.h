#pragma once
#include "game/core/scope.h"
#include "game/ui/widget.h"

// A tab of the treasure bowl: as much of a resource as a levy brings, for as much of another. Later also materials, for a blueprint.
class BowlExchange {
 public:
  BowlExchange(Widget dialog, Scope& opening);
  void open();                                             // with each opening of the bowl

 private:
  void take(const Json& status, const Json& offers);
  void draw() const;
  void writeTime() const;
  void chooseGiven();
  void exchange(int card);

  Widget ui;
  Scope& shown;
  Json pause{}, rows{};                                    // until when he has to wait, if at all; what the server gives for what
  int given = 0;
};
