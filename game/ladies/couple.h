#pragma once
#include "game/config/abilities.h"
#include "game/player/lady.h"

// She and her hero, or somebody who could be.
struct Couple {
  Lady lady{};
  int hero = 0;

  bool isFavoured() const { return hero && lady.favourite() == hero; }   // she strengthens him most
  int64_t match() const;                                   // stars
  int64_t speed() const;                                   // by which they grow fond of each other, in percent
  Abilities gains(int quality) const;                      // what she gives him when she is that good
};

struct Intimacy {
  int level = 0;
  int64_t points = 0;                                      // towards the next one
  bool operator==(const Intimacy&) const = default;
};
int64_t pointsOf(int level);                               // that fill it
Intimacy grown(Intimacy, int64_t points);

// What gold restores of what she once felt.
struct WayBack {
  int level = 0;
  int64_t points = 0, gold = 0;
  bool operator==(const WayBack&) const = default;
};
WayBack wayBack(const Lady&);

// Their child at home: a year passes in an hour.
struct Childhood {
  int64_t age = 0;
  double percent = 0;
  bool isOver = false;
  bool operator==(const Childhood&) const = default;
};
Childhood childhood(const Lady&, int64_t now);
