#pragma once
#include "server/player.h"

namespace server {

// Of a step with a reward, as most clients read it.
namespace StepStatus {
enum Id : int { Open, Ready, Taken };
}

struct LadderStep {
  int64_t id = 0, need = 0, have = 0;
  std::string reward{};
  bool isReached = false, isTaken = false;

  StepStatus::Id status() const { return isTaken ? StepStatus::Taken : isReached ? StepStatus::Ready : StepStatus::Open; }
};

// Steps with a reward each, as "ladders" in server/world/activities.json names them. It brings the red point of its activity with it, and what
// nobody has claimed comes by letter when that ends:
// const Ladder spending{124, "消费有礼", [](const Player& player) { return doneIn(player, 124, Deed::Paid, GOLD); }};
class Ladder {
 public:
  enum Steps { Once, EachDay };                            // EachDay: they can be claimed again, and begin anew
  Ladder(int64_t itsActivity, const char* title, std::function<int64_t(const Player&)> howFar, Steps = Once);
  Ladder(int64_t itsActivity, const char* title, std::function<int64_t(const Player&, int64_t step)> howFar,   // each counts something else
         Steps = Once);
  std::vector<LadderStep> steps(const Player&) const;
  Json claim(Player&, int64_t step) const;                 // what came of its reward; nothing when he can't have it, or has had it
  Json answer(Player&, int64_t step) const;                // the same, as a client is told
  bool hasAll(const Player&) const;                        // every step has been taken

  int64_t have(const Player& player, int64_t step = 1) const { return howFar(player, step); }

  const int64_t activity;

 private:
  int64_t markOf(const Player&, int64_t step) const;       // by which it is kept once it is claimed
  std::function<int64_t(const Player&, int64_t step)> howFar;
  Steps renewed;
};

}  // namespace server
