#pragma once
#include <functional>
#include <set>
#include <string>
#include <vector>

#include "game/heroes/jewels.h"

// Jewels flow into another one, which grows by what they are worth.
namespace Fusion {
inline constexpr int kMostMaterial = 18, kTopLevel = 10;
struct Step {
  int64_t done = 0, whole = 0;                             // experience within the level
};
Step stepOf(const Jewel&);
int64_t worth(const std::vector<Jewel>& material);
int levelWith(const Jewel&, int64_t more);                 // that it would reach
std::string growth(const JewelLine&, int from, int to);    // what a line would gain, "20~35"; "" for nothing
bool isPrecious(const Jewel&);                             // as material: the item lock guards it
std::vector<Jewel> choose(const Json& bag, const std::set<int>& qualities, int64_t main);   // the least first, none that is locked
}  // namespace Fusion

// The course of a fusion, once or round after round. It orders a step and hears how that has ended; whatever goes wrong leads to Rest.
class FusionCourse {
 public:
  enum Step { Rest, Check, Choose, AskToRun, AskAboutGold, Unlock, AskAboutTooMuch, AskToMelt, Send, Show };
  explicit FusionCourse(std::function<void(Step)> order) : order(std::move(order)) {}
  void once() { begin(false); }
  void run() { begin(true); }
  void ended(bool well);
  void stop() { stops = true; }                            // after this round
  void rest();                                             // at once
  bool runs() const { return now != Rest && repeats; }
  bool stopped() const { return stops; }
  int round() const { return rounds; }                     // from 1

 private:
  void begin(bool again);
  void go(Step next);
  std::function<void(Step)> order;
  Step now = Rest;
  bool repeats = false, stops = false;
  int rounds = 0;
};
