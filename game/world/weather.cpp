// What goes over the land now and then: a flock of birds, the shadow of a cloud; and smoke over its villages.
#include <cmath>

#include "engine/action.h"
#include "engine/animation.h"
#include "engine/ui/image.h"
#include "game/world/landscape.h"
#include "game/world/overlays.h"
#include "game/world/projection.h"
#include "game/world/world.h"

namespace {

struct Passage {                                           // beside what is in the middle of the view when it begins
  Point from, way;
  double seconds, pause;
  Easing easing = ease::linear;
};

void pass(const Widget& layer, const NodePtr& node, const Passage& passage) {
  constexpr int kAbove = 2000;                             // all that stands on the land
  const auto start = [node = node.get(), from = passage.from] { node->setPosition(kPlane.toScreen(World::centre()) + from); };
  node->setOrder(kAbove);
  node->setVisible(false);
  layer.add(node);
  node->run(forever(sequence(wait(passage.pause), call(start), show(), moveBy(passage.seconds, passage.way, passage.easing), hide())));
}

float seldom(float t) {                                    // what is large has to be drawn again with each step
  constexpr float kSteps = 300;
  return std::floor(t * kSteps) / kSteps;
}

const WorldPart entry{[](const Widget& screen, Scope&) {
  const AnimationPtr flock = Animation::of("new_city_2");
  flock->setScale(0.7f);
  flock->play();
  pass(screen["castle"], flock, {{-480, -420}, {960, 800}, 14, 30});
  pass(screen["castle"], make<Image>("world/cloud-shade.png"), {{-600, -80}, {1200, 240}, 80, 45, seldom});
}};

const LandPart smoke{[](const Land& land) {
  constexpr float kCommon = 0.6f;
  constexpr Point kHearth{-32, 32};                        // from the middle of the field
  constexpr int kPalaces = 16;                             // the level from which a place is no village any more
  const bool isVillage = land.type() == LandType::CASTLE || land.type() == LandType::TOWN || land.type() == LandType::FARMLAND;
  if (!isVillage || land.level() >= kPalaces || land.side() > 1 || lotOf(land.spot(), 39) > kCommon) return;
  const AnimationPtr made = Animation::of("land_smoke");
  made->setAnchor({});
  made->play();
  made->skipTo(lotOf(land.spot(), 40));
  overlays::put("smoke", land.castleId(), {kPlane.toMap(kPlane.toScreen(land.middle()) + kHearth), overlays::Layer::Lands, depthOf(land.spot())},
                made);
}};

}  // namespace
