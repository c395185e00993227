#include <gtest/gtest.h>

#include "engine/action.h"
#include "engine/director.h"
#include "engine/log.h"
#include "engine/scheduler.h"

namespace {

struct Actions : testing::Test {
  Actions() { director.run(scene), scene->add(node); }
  void pass(int updates) {
    while (updates-- > 0) director.update();
  }
  void note(const char* what) { notes += what; }
  ActionPtr noting(const char* what) {
    return call([this, what] { note(what); });
  }

  Director director;
  NodePtr scene = make(), node = make();
  std::string notes;
};

// What a number of updates brings, whether it was started between two updates, by a timer or by another action.
TEST_F(Actions, TakeTheirExactTime) {
  const struct {
    const char* what;
    std::function<void(Node&, Fn)> start;
    int updates, calls;
  } cases[] = {
      {"thirty steps of 1/60 s", [](Node& n, Fn f) { n.every(1.0 / 60, f); }, 15, 30},
      {"the first repeat after one interval", [](Node& n, Fn f) { n.every(1, f); }, 29, 0},
      {"a repeat without interval", [](Node& n, Fn f) { n.every(0, f); }, 4, 4},
      {"a next-frame call", [](Node& n, Fn f) { n.after(0, f); }, 5, 1},
      {"a chain of short steps", [](Node& n, Fn f) { n.run(repeat(100, sequence(wait(0.01), call(f)))); }, 15, 50},
      {"the longest of several", [](Node& n, Fn f) { n.run(sequence(together(wait(0.1), wait(0.2), show()), wait(0.1), call(f))); }, 9, 1},
      {"not before the longest", [](Node& n, Fn f) { n.run(sequence(together(wait(0.1), wait(0.2), show()), wait(0.1), call(f))); }, 8, 0},
      {"a loop without length", [](Node& n, Fn f) { n.run(foreverSmooth(call(f))); }, 7, 7},
  };
  for (const auto& one : cases)
    for (const int from : {0, 1, 2}) {
      int calls = 0;
      const Fn start = [&] { one.start(*node, [&] { ++calls; }); };
      if (from == 0) start();
      if (from == 1) timers().after(0, start), pass(1);
      if (from == 2) node->run(call(start)), pass(1);
      const int early = calls;                             // an action may begin in the same update, a timer may not
      pass(one.updates);
      EXPECT_EQ(calls - early, one.calls) << one.what << ", started from " << from;
      node->stopActions();
    }
}

TEST_F(Actions, EndExactlyAndStartFromWhereTheNodeStands) {
  node->setPosition({100.1f, 7});
  node->run(repeat(1000, sequence(moveBy(0.05, {33.3f, 0}), moveBy(0.05, {-33.3f, 0}))));
  pass(2);
  EXPECT_GT(node->position().x, 120);
  pass(3000);
  EXPECT_FLOAT_EQ(node->position().x, 100.1f);

  node->setOpacity(40);
  node->run(sequence(together(fadeTo(1, 200), scaleTo(1, {2, 0.5f}), rotateTo(1, -720)), hide()));
  pass(15);
  EXPECT_EQ(node->opacity(), 120);
  EXPECT_FLOAT_EQ(node->rotation(), -360);
  EXPECT_TRUE(node->visible());
  pass(15);
  EXPECT_EQ(node->opacity(), 200);
  EXPECT_EQ(node->scale(), (Point{2, 0.5f}));
  EXPECT_FALSE(node->visible());
}

TEST_F(Actions, StoppedFromInsideTheRestDoesNotRun) {
  const struct {
    const char* what;
    std::function<void(Actions&)> inside;
    const char* notes;
  } cases[] = {
      {"stop all, then start another", [](Actions& t) { t.node->stopActions(), t.node->run(t.noting("new ")); }, "new "},
      {"stop from the parent", [](Actions& t) { t.scene->stopActionsBelow(); }, ""},
      {"remove, and come back", [](Actions& t) { t.node->remove(), t.scene->add(t.node); }, ""},
      {"detach", [](Actions& t) { t.node->detach(); }, ""},
      {"detach, and come back", [](Actions& t) { t.node->detach(), t.scene->add(t.node); }, "rest beside "},
      {"pause", [](Actions& t) { t.node->pauseActions(); }, ""},
      {"fail", [](Actions&) { throw std::runtime_error("expected"); }, "rest beside "},
  };
  Errors::setHandler([](auto, auto, auto) {});
  for (const auto& one : cases) {
    notes.clear();
    node->run(forever(sequence(together(sequence(call([&] { one.inside(*this); }), noting("rest "))), wait(10))));
    node->run(noting("beside "));
    pass(3);
    EXPECT_EQ(notes, one.notes) << one.what;
    node->remove(), scene->add(node);
  }
  Errors::setHandler(nullptr);
}

TEST_F(Actions, RestWhileDetachedAndGoOn) {
  node->after(0.1, [&] { note("timer "); });
  node->run(sequence(wait(0.1), noting("action ")));
  pass(2);
  node->detach();
  pass(30);
  EXPECT_EQ(notes, "");
  scene->add(node);
  pass(1);
  EXPECT_EQ(notes, "timer action ");

  const NodePtr held = make();                             // started while the screen is built
  held->run(noting("built "));
  pass(2);
  scene->add(held);
  pass(1);
  EXPECT_EQ(notes, "timer action built ");
}

TEST_F(Actions, LiveUntilTheirCallHasReturned) {
  const std::weak_ptr<Node> weak = node;
  auto witness = std::make_shared<int>(7);
  node->run(call([this, witness, &weak] {
    std::exchange(node, nullptr)->remove();
    note(*witness == 7 && !weak.expired() ? "alive" : "dead");
  }));
  pass(1);
  EXPECT_EQ(notes, "alive");
  EXPECT_TRUE(weak.expired());
  EXPECT_EQ(witness.use_count(), 1);
}

// Calls that belong to no node.
TEST_F(Actions, TimersBearEverythingFromInside) {
  Scheduler& timers = ::timers();
  TimerId own = 0, other = 0;
  own = timers.every(0, [&] { note("own "), timers.cancel(own), timers.cancel(own), timers.cancel(other); });
  other = timers.every(0, [&] { note("cancelled "); });
  timers.after(0, [&] { note("first "), timers.after(0, [&] { note("later "); }); });
  pass(1);
  EXPECT_EQ(notes, "own first ");
  pass(1);
  EXPECT_EQ(notes, "own first later ");
  pass(2);
  timers.cancel(own);
  timers.cancel(0);
  EXPECT_TRUE(timers.idle());

  const auto cancels = [&](TimerId id) { return std::shared_ptr<void>(nullptr, [&, id](void*) { timers.cancel(id); }); };
  const TimerId kept = timers.every(1, [] {}), keeper = timers.every(1, [token = cancels(kept)] {});
  timers.cancel(keeper);                                   // what it held takes the other with it
  EXPECT_TRUE(timers.idle());

  int calls = 0;
  timers.every(1.0 / 60, [&] { ++calls; });
  pass(15);
  EXPECT_EQ(calls, 30);
  calls = 0;
  EXPECT_EQ(director.advance(3600), 3);                    // the machine slept
  EXPECT_EQ(calls, 6);
  EXPECT_EQ(director.advance(kUpdate / 2), 0);
}

}  // namespace
