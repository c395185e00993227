#pragma once
#include "game/player/hero.h"

// How far a hero is, as the table of levels counts it. A level ends only when he has more than it needs: with just as much his bar is full.
struct HeroLevel {
  int quality = 0, level = 0;
  int64_t exp = 0;                                         // within this level

  static HeroLevel of(const Hero&);
  int64_t need() const;                                    // to fill this level; 0 beyond the last one
  double percent() const;
  HeroLevel after(int64_t more, int most) const;           // most: the lord's level, which no hero gets beyond
  int64_t room(int most) const;                            // what fills all levels up to that one
  bool operator==(const HeroLevel&) const = default;
};

// The three kinds of pills, as they stand side by side.
struct Pill {
  int item;
  int64_t exp;
};
inline constexpr Pill kPills[] = {{14009, 1000}, {14007, 10'000}, {14008, 60'000}};
