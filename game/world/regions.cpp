#include "game/world/regions.h"

#include <cmath>

#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/player/uinfo.h"

namespace {

struct State {
  Scope& session;
  Json towns{};
};
SessionState<State> my;

// Marches are foretold before the map has been opened.
const Loads entry{Loads::WORLD, [] {
                    constexpr int kCentre = 12;
                    if (Spot::of(Uinfo::getCastleId()).area() != kCentre) return;
                    ask(my->session, Request("getCenterAreaMap").wait(Wait::Quiet).tell(Tell::Silent),
                        [](const Reply& reply) { keepRegions(reply.el(2)); });
                  }};

}  // namespace

void keepRegions(const Json& towns) { my->towns = towns; }

Region regionAt(Spot spot) {
  for (const Json& town : my->towns) {
    const double range = town["range"].real();
    if (std::abs(spot.x - town["pos_x"].real() - 0.5) > range || std::abs(spot.y - town["pos_y"].real() - 0.5) > range) continue;
    const int64_t state = town["state"].whole();
    return state == 0 ? Region::Free : state == Uinfo::getUState() ? Region::Own : Region::Foreign;
  }
  return Region::Free;
}
