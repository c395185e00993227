#include "game/world/regions.h"

#include <cmath>

#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/player/lord.h"
#include "game/ui/countdown.h"
#include "game/world/areas.h"

namespace {

void fetch();

struct State {
  Scope& session;
  std::vector<Land> towns{};
  Deadline opening{session, fetch};                        // of the next ring
};
SessionState<State> my;

void fetch() {
  ask(my->session, townsOf(Spot::kCentre).tell(Tell::Silent), [](const Reply& reply) { keepRegions(readArea(reply).lands); });
}

// Marches are foretold before the map has been opened.
const Loads entry{Loads::WORLD, [] {
                    if (Spot::of(Uinfo::getCastleId()).isCentral()) fetch();
                  }};

}  // namespace

const std::vector<Land>& regions() { return my->towns; }
void keepRegions(std::vector<Land> towns) {
  my->towns = std::move(towns);
  const auto ring = closedRing(my->towns, getSvcTime());
  my->opening.due(ring ? ring->opens : 0);
  EventCenter::dispatchEvent(EventName::REGIONS_CHANGED);
}

std::optional<ClosedRing> closedRing(const std::vector<Land>& towns, int64_t now) {
  constexpr int kMiddle = Spot::capital().x, kApart = 20, kRings = 3;   // five towns by five stand there
  std::optional<ClosedRing> found;
  for (const Land& town : towns) {
    const int away = town.spot().ringTo(Spot::capital());
    const int64_t opens = town.openFrom();
    if (away % kApart != 0 || away / kApart >= kRings || opens <= now) continue;
    if (const int first = kMiddle - away - kApart / 2 + 1; !found || first < found->first) found = {first, kMiddle + away + kApart / 2, opens};
  }
  return found;
}

Region regionAt(Spot spot) {
  for (const Land& town : my->towns) {
    const double range = town.row["range"].real();
    if (std::abs(spot.x - town.spot().x - 0.5) > range || std::abs(spot.y - town.spot().y - 0.5) > range) continue;
    return town.state() == 0 ? Region::Free : town.state() == Uinfo::getUState() ? Region::Own : Region::Foreign;
  }
  return Region::Free;
}
