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

// A finger that stops before it leaves throws nothing.
TEST_F(MapView, GoesBackFromTheBorderOfAnArea) {
  const struct {
    Point start, by, end;
  } kWays[] = {{{99, 150}, {1.3f, 0}, {101.5f, 150}},      // over the border, into the next area
               {{99, 150}, {0.8f, 0}, {99.8f, 150}},
               {{2, 498}, {-3, 3}, {1.5f, 499.5f}}};       // the end of the world
  for (const auto& [start, by, end] : kWays) {
    World::jump({static_cast<int>(start.x), static_cast<int>(start.y)});
    pass(0.2);
    const Point finger{375, 667}, way = kPlane.toScreen(by) * -1;
    const Point before = World::centre();
    running.touches.press(1, finger);
    running.touches.move(1, finger + way);
    pass(0.5);
    running.touches.lift(1);
    EXPECT_NEAR(World::centre().x, std::max(1.0f, before.x + by.x), 0.01);
    pass(4);
    EXPECT_NEAR(World::centre().x, end.x, 0.06);
    EXPECT_NEAR(World::centre().y, end.y, 0.06);
  }
}

}  // namespace
