/*
 * Drives buttons, check boxes, sliders, bars and images the way a finger or a program would, and
 * checks what their handlers hear and what is drawn. `put` lays a widget into the scene of a
 * running Director; `press`, `move` and `lift` each run an update, so the handlers have answered
 * before the next step. What they heard gathers in `told`, which a test has to empty itself
 * between its checks.
 */
#include <gtest/gtest.h>

#include <limits>

#include "engine/director.h"
#include "engine/draw/canvas.h"
#include "engine/ui/button.h"
#include "engine/ui/check_box.h"
#include "engine/ui/panel.h"
#include "engine/ui/slider.h"

namespace {

struct Widgets : testing::Test {
  Director program;
  NodePtr scene = make();
  std::string told;                                        // what the handlers heard

  Widgets() {
    const uint32_t dot = 0xffffffff;
    pictures::made("test/dot", 1, 1, &dot);
    program.run(scene);
  }
  template <class T> std::shared_ptr<T> put(const std::shared_ptr<T>& widget, Size size = {100, 100}) {
    // With the anchor in the corner a widget of the usual size covers 0 to 100 both ways, so {50,
    // 50} hits its middle. Later widgets lie above earlier ones.
    widget->setAnchor({0, 0});
    widget->setSize(size);
    scene->add(widget);
    return widget;
  }
  void press(Point at) { program.touches.press(1, at), program.update(); }
  void move(Point to) { program.touches.move(1, to), program.update(); }
  void lift() { program.touches.lift(1), program.update(); }
};

TEST_F(Widgets, ButtonAnswersOnlyWhileEnabled) {
  // Lies under the button and would write "below " if a press fell through a disabled one.
  const auto below = put(make<Panel>());
  below->setTouchable(true);
  below->onTap([this] { told += "below "; });
  const auto button = put(make<Button>("test/dot", "OK"));
  button->onTap([this] { told += "tap "; });
  button->onTouch([this](Phase phase, const Finger&) { told += phase == Phase::Cancelled ? "cancelled " : ""; });

  press({50, 50}), lift();
  EXPECT_EQ(std::exchange(told, ""), "tap ");
  button->setEnabled(false);
  press({50, 50}), lift();
  EXPECT_EQ(told, "");                                     // swallowed, without an answer
  button->setEnabled(true);
  press({50, 50});
  // Disabling cancels the press at once, and enabling again does not revive it: the lift brings no
  // tap.
  button->setEnabled(false);
  button->setEnabled(true);                                // the old press stays over
  lift();
  EXPECT_EQ(std::exchange(told, ""), "cancelled ");

  button->onTap([this, &button] { button->setEnabled(false), told += "once "; });
  press({50, 50}), lift();
  EXPECT_EQ(std::exchange(told, ""), "once ");
  const NodePtr twin = button->copy();
  button->remove();
  scene->add(twin);
  // The last tap left the original disabled. The copy is enabled first, or its silence would prove
  // nothing about handlers.
  dynamic_cast<Button&>(*twin).setEnabled(true);
  press({50, 50}), lift();
  EXPECT_EQ(told, "");                                     // a copy has no handlers
  EXPECT_EQ(dynamic_cast<Button&>(*twin).title(), "OK");
}

TEST_F(Widgets, APressedButtonShowsDarker) {
  put(make<Button>("test/dot"));
  Canvas canvas;
  program.paint(canvas);
  // A copy, because the same canvas is painted again below.
  const std::vector<Vertex> before = canvas.vertices();
  press({50, 50});
  program.paint(canvas);
  ASSERT_EQ(canvas.vertices().size(), before.size());
  EXPECT_LT(canvas.vertices()[0].red, before[0].red);
}

TEST_F(Widgets, OnlyFingersRaiseEvents) {
  const auto box = put(make<CheckBox>("test/dot", "test/dot"));
  box->onTick([&](bool on) {
    told += on ? "on " : "off ";
    box->setTicked(false);                                 // refused
  });
  // Set by the program, so the handler stays silent. The first press then unticks ("off "), the
  // second ticks ("on ") and is refused, which leaves the box unticked.
  box->setTicked(true);
  EXPECT_EQ(told, "");
  press({50, 50}), lift();
  press({50, 50}), lift();
  EXPECT_EQ(std::exchange(told, ""), "off on ");
  EXPECT_FALSE(box->ticked());
  box->remove();

  const auto slider = put(make<Slider>("test/dot"), {200, 60});
  slider->onSlide([&](double percent) {
    told += fmt::format("{} ", percent);
    slider->setPercent(std::round(percent / 50) * 50);     // snaps
  });
  slider->onRelease([&] { told += "released"; });
  slider->setPercent(20);
  // 60 of 200 points are 30 percent. The handler hears that raw 30 and snaps the slider to 50,
  // which raises no further event. The move far outside still counts and stops at 100.
  press({60, 30}), move({400, 500}), lift();
  EXPECT_EQ(told, "30 100 released");
}

TEST_F(Widgets, BarKeepsItsPercentInBounds) {
  LoadingBar bar;
  // Values outside 0 to 100 go to the nearer end, and one that is not a number becomes 0. 33.3
  // must come back exactly, so it has to be kept as a double.
  for (const auto [set, kept] : {std::pair{33.3, 33.3}, {-1.0, 0.0}, {250.0, 100.0}, {std::numeric_limits<double>::quiet_NaN(), 0.0}}) {
    bar.setPercent(set);
    EXPECT_EQ(bar.percent(), kept);
  }
}

TEST_F(Widgets, SettingTheSameCostsNothing) {
  const auto panel = put(make<Panel>());
  const auto bar = put(make<LoadingBar>("test/dot"));
  const auto button = put(make<Button>("test/dot", "OK"));
  const auto image = put(make<Image>("test/dot"));
  Canvas canvas;
  // The second round sets the same values again and must ask for no drawing. The update and paint
  // at the end of the first have met its request by then.
  for (const bool first : {true, false}) {
    panel->setGround({1, 2, 3}, 100);
    bar->setPercent(50);
    bar->setRim(2);
    button->setTitle("Go");
    button->setEnabled(false);
    image->setPicture("test/dot");
    image->setCentre({0, 0, 1, 1});
    image->setMirrored(true, false);
    EXPECT_EQ(program.needsDrawing(), first);
    program.update();
    program.paint(canvas);
  }
}

TEST_F(Widgets, ImageTakesItsPicturesSizeUnlessItKeepsItsOwn) {
  const uint32_t pixels[6] = {};
  pictures::made("test/wide", 3, 2, pixels);
  Image image("test/dot");
  image.setPicture("test/wide");
  EXPECT_EQ(image.size(), (Size{3, 2}));
  // From here on a new picture leaves the size alone: the dot is 1 by 1, yet the image stays 3 by
  // 2.
  image.setKeepsSize(true);
  image.setPicture("test/dot");
  EXPECT_EQ(image.size(), (Size{3, 2}));
}

}  // namespace
