/*
 * Checks in which order touches reach stacked nodes and how a press lives on until it ends.
 * Presses, moves and lifts go into `touches` and wait there for a `director.update()`, in which
 * the handlers append to `notes`. `seen()` runs such an update, hands the string over and empties
 * it. An expected string therefore lists, in order, who was told what since the last call:
 * "button+ button- " is a button that saw a press and its lift.
 */
#include <gtest/gtest.h>

#include "engine/control.h"
#include "engine/director.h"
#include "engine/touch.h"

namespace {

struct Box : Control {
  explicit Box(Rect at) { setPosition({at.x, at.y}), setSize({at.width, at.height}), setTouchable(true); }
};

// A tip over a panel with a button, over a map with a building. Each notes what reaches it.
struct Touching : testing::Test {
  Touching() {
    // Added from the bottom up: a later child lies above an earlier one and is asked first.
    for (const NodePtr& node : std::initializer_list<NodePtr>{map, panel, tip}) scene->add(node);
    map->add(building), panel->add(button);
    director.run(scene);
    noting(*panel, "panel"), noting(*button, "button");
    listening(*building, "building", [this](Point at) { return building->covers(at); }, false);
    listening(*map, "map", [](Point) { return true; }, true);
  }
  void noting(Control& control, std::string name) {
    control.onTouch([this, name](Phase phase, const Finger& finger) { note(name, phase, finger); });
  }
  void listening(Node& node, std::string name, std::function<bool(Point)> mine, bool swallow) {
    const auto as = [this, name](Phase phase) { return [this, name, phase](const Finger& finger) { note(name, phase, finger); }; };
    // `mine` decides whether the touch is taken. A refused one leaves no note, and its moves and
    // lift are not told either.
    node.listen({.began = [=, this](const Finger& finger) { return mine(finger.at) && (note(name, Phase::Began, finger), true); },
                 .moved = as(Phase::Moved),
                 .ended = as(Phase::Ended),
                 .cancelled = as(Phase::Cancelled),
                 .swallow = swallow});
  }
  // A move carries its step, as in "button~10,0 ". The number of the phase picks the mark, so the
  // marks must stand in the order of Phase.
  void note(const std::string& name, Phase phase, const Finger& finger) {
    static constexpr const char* kPhases[] = {"+", "~", "-", "x"};
    notes += name + kPhases[static_cast<int>(phase)];
    if (phase == Phase::Moved) notes += fmt::format("{},{}", finger.step.x, finger.step.y);
    notes += ' ';
  }
  // The comma runs the update first, so the handlers have written before the notes are taken.
  std::string seen() { return director.update(), std::exchange(notes, {}); }
  std::string tap(Point at) { return director.touches.press(1, at), director.touches.lift(1), seen(); }

  Director director;
  NodePtr scene = make(), map = make(), building = make<Box>(Rect{100, 100, 100, 100}), tip = make();
  std::shared_ptr<Box> panel = make<Box>(Rect{0, 500, 750, 300}), button = make<Box>(Rect{100, 100, 100, 60});
  std::string notes;
  Touches& touches = director.touches;
};

TEST_F(Touching, GoFromTheTopmostDownwards) {
  // Switches off the building as a control but not its listener, which lets the touch through to
  // the map.
  static_cast<Box&>(*building).setTouchable(false);
  EXPECT_EQ(tap({150, 150}), "building+ map+ building- map- ");
  EXPECT_EQ(tap({150, 620}), "button+ button- ");
  EXPECT_EQ(tap({10, 510}), "panel+ panel- ");
  button->setSwallow(false);
  EXPECT_EQ(tap({150, 620}), "button+ panel+ button- panel- ");
  panel->setTouchable(false);
  EXPECT_EQ(tap({10, 510}), "map+ map- ");

  building->setVisible(false);                             // its own listener works on, a hidden screen's does not
  EXPECT_EQ(tap({150, 150}), "building+ map+ building- map- ");
  // A node's own hiding does not stop its listener, but a hidden parent does: the map still hears,
  // its building falls silent.
  map->setVisible(false);
  EXPECT_EQ(tap({150, 150}), "map+ map- ");
  scene->setVisible(false);
  EXPECT_EQ(tap({150, 150}), "");
}

TEST_F(Touching, ClosedByTheTouchThatItLetsThrough) {
  // Removes its own node while the touch is being handed out and returns false, so the button
  // beneath must still get this same press.
  tip->listen({.began = [this](const Finger&) { return tip->remove(), notes += "closed ", false; }});
  EXPECT_EQ(tap({150, 620}), "closed button+ button- ");
  EXPECT_EQ(tap({150, 620}), "button+ button- ");
}

TEST_F(Touching, AMapTakesOverWhatIsDraggedOnIt) {
  building->setVisible(false);
  const auto sign = make<Box>(Rect{300, 300, 60, 60});
  noting(*sign, "sign");
  map->add(sign);
  map->listen({.began = [this](const Finger&) { return notes += "taken ", true; },
               .moved = [this](const Finger& finger) { notes += fmt::format("pan{} ", finger.step.x); },
               .takesOver = true});
  EXPECT_EQ(tap({330, 330}), "sign+ sign- ");
  touches.press(1, {330, 330});
  // Steps of 5, 10 and 5 points, with an update for each. The first leaves the finger with the
  // sign; the second, 15 points from the start, is still told to the sign before it is cancelled.
  // The map then gets the last 5.
  for (const float x : {335.f, 345.f, 350.f}) touches.move(1, {x, 330}), director.update();
  touches.lift(1);
  EXPECT_EQ(seen(), "sign+ sign~5,0 sign~10,0 signx taken pan5 ");
}

TEST_F(Touching, AFingerIsGatheredAndKeptUntilItLifts) {
  touches.press(1, {150, 620});
  EXPECT_EQ(seen(), "button+ ");
  // Ten moves of one point before a single update arrive as one step of 10.
  for (float x = 151; x <= 160; ++x) touches.move(1, {x, 620});
  EXPECT_EQ(seen(), "button~10,0 ");
  scene->add(make<Box>(Rect{0, 0, 750, 1334}));            // a shield over its own pressed button
  // The finger belongs to the button since its press, so the shield does not cut off its moves.
  // The lift out here comes as a cancel.
  touches.move(1, {160, 1000});
  EXPECT_EQ(seen(), "button~0,380 ");
  touches.lift(1);
  EXPECT_EQ(seen(), "buttonx ");
  EXPECT_EQ(tap({150, 620}), "");
}

TEST_F(Touching, EveryPressEndsOnce) {
  const struct {
    const char* what;
    std::function<void(Touching&)> during;
    const char* notes;
  } cases[] = {
      {"hidden", [](Touching& t) { t.panel->setVisible(false); }, "buttonx "},
      {"switched off", [](Touching& t) { t.button->setTouchable(false); }, "buttonx "},
      {"gone", [](Touching& t) { t.button->remove(); }, "buttonx "},
      {"taken by the system", [](Touching& t) { t.touches.cancel(1); }, "buttonx "},
      {"pressed again without a lift", [](Touching& t) { t.touches.press(1, {10, 510}); }, "buttonx panel+ "},
      {"a second finger", [](Touching& t) { t.touches.press(2, {150, 620}), t.touches.lift(2); }, ""},
      {"moved to another parent", [](Touching& t) { t.scene->add(t.button); }, ""},
      {"logout", [](Touching& t) { t.touches.drop(); }, ""},
  };
  // Each case starts with a finger held on the button, makes one change and compares what the
  // button and panel are told of it.
  for (const auto& one : cases) {
    touches.press(1, {150, 620});
    EXPECT_EQ(seen(), "button+ ") << one.what;
    one.during(*this);
    EXPECT_EQ(seen(), one.notes) << one.what;
    // Forgets the fingers without telling the nodes, so the next case can press finger 1 afresh.
    // Then the nodes are put back as they were.
    touches.drop();
    panel->setVisible(true), button->setTouchable(true), panel->add(button);
  }
}

TEST_F(Touching, HandlersMayReplaceAndRemoveThemselves) {
  std::weak_ptr<Control> weak = button;
  auto witness = std::make_shared<std::string>("alive ");
  // The handler clears itself, drops the finger that called it and gives up the fixture's pointer
  // to the button, then still reads its captured `witness`. The caller has to keep the running
  // handler alive until it returns.
  button->onTap([this, witness] {
    button->onTap({});
    touches.drop();
    std::exchange(button, nullptr)->remove();
    notes += *witness;
  });
  EXPECT_EQ(tap({150, 620}), "button+ button- alive ");
  EXPECT_TRUE(weak.expired());
  EXPECT_EQ(witness.use_count(), 1);
}

TEST_F(Touching, AFingerThrowsAtTheSpeedOfItsLastMoments) {
  float speed = 0;
  tip->listen({.began = [](const Finger&) { return true; }, .ended = [&](const Finger& finger) { speed = finger.speed.x; }});
  const struct {
    const char* what;
    std::vector<float> steps;                              // points in each update
    // In points a second: steps of 10 give 300, so an update counts as a thirtieth of a second.
    // "turned back" gives -300, so the steps of 40 before the last three no longer count.
    float least, most;
  } cases[] = {{"thrown", {10, 10, 10, 10}, 300, 300},
               {"flicked within one update", {30}, 900, 900},
               {"let go a moment after the last step", {10, 10, 10, 10, 0}, 150, 300},
               {"held still", {10, 10, 10, 10, 0, 0, 0}, 0, 0},
               {"turned back", {40, 40, 40, -10, -10, -10}, -300, -300}};
  for (const auto& [what, steps, least, most] : cases) {
    Point at{100, 400};
    touches.press(1, at);
    for (const float step : steps) {
      // Updating before each move gives every step an update of its own; the last one shares its
      // update with the lift.
      director.update();
      touches.move(1, at = at + Point{step, 0});
    }
    touches.lift(1);
    director.update();
    EXPECT_GE(speed, least - 0.1) << what;
    EXPECT_LE(speed, most + 0.1) << what;
  }
}

TEST_F(Touching, TwoFingersArriveTogether) {
  map->listen({.together = [this](const auto& changed, const auto& down) {
    notes += fmt::format("{}/{}", changed.size(), down.size());
    if (down.size() == 2) notes += fmt::format("={}", std::abs(down[1].at.x - down[0].at.x));
    notes += ' ';
  }});
  panel->setVisible(false);
  button->setVisible(false);
  touches.press(1, {200, 400}), touches.press(2, {300, 400});
  EXPECT_EQ(seen(), "map+ map+ 2/2=100 ");
  // Finger 1 goes from 200 to 190 to 150, told as one step of -50. With the other at 310 the
  // distance is 160.
  touches.move(1, {190, 400}), touches.move(2, {310, 400}), touches.move(1, {150, 400});
  EXPECT_EQ(seen(), "map~-50,0 map~10,0 2/2=160 ");
  touches.lift(1);
  EXPECT_EQ(seen(), "map- 1/1 ");
  EXPECT_EQ(seen(), "");
  // Finger 2 still rests on the map and has to go before the wheel is tried.
  touches.drop();
  for (const Point at : {Point{200, 400}, Point{150, 150}}) {   // a mouse can't pinch; also where a building stands
    // One turn plays a whole pinch in a single update: two fingers 400 apart, then 440, a tenth
    // more, then none. The listeners for single fingers hear nothing of it.
    touches.wheel(at, 1);
    EXPECT_EQ(seen(), "2/2=400 2/2=440 2/0 ");
  }
  panel->setVisible(true);
  touches.wheel({200, 600}, 1);
  EXPECT_EQ(seen(), "");
}

}  // namespace
