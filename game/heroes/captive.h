#pragma once
#include "game/items/item.h"

// A general of a state who has been caught, and could be won over for some hours.
struct Captive {
  Json row{};

  int hero() const { return row["hid"].as<int>(); }
  int64_t end() const { return row["update_ts"].whole() + 43200; }
  int office() const;                                      // a lord below it pays twice the price
  Items price(int own) const;                              // for a lord with that office
};
