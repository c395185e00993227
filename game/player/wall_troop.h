#pragma once
#include "game/player/hero.h"

// The soldiers whom a hero has on the wall. They come with the list of those who serve there, and with nothing else.
struct WallTroop {
  Json row{};                                              // of the hero

  explicit operator bool() const { return static_cast<bool>(row["defend_info"]); }
  Json record() const { return row["defend_info"]; }
  int64_t soldiers() const { return row["defend_info"]["blood"].whole(); }
  int64_t food() const { return row["defend_info"]["blood_food_cost"].whole(); }   // that more of them take
  int64_t price() const { return row["defend_info"]["need_gold"].whole(); }        // in gold, to have all of them at once
};
