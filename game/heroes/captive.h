#pragma once
#include "game/core/scope.h"
#include "game/items/items.h"

// A general of a state who has been caught, and could be won over for some hours.
struct Captive {
  Json row{};

  int hero() const { return row["hid"].as<int>(); }
  int64_t end() const { return row["update_ts"].whole() + 43200; }
  int office() const;                                      // a player below it pays twice the price
  Items price() const;
};

void winOver(Scope&, const Captive&, std::function<void(int hero)> then);   // he names his price; then: once he has joined
