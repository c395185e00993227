#include <gtest/gtest.h>

#include "engine/action.h"
#include "engine/director.h"
#include "engine/ui/list_view.h"
#include "game/core/scope.h"

namespace {

struct Button : Control {
  explicit Button(Point at) { setPosition(at), setSize({100, 100}), setTouchable(true); }
};

// From a tap in a dialog, while a list glides, an animation runs and another finger is down.
// The login's scene and timers live, the old ones are silent, and what is kept across works again.
TEST(Logout, FromInsideATap) {
  Director director;
  Scope session;
  std::string notes;
  const auto note = [&](const char* what) { return [&notes, what] { notes += what; }; };
  const NodePtr city = make(), dialog = make(), tip = make<Button>(Point{600, 0});
  const auto list = make<ListView>();
  std::weak_ptr<Control> pressed;
  {
    const auto button = make<Button>(Point{0, 0}), other = make<Button>(Point{200, 0});
    pressed = button;
    dialog->add(button), dialog->add(other), city->add(dialog), city->add(list), city->add(tip);
    static_cast<Control&>(*tip).onTap(note("tip "));
    other->onTouch([&](Phase phase, const Finger&) { notes += phase == Phase::Began ? "down " : "wrong "; });
    button->onTap([&, witness = std::make_shared<int>(1)] {
      session.end();
      director.touches.drop();
      city->stopActionsBelow();
      dialog->remove(), dialog->removeChildren();
      const NodePtr login = make();
      director.run(login);
      session.after(0, note("login "));
      login->run(call(note("picture ")));
      notes += *witness == 1 ? "out " : "wrong ";
    });
  }
  list->setPosition({0, 500}), list->setSize({300, 300});
  for (int i = 0; i < 50; ++i) list->add(make<Button>(Point{}));
  director.run(city);
  list->scrollTo({0, 100}, 1);
  session.every(0, note("old "));
  tip->every(0, note("old "));
  dialog->run(forever(call(note("old "))));
  director.touches.press(2, {250, 50});
  director.update();
  notes.clear();
  session.end(), session.every(1.0 / 30, note("old "));
  director.touches.press(1, {50, 50}), director.touches.lift(1), director.touches.lift(2);
  director.update();
  EXPECT_EQ(notes, "out picture ");
  EXPECT_TRUE(pressed.expired());
  for (int i = 0; i < 5; ++i) director.update();
  EXPECT_EQ(std::exchange(notes, {}), "out picture login ");

  director.run(city);                                      // the next session shows the kept ones again
  tip->after(0, note("timer "));
  director.touches.press(1, {650, 50}), director.touches.lift(1);
  director.update();
  EXPECT_EQ(notes, "tip timer ");
  list->jumpTo({0, 100});
  EXPECT_EQ(list->percent().y, 100);
}

}  // namespace
