// Whatever the player looks at: drawing only what has changed leaves the same picture as drawing all of it.
#include "engine/draw/canvas.h"
#include "game/city/city.h"
#include "tests/card.h"
#include "tests/world/map_stage.h"

namespace {

class DrawnGame : public MapStage {
 protected:
  void watch(const char* what, int updates) {
    constexpr int kWidth = 375, kHeight = 667, kCompared = 3;
    Screen& screen = Card::one().screen;
    screen.intoTarget(kWidth, kHeight);
    for (int update = 1; update <= updates; ++update) {
      pass(kUpdate);
      if (!running.needsDrawing()) {
        ASSERT_FALSE(running.paint(canvas)) << what << " has changed, but did not say so in update " << update;
        continue;
      }
      running.paint(canvas);
      screen.draw(canvas, running.fit().visible, kWidth, kHeight);
      ++drawings;
      if (drawings % kCompared != 0) continue;
      const Pixels parts = screen.read(), whole = screen.shoot(canvas, running.fit().visible, kWidth, kHeight);
      ASSERT_EQ(parts.rgba == whole.rgba, true) << what << ", update " << update;
    }
  }
  void watchDialog(const char* name) {
    DialogList::open(name, Args(DialogList::spec(name)->sample));
    watch(name, 12);
    if (DialogList::shown(name)) hostOf(DialogList::spec(name)->host).closeDialogByName(name);
    watch(name, 4);
  }
  Canvas canvas;
  int drawings = 0;
};

TEST_F(DrawnGame, HasNoRemainsOnTheScreen) {
  enterCity();
  pass(5);
  watch("the city", 60);
  EXPECT_LE(drawings, 45) << "endless movement rests at every second update";
  const NodePtr map = City::map().node();
  for (int step = 0; step < 6; ++step) map->setPosition(map->position() + Point{-23.3f, 11.7f}), watch("the city moves", 2);
  for (const char* name : {"world_mission_new", "Storage", "HeroModNext", "Mail", "GetNewHero"}) watchDialog(name);
  DialogList::open("ChatUI", Args(DialogList::spec("ChatUI")->sample));
  watch("the chat", 8);
  DialogManager.closeAllDialog();
  watchDialog("Battle");
  enterMap({100, 100});
  watch("the world", 30);
}

}  // namespace
