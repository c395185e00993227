// Fingers that do more than tap, and the usual movements.
#include "engine/ui/button.h"
#include "engine/ui/loading_bar.h"
#include "engine/ui/rich_text.h"
#include "engine/ui/scroll_view.h"
#include "game/ui/actions.h"
#include "game/ui/effects.h"
#include "game/ui/touch.h"
#include "tests/stage.h"

namespace {

// Widgets are put into the running scene by name, and press, drag and tap find them again by that
// name. What the callbacks tell is gathered in one text, a sign for each event, so a single
// comparison checks which events came, how often and in what order.
class Gestures : public Stage {
 protected:
  // With the anchor at zero the position is a corner of the node, so {100, 100} with the size
  // {100, 100} covers 100 to 200 both ways. Touches given as bare points further down rely on
  // this.
  template <class T = Image> Widget put(const char* name, Point at, Size size) {
    const auto node = make<T>();
    node->setName(name);
    node->setAnchor({});
    node->setPosition(at);
    node->setSize(size);
    running.scene()->add(node);
    return Widget(node);
  }
  std::string log;
  // The sign is copied, but the log is reached through the fixture, so the callback must not
  // outlive the test.
  Fn note(char sign) {
    return [this, sign] { log += sign; };
  }
};

TEST_F(Gestures, APressIsShortOrLong) {
  // The last argument is the limit in seconds between the two callbacks: 0.9 is still short, 1.1
  // is long. A press of 3 seconds gives a single L, and the lift after it adds no s.
  onPress(put("button", {100, 100}, {100, 100}), note('s'), note('L'), 1);
  const std::pair<double, const char*> cases[] = {{0.5, "s"}, {0.9, "s"}, {1.1, "L"}, {3, "L"}};
  for (const auto& [seconds, heard] : cases) {
    log.clear();
    press("button");
    pass(seconds);
    lift();
    EXPECT_EQ(log, heard) << seconds;
  }
  log.clear();
  // A finger that leaves the button gives neither callback, however long it is waited for.
  drag("button", {300, 0});
  pass(2);
  EXPECT_EQ(log, "");
}

TEST_F(Gestures, AnotherPartIsLargerWhileTheFingerIsThere) {
  // The light starts at 2 and not at 1, which shows that the growth is a factor on its own scale,
  // 2 * 1.1 = 2.2, and that the lift brings back 2.
  const Widget light = put("light", {300, 100}, {100, 100}).scale(2);
  onTapGrowing(put("button", {100, 100}, {100, 100}), light, note('t'));
  const auto scale = [&] { return light.node()->scale().x; };
  press("button");
  EXPECT_FLOAT_EQ(scale(), 2.2f);
  lift();
  EXPECT_EQ(log, "t");
  EXPECT_FLOAT_EQ(scale(), 2);
  // Leaving the button must undo the growth as a lift does, but without the tap.
  drag("button", {300, 0});
  EXPECT_FLOAT_EQ(scale(), 2);
  EXPECT_EQ(log, "t");
}

TEST_F(Gestures, HoldingRepeatsFasterAndFaster) {
  const Widget button = put("button", {100, 100}, {100, 100});
  put("other", {300, 100}, {100, 100}).onTap(note('o'));
  // The first call comes with the press and the next after one second. Each wait is then 0.7 of
  // the one before: 1, 0.7, 0.49, 0.343 and 0.24 seconds. The last callback tells that the holding
  // is over.
  onHold(button, note('+'), 0.7, note('.'));
  press("button");
  EXPECT_EQ(log, "+");
  pass(0.9);
  EXPECT_EQ(log, "+");
  pass(1.9);                                               // at 1, 1.7, 2.19, 2.53 and 2.77 seconds
  EXPECT_EQ(log, "++++++");
  // A second finger taps another widget while the first still holds; that tap must not be heard.
  running.touches.press(2, {350, 150});
  running.touches.lift(2);
  pass(0.1);
  lift();
  EXPECT_EQ(log.find('o'), log.npos);
  // The closing sign is still the last one after two more seconds, so no repeat outlives the lift.
  pass(2);
  EXPECT_EQ(log.back(), '.');

  press("button");
  // Hiding the button ends the hold without a lift: one + from the press, one closing sign, and no
  // repeats in five seconds. The other widget must then take taps again.
  button.hide();                                           // what it did may have ended the dialog
  pass(5);
  EXPECT_TRUE(log.ends_with(".+."));
  tap("other");
  EXPECT_EQ(log.back(), 'o');
}

TEST_F(Gestures, WhoStaysIsCountedOrServedAgain) {
  const Widget button = put("button", {100, 100}, {100, 100});
  const auto hold = [&](double seconds) {
    log.clear();
    press("button");
    pass(seconds);
    lift();
    // What a callback tells shortly after the lift still belongs to this hold.
    pass(0.1);
    return log;
  };
  // Unlike onHold, nothing is told at the press, because it may still become a tap. Before one
  // second has passed the lift counts as the tap, after it the repeats have begun and no tap
  // follows.
  onTapOrHold(button, note('t'), note('+'), 0.7, note('.'));
  EXPECT_EQ(hold(0.9), "t");
  EXPECT_EQ(hold(1.8), "++.");                             // at 1 and 1.7 seconds
  // This takes the place of the handlers set before on the same button, so neither t nor + appears
  // again. The count starts late: with steps of 0.2 seconds, 0.4 seconds still give 0 and one
  // second gives 3.
  onCount(button, 0.2, [this](int count) { log += std::to_string(count); }, [this](int count) { log += fmt::format("={}", count); });
  EXPECT_EQ(hold(0.4), "=0");
  EXPECT_EQ(hold(1), "123=3");
}

TEST_F(Gestures, OnlyAFarPullLoadsMore) {
  const Widget list = put<ScrollView>("list", {0, 100}, {300, 400});
  list.as<ScrollView>()->setContentSize({300, 1000});
  // The first callback belongs to the pull of -900 and the second to the one of 900. A pull of
  // -150 is too short for either.
  onPull(list, note('a'), note('b'));
  drag("list", {0, -150});
  pass(1);
  EXPECT_EQ(log, "");
  drag("list", {0, -900});
  pass(1);
  EXPECT_EQ(log, "a");
  list.as<ScrollView>()->jumpTo({0, 100});
  drag("list", {0, 900});
  EXPECT_EQ(log, "ab");
}

TEST_F(Gestures, TextsAndPlainNodesAreTappedToo) {
  put<Label>("label", {100, 100}, {100, 40}).text("text").onTap(note('l'));
  put<RichText>("rich", {100, 200}, {100, 40}).onTap(note('r'));
  // A second onTap replaces the first, so x never reaches the log.
  const Widget plain = put<Node>("plain", {100, 300}, {100, 100}).onTap(note('x')).onTap(note('p'));
  const auto inner = make<Button>();
  inner->setName("inner");
  inner->setSize({40, 40});
  plain.add(inner);
  // A tap on the child is heard by the child alone; its parent, which listens too, adds no second
  // p.
  Widget(inner).onTap(note('i'));
  for (const char* const name : {"label", "rich", "plain", "inner"}) tap(name);
  // The disabled node is tapped once more, and the log must not grow.
  plain.enable(false);
  tap("plain");
  EXPECT_EQ(log, "lrpi");
}

TEST_F(Gestures, APictureIsTappedWhereItIsPainted) {
  put("below", {100, 100}, {200, 200}).onTap(note('b'));
  const Widget emblem = put("emblem", {100, 100}, {200, 200});
  emblem.as<Image>()->setKeepsSize(true);
  emblem.picture("look/round-gold.png");
  onTapOfPicture(emblem, note('e'));
  // Both points lie inside the emblem's rectangle, which is on top. At 104 the round picture is
  // clear, so the touch goes through to the widget below; at 200 it is painted.
  for (const float at : {104.f, 200.f}) {                  // in its corner, in its middle
    running.touches.press(1, {at, at});
    running.touches.lift(1);
    pass(0.1);
  }
  drag("emblem", {80, 0});
  EXPECT_EQ(log, "be");
}

TEST_F(Gestures, MovementsEndWhereTheyShould) {
  const Widget layer = put("layer", {30, 40}, {300, 300});
  for (int i = 0; i < 4; ++i) layer.add(make());
  Actions::listFadeInItem(layer);
  pass(0.35);
  EXPECT_GT(layer.node()->children()[3]->opacity(), 0);
  EXPECT_LT(layer.node()->children()[3]->opacity(), 255);
  pass(0.2);
  EXPECT_EQ(layer.node()->children()[3]->opacity(), 255);

  // The place is looked at after each update, because a shaking layer may happen to be near its
  // home at the one moment a longer pass would end.
  const auto farthest = [&](double seconds) {
    float far = 0;
    for (double passed = 0; passed < seconds; passed += kUpdate) {
      pass(kUpdate);
      far = std::max(far, std::abs(layer.place().y - 40));
    }
    return far;
  };
  // The shake lasts 2 seconds and dwindles: more than 7 away from home in the first 0.7 seconds,
  // less than 3 from 1.5 seconds on.
  Shake::startShakeScreen(layer, 10, 2, 0.1);
  EXPECT_GT(farthest(0.7), 7);
  pass(0.8);
  EXPECT_LT(farthest(0.4), 3);
  // The new shake has to start from the layer's home and not from where the old one left it, or y
  // would not be exactly 40.
  Shake::startShakeScreen(layer, 10, 0.5, 0.1, Shake::Sideways);   // in the middle of a move
  pass(0.1);
  EXPECT_NE(layer.place().x, 30);
  EXPECT_EQ(layer.place().y, 40);
  Shake::startShakeScreen(layer, 10, 0.5, 0.1, Shake::Anywhere);
  pass(1);
  EXPECT_EQ(layer.place(), (Point{30, 40}));
  // Without a widget the scene itself shakes, and it must come back to zero as well.
  Shake::startShakeScreen({}, 10, 0.5, 0);
  pass(0.2);
  EXPECT_NE(running.scene()->position().y, 0);
  pass(0.5);
  EXPECT_EQ(running.scene()->position(), Point());

  Scope shown;
  const Widget grid(layer.node()->children()[0]);
  // The grid is hidden at once and shown when the scaling of 0.2 seconds is over.
  Actions::dialogAction(shown, layer, DIALOG_ACTION::SCALE, 0.2, {grid}, note('.'));
  EXPECT_FALSE(grid.shown());
  pass(0.3);
  EXPECT_TRUE(grid.shown());
  EXPECT_EQ(layer.node()->scale(), (Point{1, 1}));
  EXPECT_EQ(log, ".");
}

TEST_F(Gestures, WhatJumpsInComesToRestInItsPlace) {
  const Widget layer = put("layer", {30, 40}, {300, 300});
  for (int i = 0; i < 3; ++i) layer.add(make());
  const auto item = [&](size_t i) { return layer.node()->children()[i]; };
  // The items start one after another: after 0.06 seconds the first is nearly there while the
  // third is still clear.
  Actions::listJumpItem(layer, {{0, 200}, {50, 100}, {100, 0}});
  pass(0.06);
  EXPECT_GT(item(0)->position().y, 170);
  EXPECT_EQ(item(2)->opacity(), 0);
  pass(0.3);
  // No places are given here, so the items' present positions are the goal and they must be at
  // rest. Each is first set 30 lower, which puts the third at 0 - 30 = -30.
  Actions::listJumpItem2({Widget(item(0)), Widget(item(2))});
  EXPECT_EQ(item(2)->position(), (Point{100, -30}));
  pass(0.3);
  EXPECT_EQ(item(0)->position(), (Point{0, 200}));
  EXPECT_EQ(item(1)->position(), (Point{50, 100}));
  EXPECT_EQ(item(2)->position(), (Point{100, 0}));
  EXPECT_EQ(item(2)->opacity(), 255);

  Scope shown;
  Actions::Dialog_JumpIntoScreen(shown, layer, note('.'));
  EXPECT_EQ(layer.node()->scale(), Point{});
  // Both movements run on one node at the same time, one changing its scale and the other its
  // position.
  layer.node()->run(Actions::upAndDown(2, 0.2));
  pass(0.1);
  EXPECT_EQ(log, "");
  pass(0.1);
  EXPECT_NEAR(layer.place().y, 58, 0.1);
  pass(0.7);
  EXPECT_EQ(layer.place(), (Point{30, 40}));
  EXPECT_EQ(log, ".");
  // The layer ends 100 to the left, at 30 - 100 = -70.
  layer.node()->run(Actions::flashIn(100, 0.5));
  pass(0.1);
  EXPECT_LT(layer.place().x, -50);                         // most of the way at once
  pass(0.5);
  EXPECT_EQ(layer.place(), (Point{-70, 40}));
}

TEST_F(Gestures, ATextIsTypedSignBySign) {
  const auto text = make<RichText>(std::vector<TextRun>{{.text = "一二三"}});
  running.scene()->add(text);
  // At 10 signs a second they come at 0.1, 0.2 and 0.3 seconds, each with its number from 0. Signs
  // are counted, not bytes: each of these takes three bytes.
  text->type(10, [this](int sign) { log += std::to_string(sign); });
  text->type(100, [this](int) { log += '!'; });            // it types already
  pass(0.05);
  EXPECT_EQ(log, "");
  pass(0.2);
  EXPECT_EQ(log, "01");
  pass(0.3);
  EXPECT_EQ(log, "012");
  EXPECT_FALSE(text->types());
  text->type();
  text->addRun({.text = "四"});                             // a new text shows at once
  EXPECT_FALSE(text->types());
}

TEST_F(Gestures, ABarFillsOnceAndTellsItsWay) {
  const Widget bar = put<LoadingBar>("bar", {100, 100}, {200, 20});
  Scope shown;
  double heard = -1;
  const auto hear = [&](double percent) { heard = percent; };
  bar.percent(45.6);
  progressFromZero(shown, bar, 0.4, hear, note('z'));
  EXPECT_EQ(bar.as<LoadingBar>()->percent(), 0);
  pass(0.2);
  // The replaced movement must not report its end, so z never comes. The goal 50.4 ends as the
  // whole number 50.
  progressToPercent(shown, bar, 50.4, 0.4, hear, note('p'));   // takes the place of the first
  pass(1);
  EXPECT_EQ(bar.as<LoadingBar>()->percent(), 50);
  EXPECT_EQ(heard, 50);
  progressToPercent(shown, bar, 90, 0.4, hear, note('n'));
  // Ending the scope stops the movement where it is: no further percent is told, and n is not
  // heard.
  shown.end();                                             // it was closed
  pass(1);
  EXPECT_EQ(heard, 50);
  EXPECT_EQ(log, "p");
}

}  // namespace
