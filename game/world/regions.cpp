#include "game/world/regions.h"

#include <cmath>

#include "game/core/session.h"
#include "game/player/uinfo.h"
#include "game/world/areas.h"

namespace {

struct State {
  Scope& session;
  std::vector<Land> towns{};
};
SessionState<State> my;

// Marches are foretold before the map has been opened.
const Loads entry{Loads::WORLD, [] {
                    if (Spot::of(Uinfo::getCastleId()).area() != Areas::kCentre) return;
                    ask(my->session, townsOf(Areas::kCentre).tell(Tell::Silent), [](const Reply& reply) { keepRegions(readArea(reply).lands); });
                  }};

}  // namespace

void keepRegions(std::vector<Land> towns) { my->towns = std::move(towns); }

Region regionAt(Spot spot) {
  for (const Land& town : my->towns) {
    const double range = town.row["range"].real();
    if (std::abs(spot.x - town.spot().x - 0.5) > range || std::abs(spot.y - town.spot().y - 0.5) > range) continue;
    return town.state() == 0 ? Region::Free : town.state() == Uinfo::getUState() ? Region::Own : Region::Foreign;
  }
  return Region::Free;
}
