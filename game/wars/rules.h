#pragma once
#include "engine/json.h"

// Rules of the wars over the capital; the local game plays by the same ones.
int64_t rescuePrice(int64_t rescuesBefore, bool hasBook);  // gold for new soldiers of a hero who has lost his; a book saves the first

// What the war god has to say to the player, after a war over the capital.
struct Visit {
  enum Kind { Greets, WantsWine, Named, UsedUp };          // Named: a place where something is buried
  Kind kind{};
  int round = 0;                                           // 0 for the victors alone

  int64_t price() const;                                   // of the wine that loosens his tongue, in gold
};
Visit visitOf(const Json& search, bool isVictor);          // search: {round, task, status}, of the player
