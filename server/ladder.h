#pragma once
#include "server/player.h"

struct LadderStep {
  int64_t id = 0, need = 0;
  std::string reward{};
  bool isReached = false, isTaken = false;

  int status() const { return isTaken ? 2 : isReached ? 1 : 0; }           // as most clients read it
};

// Steps with a reward each, as "ladders" in server/world/activities.json names them. It brings the red point of its activity with it:
// const Ladder spending{124, [](const Player& player) { return player.world["goldSpent"].whole(); }};
class Ladder {
 public:
  Ladder(int64_t itsActivity, std::function<int64_t(const Player&)> howFar);
  std::vector<LadderStep> steps(const Player&) const;
  Json claim(Player&, int64_t step) const;                 // what came of its reward; nothing when he can't have it, or has had it
  Json answer(Player&, int64_t step) const;                // the same, as a client is told

  const int64_t activity;
  const std::function<int64_t(const Player&)> have;        // how far a player is
};
