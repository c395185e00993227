// Whatever the player looks at: drawing only what has changed leaves the same picture as drawing all of it.
#include "engine/draw/canvas.h"
#include "engine/named_screen.h"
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
    if (running.fit().frame != Size{kWidth, kHeight}) running.resize({kWidth, kHeight});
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
  // At most one pixel in a thousand may differ visibly.
  void compare(const char* what) {
    constexpr int kWidth = 600, kHeight = 1067, kVisible = 16;
    TwoFillers& fillers = *Card::one().fillers;
    running.resize({kWidth, kHeight});
    pass(kUpdate);
    running.paint(canvas);
    fillers.compares = true;
    const Pixels ours = Card::one().screen.shoot(canvas, running.fit().visible, kWidth, kHeight);
    fillers.compares = false;
    int different = 0;
    for (size_t i = 0; i < ours.rgba.size(); ++i) {
      const auto differs = [&](int part) {
        return std::abs(static_cast<int>(ours.rgba[i] >> part & 0xff) - static_cast<int>(fillers.byCard.rgba[i] >> part & 0xff)) > kVisible;
      };
      different += differs(0) || differs(8) || differs(16);
    }
    EXPECT_LE(different, kWidth * kHeight / 1000) << what;
    EXPECT_GT(std::ranges::count_if(ours.rgba, [&](uint32_t pixel) { return pixel != ours.rgba[0]; }), kWidth * kHeight / 10) << what;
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
  const auto plane = World::plane().node();
  for (const float way : {-23.3f, -23.3f, 40.0f, 900.0f, 7.1f, 0.0f}) {
    plane->setPosition(plane->position() + Point{way, way * 0.6f});
    watch("the world moves", 9);
  }
  watch("the world rests", 45);
}

TEST_F(DrawnGame, LooksTheSameWithAndWithoutAGraphicsCard) {
  for (const char* name : {"canvas", "widgets", "texts", "animations", "login", "battle_run", "battle_blows", "battle_volley"}) {
    const NamedScreen* const screen = NamedScreen::find(name);
    ASSERT_TRUE(screen) << name;
    screen->show();
    pass(screen->seconds);
    compare(name);
  }
  enterCity();
  pass(3);
  compare("the city");
  DialogList::open("HeroModNext", Args(DialogList::spec("HeroModNext")->sample));
  pass(1);
  compare("a dialog");
  DialogManager.closeAllDialog();
  enterMap({100, 100});
  compare("the world");
  const auto plane = World::plane().node();
  plane->setPosition(plane->position() + Point{45, -70});
  compare("the world, moved");
}

}  // namespace
