#pragma once
#include <optional>

#include "engine/json.h"

// A house in a city of the imperial season; while it is rebuilt, already the new one.
struct House {
  enum class Kind { Bonus, Harvest, Barracks, Ritual };
  Json row{};
  bool isOuter = false;

  int place() const { return row["pos"].as<int>(); }       // among the inner or the outer ones, from 1
  int type() const;
  Kind kind() const;
  Json rule() const;                                       // its row of the configuration: name, icon, value, produce
  int troop() const;                                       // whom its barracks take; 0 for all else
  struct Pause {
    const char* text;                                      // with {1} for the time that is left
    int64_t end;
  };
  std::optional<Pause> pause(int64_t now) const;           // nothing can be done with it meanwhile
  std::optional<int64_t> due() const;                      // when it can be harvested; nothing for one that yields none
  bool isDue(int64_t now) const { return due().value_or(now + 1) <= now; }
};
