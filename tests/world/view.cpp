// The map under a finger.
#include "game/shell/game_ui.h"
#include "game/world/projection.h"
#include "game/world/world.h"
#include "tests/stage.h"

namespace {

class MapView : public Stage {
 protected:
  MapView() {
    enterCity();
    GameUI::switchUI("MapModNext");
    pass(0.1);
  }
};

TEST_F(MapView, FollowsTheFingerAndGlidesOn) {
  const Point start = World::centre();
  EXPECT_EQ(start, (Point{255, 262}));
  drag("touch", {-136, 68});                               // a field along x
  const Point left = World::centre();
  EXPECT_NEAR(left.x, 256, 0.01);
  EXPECT_NEAR(left.y, 262, 0.01);
  pass(1.3);
  const Point end = World::centre();
  EXPECT_GT(end.x, left.x + 0.5f);
  EXPECT_NEAR(end.y, 262, 0.01);
  pass(1);
  EXPECT_EQ(World::centre(), end);
}

}  // namespace
