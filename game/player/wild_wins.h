#pragma once
#include "engine/json.h"

// What the player has won against bandits: the record WILD_WINS.
struct WildWins {
  Json row{};

  int64_t level() const { return row["atk_lv"].whole(); }  // the highest that he has beaten
  int64_t count() const { return row["win_count"].whole(); }
};
