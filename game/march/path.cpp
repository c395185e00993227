/*
 * Foretells the way of an army and its time by walking the map field by field. Walk gathers
 * neighbouring fields of the same kind into runs, and path() turns their lengths into seconds at
 * the speed for the target's land. marchPath() walks both orders of the axes and takes the
 * quicker; where both take equally long, the one along x first.
 */
#include "game/march/path.h"

#include <cmath>

#include "game/player/march_time.h"
#include "game/world/regions.h"

namespace {

class Walk {
 public:
  Walk(Spot start, double speed) : at(start), speed_(speed) {}

  void along(int Spot::* axis, int end) {                  // the field where it begins doesn't count
    while (at.*axis != end) {
      at.*axis += at.*axis < end ? 1 : -1;
      step(regionAt(at) == Region::Foreign);
    }
  }
  MarchPath path() const {
    MarchPath all{.runs = runs};
    double seconds = 0;
    for (MarchPath::Run& run : all.runs) {
      run.seconds = run.fields / speed_;
      seconds += run.seconds;
      all.fields += run.fields;
    }
    all.seconds = wholeSeconds(seconds);
    // The last run alone is rounded up; the earlier ones keep their fractions, and the total is
    // rounded from the exact sum.
    if (!all.runs.empty()) all.runs.back().seconds = static_cast<double>(wholeSeconds(all.runs.back().seconds));
    return all;
  }

 private:
  // The tiny allowance keeps a rounding error from costing a second: 12.0000000001 stays 12, while
  // 12.01 becomes 13.
  static int64_t wholeSeconds(double seconds) { return static_cast<int64_t>(std::ceil(seconds - 1e-9)); }
  void step(bool isForeign) {
    if (runs.empty() || runs.back().isForeign != isForeign) runs.push_back({.isForeign = isForeign});
    ++runs.back().fields;
  }

  Spot at;
  double speed_;
  std::vector<MarchPath::Run> runs;
};

}  // namespace

MarchPath marchPath(Spot from, Spot to, int landType) {
  const double speed = battle_getAtkMoveSpeed(landType);
  Walk xFirst(from, speed), yFirst(from, speed);
  xFirst.along(&Spot::x, to.x);
  xFirst.along(&Spot::y, to.y);
  yFirst.along(&Spot::y, to.y);
  yFirst.along(&Spot::x, to.x);
  const MarchPath one = xFirst.path(), other = yFirst.path();
  return other.seconds < one.seconds ? other : one;
}
