#include <gtest/gtest.h>

#include <set>

#include "engine/animation.h"
#include "engine/director.h"
#include "engine/draw/canvas.h"
#include "engine/log.h"
#include "tests/folder.h"

namespace {
struct Lines {                                             // what is logged while it lives
  Lines() {
    Log::listen([this](std::string_view line) { all.emplace_back(line); });
  }
  ~Lines() { Log::listen(nullptr); }
  std::vector<std::string> all;
};

struct Animations : testing::Test {
  Animations() {
    const uint32_t red = 0xff0000ff;
    wheel = pictures::made("wheel.png", 1, 1, &red);
    folder.put("package/animations/cart.json", R"({
      "size": [40, 20],
      "parts": {"cart": {"at": [5, 0]}, "wheel": {"on": "cart", "at": [0, 1], "picture": "wheel.png"}},
      "movements": {"go": {"keys": {"cart": [{"time": 0, "way": "even"}, {"time": 1, "at": [30, 0]}]}},
                    "drive *": {"loop": true, "keys": {"wheel": [{"time": 0, "way": "even"}, {"time": 1, "turn": 360}]}},
                    "wait": {"loop": true}}})");
    cart = Animation::of("cart");
    cart->onComplete([this] { ++completed; });
    scene->add(cart);
    director.run(scene);
  }
  ~Animations() override { Animation::unload("effects/cart.anim"); }
  void pass(int updates) {
    while (updates-- > 0) director.update();
  }
  float gone() const { return cart->bone("cart")->tx - 5; }

  Lines lines;
  TestFolder folder;
  Director director;
  NodePtr scene = make();
  PicturePtr wheel;
  AnimationPtr cart;
  int completed = 0;
};

TEST_F(Animations, PlayOnceToTheLastFrame) {
  EXPECT_EQ(cart->size(), (Size{40, 20}));
  pass(5);
  EXPECT_EQ(gone(), 0) << "before the first play";
  for (const int time : {1, 2}) {
    cart->play();
    EXPECT_EQ(gone(), 0);
    pass(15);
    EXPECT_NEAR(gone(), 15, 0.01);
    EXPECT_EQ(completed, time - 1);
    pass(40);
    EXPECT_EQ(gone(), 30);
    EXPECT_EQ(completed, time);
    EXPECT_FALSE(cart->playing());
  }
  cart->setSpeed(2);
  cart->play();
  pass(8), cart->play("go"), pass(14);                     // begins anew
  EXPECT_EQ(completed, 2);
  pass(1);
  EXPECT_EQ(completed, 3);
  cart->play("go", Animation::Rounds::Forever), pass(75);
  EXPECT_EQ(completed, 3) << "a loop never completes";
  cart->play("go"), cart->skipTo(0.5);
  EXPECT_NEAR(gone(), 15, 0.01);
  pass(16);
  EXPECT_EQ(completed, 4);
  EXPECT_TRUE(lines.all.empty());
}

// Castles that are pooled over a logout must move in the next session without a new play().
TEST_F(Animations, RestOutOfTheSceneAndGoOn) {
  const struct {
    const char* what;
    std::function<void(Animation&)> leave, back;
  } cases[] = {
      {"detached", [](Animation& a) { a.detach(); }, [this](Animation& a) { scene->add(a.shared_from_this()); }},
      {"removed", [](Animation& a) { a.remove(); }, [this](Animation& a) { scene->add(a.shared_from_this()); }},
      {"in another scene", [this](Animation&) { director.run(make()); }, [this](Animation&) { director.run(scene); }},
  };
  for (const auto& one : cases) {
    cart->play();
    pass(10);
    scene->stopActionsBelow();
    one.leave(*cart), pass(50);
    EXPECT_NEAR(gone(), 10, 0.01) << one.what;
    one.back(*cart), pass(10);
    EXPECT_NEAR(gone(), 20, 0.01) << one.what;
  }
  const auto twin = std::static_pointer_cast<Animation>(cart->copy());
  scene->add(twin);
  pass(15);
  EXPECT_EQ(twin->bone("cart")->tx, 35) << "a copy goes on too";
  EXPECT_EQ(completed, 1) << "but it has no handlers";
}

TEST_F(Animations, BearEverythingInsideComplete) {
  int calls = 0;
  cart->play();
  cart->onComplete([&, kept = std::string(64, 'k')] {
    ++calls;
    cart->onComplete([&] { ++calls, cart->remove(), cart.reset(); });
    cart->play("go");
    EXPECT_EQ(kept.size(), 64);
  });
  pass(30);
  EXPECT_TRUE(cart->playing());
  pass(90);
  EXPECT_EQ(calls, 2);
  EXPECT_EQ(cart, nullptr);
  EXPECT_TRUE(scene->children().empty());
}

TEST_F(Animations, AreDrawnAgainOnlyWhileTheyMove) {
  Canvas canvas;
  const auto drawsAgain = [&] {
    pass(2), director.paint(canvas), pass(2);              // endless movement steps in one of two updates
    return director.needsDrawing() && director.paint(canvas);
  };
  EXPECT_FALSE(drawsAgain());
  cart->play("wait");
  EXPECT_FALSE(drawsAgain());
  cart->play("drive home");
  cart->setPosition({100, 100});
  EXPECT_TRUE(drawsAgain());
  cart->setPosition({-300, 0});                            // outside of the window
  EXPECT_FALSE(drawsAgain());
  cart->setPosition({100, 100});
  EXPECT_TRUE(drawsAgain());
  scene->setVisible(false);
  EXPECT_FALSE(drawsAgain());
  director.resize(director.fit().frame);                   // the window has been covered, and lost its picture
  EXPECT_TRUE(director.needsDrawing() && director.paint(canvas));
}

TEST_F(Animations, MoveASlowPartOnlySoOften) {
  folder.put("package/animations/cape.json", R"({"parts": {"cape": {"rate": 5}},
      "movements": {"*": {"loop": true, "keys": {"cape": [{"time": 0, "way": "even"}, {"time": 1, "at": [30, 0]}]}}}})");
  const AnimationPtr cape = Animation::of("cape");
  scene->add(cape);
  cape->play();
  std::set<float> places;
  for (int update = 0; update < 60; ++update) pass(1), places.insert(cape->bone("cape")->tx);
  EXPECT_EQ(places, (std::set<float>{0, 6, 12, 18, 24}));
  Animation::unload("effects/cape.anim");
}

TEST_F(Animations, WithoutSoundDataKeepWhatCallersWaitFor) {
  folder.put("package/animations/broken.json", "{\"size\": 40,\n \"parts\": {\"a\": [}}");
  folder.put("package/animations/loop.json", R"({"like": "loop"})");
  folder.put(
      "package/animations/odd.json",
      R"({"size": -3, "parts": {"a": {"on": "a", "scale": []}}, "movements": {"go": {"length": 0, "loop": true, "keys": {"a": [{"time": "x"}, {"time": 9}]}}}})");
  for (const char* name : {"broken", "loop", "odd", "nobody described me"}) {
    const AnimationPtr animation = Animation::of(name);
    EXPECT_GT(std::min(animation->size().width, animation->size().height), 0) << name;
    int ended = 0;
    animation->onComplete([&] { ++ended; });
    scene->add(animation);
    animation->play("some movement", Animation::Rounds::Once);
    EXPECT_EQ(animation->movement(), "some movement");
    pass(31);
    EXPECT_EQ(ended, 1) << name;
    Canvas canvas;
    director.paint(canvas);
  }
  EXPECT_EQ(Animation::of(""), nullptr);
  EXPECT_EQ(std::ranges::count_if(lines.all, [](const std::string& line) { return line.starts_with("animations/broken.json:2: "); }), 1);
}

// The art that comes with the client: nothing is missing, whatever is played.
TEST(AnimationTable, IsComplete) {
  const Lines lines;
  const Json table = Json::parse(Files::read("animations/table.json").value_or(""));
  ASSERT_GT(table.size(), 80);
  for (const std::string& name : table.fields())
    if (!name.starts_with("motion/")) Animation::of(name)->play();
  const std::pair<const char*, std::vector<const char*>> known[] = {
      {"qibing", {"stand", "walk", "run", "attack", "hit", "die", "cheer"}},
      {"moushi-2", {"stand", "walk", "run", "attack", "hit", "die", "cheer"}},
      {"hubaoqi-2+old", {"stand-2", "stand-3", "walk", "run", "attack", "hit", "die", "cheer"}},
      {"city_player_avatar_01", {"city_wei_lv1", "city_wu_lv6"}},
      {"city_player_40", {"city_wei_lv1", "city_wu_lv6"}},
      {"city_npc_jz", {"npc_11_ying_npc", "npc_11_ying2_wei", "npc_22_jun_shu", "city_npc2210", "city_npc2211_wu", "city_npc331", "city_npc331_wei"}},
      {"chengnei_changqiangbing", {"left_walk_single", "up_idle"}},
      {"world_marchflag", {"wei_mf_lr"}},
      {"selected", {"upper_right", "upper_left", "lower_right", "lower_left"}},
  };
  for (const auto& [name, movements] : known)
    for (const char* movement : movements) Animation::of(name)->play(movement);
  EXPECT_TRUE(lines.all.empty()) << lines.all.front();
}
}  // namespace
