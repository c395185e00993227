#include "game/city/scenery.h"

#include "engine/action.h"
#include "engine/animation.h"
#include "game/shell/texture_manager.h"

namespace {

AnimationPtr play(const Widget& map, const char* layer, const char* name) {
  const AnimationPtr scene = Animation::of(name);
  scene->setAnchor({0, 0});
  scene->play();
  map[layer].add(scene);
  return scene;
}

ActionPtr flight(Point from, Point to) {                   // heads to the right in its picture
  constexpr double kSeconds = 36, kPause = 20;
  return sequence(scaleTo(0, {from.x < to.x ? 1.0f : -1.0f, 1}), place(from), moveTo(kSeconds, to), wait(kPause));
}

}  // namespace

void addScenery(const Widget& map) {
  if (CheckTextureCacheAndClean()) return;
  play(map, "soldier", "new_city_water");                  // below what stands there
  play(map, "scenery", "new_city");
  play(map, "scenery", "new_city_shade");
  play(map, "air", "cloud");
  play(map, "air", "new_city_2")->run(forever(sequence(flight({300, 500}, {3600, 2100}), flight({3600, 1100}, {-300, 1900}))));
}
