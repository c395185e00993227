#include "game/world/seek.h"

#include <algorithm>
#include <cmath>

#include "game/core/session.h"
#include "game/player/lord.h"
#include "game/ui/guide_hand.h"
#include "game/world/areas.h"
#include "game/world/land_question.h"
#include "game/world/overlays.h"
#include "game/world/world.h"

namespace {

constexpr int kReach = 10;                                 // fields to each side that one question asks for

Spot home() { return Spot::of(Uinfo::getCastleId()); }

bool showBest(std::vector<Land> lands) {
  const auto rank = [](const Land& land) { return std::pair(land.ownLevel(), std::hypot(land.spot().x - home().x, land.spot().y - home().y)); };
  const auto best = std::ranges::min_element(lands, {}, rank);
  if (best == lands.end()) return false;
  seekCastle(best->castleId().whole());
  return true;
}

void seekFrom(Spot middle, const std::function<bool(const Land&)>& isWanted) {
  std::vector<Spot> all;
  for (int x = middle.x - kReach; x <= middle.x + kReach; ++x)
    for (int y = middle.y - kReach; y <= middle.y + kReach; ++y)
      if (const Spot field{x, y}; field.isInWorld()) all.push_back(field);
  askLands(session(), {.fields = all}, [middle, isWanted](std::vector<Land> lands) {
    std::erase_if(lands, [&](const Land& land) { return !isWanted(land); });
    if (showBest(std::move(lands))) return;
    const Spot goal = Spot::capital();
    const double away = std::hypot(goal.x - middle.x, goal.y - middle.y), part = std::min(1., 2 * kReach / away);
    const Spot next{middle.x + static_cast<int>(std::lround((goal.x - middle.x) * part)),
                    middle.y + static_cast<int>(std::lround((goal.y - middle.y) * part))};
    if (away < 1 || !Areas::isOpen(next.area())) return World::visit(home());
    seekFrom(next, isWanted);
  });
}

}  // namespace

void seekLand(std::function<bool(const Land&)> isWanted) { seekFrom(home(), isWanted); }

void seekCastle(int64_t castleId) {
  World::visit(Spot::of(castleId), [castleId] {
    constexpr double kPointing = 20;
    constexpr float kAbove = 50;
    const Widget look = overlays::find("look", castleId);
    if (!look) return;
    showGuideHand(look, Hand::Down, true, Point{look.size().width / 2, look.size().height / 2 + kAbove});
    removeGuideHand(look, kPointing);
  });
}

void seekTown(int level) {
  ask(session(), townsOf(home().area()), [level](const Reply& reply) {
    std::vector<Land> towns = readArea(reply).lands;
    std::erase_if(towns, [level](const Land& town) { return town.ownLevel() != level; });
    if (!showBest(std::move(towns))) World::visit(home());
  });
}
