// The centre of the world: whose the ground around its towns is. In an imperial season, which ring of it is still closed, and which free fields are
// protected.
#include <set>

#include "engine/animation.h"
#include "game/core/server_time.h"
#include "game/state/season.h"
#include "game/world/areas.h"
#include "game/world/lands.h"
#include "game/world/landscape.h"
#include "game/world/overlays.h"
#include "game/world/projection.h"
#include "game/world/regions.h"
#include "game/world/sketch.h"
#include "game/world/world.h"

namespace {

using overlays::Layer;

void drawRegions() {
  constexpr Color kNobodys{232, 171, 46};
  constexpr float kFreeReach = 10, kInside = 0.06f;        // kInside: neighbours don't hide each other's lines
  overlays::drop("regions", {});
  if (BattleSeasonOperate::isImperialCity() || regions().empty()) return;
  const auto frames = make<Sketch>();
  for (const Land& town : regions()) {
    const bool isHeld = holderOf(town) > 0;
    const float reach = (isHeld && town.row["range"] ? static_cast<float>(town.row["range"].real()) : kFreeReach) - kInside;
    const Point middle = middleOf(town.spot()) + Point{0.5f, 0.5f};
    const std::array<Point, 4> corners{kPlane.toScreen(middle + Point{-reach, -reach}), kPlane.toScreen(middle + Point{-reach, reach}),
                                       kPlane.toScreen(middle + Point{reach, reach}), kPlane.toScreen(middle + Point{reach, -reach})};
    const Color color = isHeld ? kGroundColors[town.state()] : kNobodys;
    frames->square(corners, {.color = color, .strength = 0.08f});
    for (size_t i = 0; i < corners.size(); ++i) frames->line(corners[i], corners[(i + 1) % corners.size()], {.color = color, .radius = 0});
  }
  overlays::put("regions", {}, {{}, Layer::Frames, -1}, frames);
}

// Curtains of light along the border of the ring that opens next, as far as it is in sight.
class RingBorder {
 public:
  void draw() {
    const std::set<std::string> before = std::exchange(drawn, {});
    if (const auto ring = BattleSeasonOperate::isImperialCity() ? closedRing(regions(), getSvcTime()) : std::nullopt)
      for (const Spot spot : Lands::around(World::centre())) {
        const auto inside = [&ring](int at) { return at >= ring->first && at <= ring->last; };
        if (!inside(spot.x) || !inside(spot.y)) continue;
        if (spot.x == ring->first) put(spot, {-0.5f, 0}, "ud");
        if (spot.x == ring->last) put(spot, {0.5f, 0}, "ud");
        if (spot.y == ring->first) put(spot, {0, -0.5f}, "lr");
        if (spot.y == ring->last) put(spot, {0, 0.5f}, "lr");
      }
    for (const std::string& name : before)
      if (!drawn.contains(name)) overlays::drop(name, {});
  }

 private:
  void put(Spot spot, Point side, const char* movement) {
    const std::string name = fmt::format("ring {} {} {}", spot.x, spot.y, movement);
    drawn.insert(name);
    if (overlays::find(name, {})) return;
    const AnimationPtr curtain = Animation::of("block44");
    curtain->setAnchor({0.5f, 0.5f});
    curtain->play(movement);
    overlays::put(name, {}, {middleOf(spot) + side, Layer::Lands, std::max(0, depthOf(spot) - 1)}, curtain);
  }
  std::set<std::string> drawn;
};

// The same around protected fields that a state could take: only the nearest ones.
void drawWards() {
  constexpr size_t kMost = 4;
  std::vector<Land> fields;
  for (const Land& land : World::lands()) {
    for (const char* part : {"ward behind", "ward before"}) overlays::drop(part, land.castleId());
    const Land* const above = World::landAt(land.spot());  // something may lie there to be found
    if (above && above->type() == LandType::OPEN && above->protectedUntil() > getSvcTime()) fields.push_back(land);
  }
  const Spot view{static_cast<int>(World::centre().x), static_cast<int>(World::centre().y)};
  std::ranges::stable_sort(fields, {}, [view](const Land& land) { return land.spot().ringTo(view); });
  fields.resize(std::min(kMost, fields.size()));
  for (const Land& land : fields)
    for (const auto& [part, movement, depth] : {std::tuple{"ward behind", "1x1_2", -1}, {"ward before", "1x1", 0}}) {
      const AnimationPtr ward = Animation::of("block55");
      ward->setAnchor({0.5f, 0.63f});
      ward->setScale(1.05f);
      ward->play(movement);
      overlays::put(part, land.castleId(), {land.middle(), Layer::Lands, std::max(0, depthOf(land.spot()) + depth)}, ward);
    }
}

const WorldPart entry{[](const Widget&, Scope& life) {
  const auto ring = std::make_shared<RingBorder>();
  const auto drawAll = [ring] {
    drawRegions();
    ring->draw();
  };
  life.after(0, drawAll);                                  // the map is there by then
  life.on(EventName::REGIONS_CHANGED, [drawAll](const Json&) { drawAll(); });
  life.on(EventName::ON_MAP_UPDATED, [ring](const Json&) {
    ring->draw();
    if (BattleSeasonOperate::isImperialCity()) drawWards();
  });
}};

}  // namespace
