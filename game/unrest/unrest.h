#pragma once
#include "engine/json.h"
#include "game/player/player_ids.h"

// What unsettles the land for a while. Each is an activity, whose value tells how far it has come.
struct Unrest {
  enum Id : int { Bandits = 139, Tyrant = 179, South = 184, Snowmen = 193, Traitors = 198 };
  static constexpr Id kAll[] = {Bandits, Tyrant, South, Snowmen, Traitors};
  Json row{};                                              // of the activity; nothing when it is over

  int id() const { return row["aid"].as<int>(); }
  int step() const;                                        // each has its own
  int64_t until() const;                                   // the end of the step
  int army() const;                                        // of the bandits: their land type
  int64_t start() const { return row["startts"].whole(); }
  int64_t end() const { return row["endts"].whole(); }
  bool isAnnounced() const { return row["isPre"].flag(); }
};

namespace SouthStep {
enum Id : int { Closed = 0, Announced = 1, Runs = 10, RunsOn = 12, Ends = 20, Settles = 30, Over = -1 };
}
