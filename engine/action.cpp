/*
 * Moves nodes on over time and builds the actions and curves that callers ask for. Node::run()
 * puts an action on the node's list; NodeActions::step() starts it at its first step and goes on
 * stepping it until it returns something other than kGoesOn. Sequence, Together and Loop do the
 * same with the parts they hold, so start() has to come before step() at each level. A callback
 * may stop, pause or detach the node in the middle of a step, which is why these three ask
 * NodeActions::halted() before they go on.
 */
#include "engine/action.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <utility>

#include "engine/log.h"

namespace {

constexpr double kRounding = 1e-9;                         // thirty steps of 1/60 s are half a second
constexpr double kNoLength = 1e-4;                         // a round this short would only be repeated for its own sake

// Runs a part from 0 to 1 in its time. What it changes is settled when it starts, from the state the node is in then.
class Change final : public Action {
 public:
  using Show = std::function<void(Node&, float part)>;
  Change(double seconds, Easing curve, std::function<Show(const Node&)> begin) : length(seconds), easing(curve), prepare(std::move(begin)) {}
  void start(Node& node) override {
    elapsed = 0;
    // Asked anew at each start, so a round of a loop begins from where the last one left the node.
    show = prepare(node);
  }
  double step(Node& node, double seconds) override {
    elapsed += seconds;
    // A length of 0 has ended at its first step, even with 0 seconds, so the division below is
    // never made with it. The end shows exactly 1, whatever the curve would give there.
    const bool ended = elapsed >= length - kRounding;
    show(node, ended ? 1 : easing(static_cast<float>(elapsed / length)));
    return ended ? std::max(0.0, elapsed - length) : kGoesOn;
  }

 private:
  double length, elapsed = 0;
  Easing easing;
  std::function<Show(const Node&)> prepare;
  Show show;
};

ActionPtr change(double seconds, Easing easing, std::function<Change::Show(const Node&)> begin) {
  return std::make_unique<Change>(seconds, easing, std::move(begin));
}

Change::Show moving(Point from, Point to) {
  return [from, to](Node& node, float part) { node.setPosition({std::lerp(from.x, to.x, part), std::lerp(from.y, to.y, part)}); };
}
Change::Show scaling(Point from, Point to) {
  return [from, to](Node& node, float part) { node.setScale({std::lerp(from.x, to.x, part), std::lerp(from.y, to.y, part)}); };
}
Change::Show turning(float from, float to) {
  return [from, to](Node& node, float part) { node.setRotation(std::lerp(from, to, part)); };
}

class Call final : public Action {
 public:
  explicit Call(std::function<void(Node&)> what) : call(std::move(what)) {}
  double step(Node& node, double seconds) override {
    Errors::guarded("action", [&] { call(node); });
    return seconds;
  }

 private:
  std::function<void(Node&)> call;
};

class EachUpdate final : public Action {
 public:
  explicit EachUpdate(std::function<bool(Node&, double)> what) : call(std::move(what)) {}
  double step(Node& node, double seconds) override {
    // NodeActions::step() passes 0 in the round an action was born in, so the first call waits
    // until time has passed.
    if (seconds <= 0) return kGoesOn;
    bool goesOn = true;
    Errors::guarded("action", [&] { goesOn = call(node, seconds); });
    return goesOn ? kGoesOn : 0;
  }

 private:
  std::function<bool(Node&, double)> call;
};

// Node::every() and Node::after(): call n is due at start + n × interval, and never in the update that asked for it.
class Timer final : public Action {
 public:
  Timer(double seconds, bool again, Fn what) : interval(std::max(0.0, seconds)), repeats(again), call(std::move(what)) {}
  double step(Node& node, double seconds) override {
    if (seconds <= 0) return kGoesOn;
    elapsed += seconds;
    // Counted from the start and not from the last call, so lateness does not add up: with an
    // interval of 0.1 an update of 0.25 s makes calls 1 and 2, and call 3 is due at 0.3.
    while (elapsed >= static_cast<double>(calls + 1) * interval - kRounding) {
      ++calls;
      Errors::guarded("timer", call);
      if (!repeats) return 0;
      // An interval of 0 is due at once again, so without the break this loop would not end; it
      // gets one call an update. A callback that has stopped or paused its node's actions ends the
      // catching up too.
      if (interval == 0 || NodeActions::halted(node)) break;
    }
    return kGoesOn;
  }

 private:
  double interval, elapsed = 0;
  bool repeats;
  int64_t calls = 0;
  Fn call;
};

class Sequence final : public Action {
 public:
  explicit Sequence(std::vector<ActionPtr> all) : parts(std::move(all)) {}
  void start(Node&) override {
    at = 0;
    begun = false;
  }
  double step(Node& node, double seconds) override {
    while (at < parts.size()) {
      // Started only when its turn comes, so it sees the state that the parts before it left.
      // Unused time flows on: wait(0.1) in an update of 0.25 s gives the next part 0.15.
      if (!std::exchange(begun, true)) parts[at]->start(node);
      seconds = parts[at]->step(node, seconds);
      if (seconds == kGoesOn) return kGoesOn;
      ++at;
      begun = false;
      // The index already points to the next part, so a paused chain goes on there once it is
      // resumed. The time left over is dropped.
      if (NodeActions::halted(node)) return kGoesOn;
    }
    return seconds;
  }

 private:
  std::vector<ActionPtr> parts;
  size_t at = 0;
  bool begun = false;
};

class Together final : public Action {
 public:
  explicit Together(std::vector<ActionPtr> all) : parts(std::move(all)) {}
  void start(Node& node) override {
    over.assign(parts.size(), false);
    for (const ActionPtr& part : parts) part->start(node);
  }
  double step(Node& node, double seconds) override {
    double left = seconds;
    for (size_t i = 0; i < parts.size(); ++i) {
      if (over[i]) continue;
      // Each part gets the full time, not what the one before it left. The least that is left
      // counts: parts of 0.3 and 0.5 s in a step of 1 s leave 0.7 and 0.5, so 0.5 is handed on.
      const double unused = parts[i]->step(node, seconds);
      over[i] = unused != kGoesOn;
      left = std::min(left, unused);
      if (NodeActions::halted(node)) return kGoesOn;
    }
    return left;                                           // kGoesOn is less than any time
  }

 private:
  std::vector<ActionPtr> parts;
  std::vector<bool> over;
};

class Loop final : public Action {
 public:
  explicit Loop(ActionPtr what, int64_t rounds = std::numeric_limits<int64_t>::max(), bool mayRest = false)
      : times(rounds), round(std::move(what)), rests(mayRest) {}
  void start(Node&) override {
    done = 0;
    begun = false;
    fresh = true;
    owed = 0;
  }
  double step(Node& node, double seconds) override {
    owed += seconds;
    // While it rests, the time stays in owed: with updates of 1/60 s the round gets 2/60 s at
    // every second one.
    if (!std::exchange(fresh, false) && rests && NodeActions::calm()) return kGoesOn;
    seconds = std::exchange(owed, 0);
    while (done < times) {
      if (!std::exchange(begun, true)) {
        round->start(node);
        spent = 0;
      }
      const double left = round->step(node, seconds);
      if (left == kGoesOn) {
        spent += seconds;
        return kGoesOn;
      }
      spent += seconds - left;
      seconds = left;
      ++done;
      begun = false;
      // A round that used next to no time, such as a single call, would run again and again within
      // this update; it waits for the next one instead. The last round skips this, so that its
      // time is still handed on.
      if (done < times && (spent < kNoLength || NodeActions::halted(node))) return kGoesOn;
    }
    return seconds;
  }

 private:
  int64_t times, done = 0;
  ActionPtr round;
  bool begun = false, fresh = true;                        // fresh: its first step waits for nothing
  const bool rests;
  double spent = 0, owed = 0;
};

ActionId lastId = 0;

}  // namespace

void NodeActions::step(Node& node, double seconds) {
  // Works on a copy, which also keeps each action alive while it runs: a callback may add to the
  // list or take from it. What is added now gets its first step in the next pass.
  const auto present = list;
  for (const auto& running : present) {
    if (paused || !node.running_) break;
    // Stopped by another action earlier in this pass: gone from the list, but still in the copy.
    if (running->over) continue;
    now = running.get();
    double left = 0;                                       // what fails is over
    Errors::guarded("action", [&] {
      if (!std::exchange(running->started, true)) running->action->start(node);
      // With 0 seconds a change born in this round shows its beginning now and counts its time
      // from the next.
      left = running->action->step(node, running->born == round ? 0 : seconds);
    });
    now = nullptr;
    if (left == Action::kGoesOn) continue;
    running->over = true;
    std::erase(list, running);
  }
}

void NodeActions::stopAll() {
  const auto stopped = std::exchange(list, {});            // what they hold may call back when it goes
  for (const auto& running : stopped) running->over = true;
  paused = false;
}

bool NodeActions::halted(const Node& node) {
  const auto& own = node.actions_;
  return !node.running_ || !own || own->paused || (own->now && own->now->over);
}

ActionId Node::run(ActionPtr action) {
  if (!actions_) actions_ = std::make_shared<NodeActions>();
  actions_->list.push_back(std::make_shared<NodeActions::Running>(NodeActions::Running{++lastId, std::move(action), NodeActions::round}));
  if (running_) activate();
  return lastId;
}

ActionId Node::every(double interval, Fn call) { return run(std::make_unique<Timer>(interval, true, std::move(call))); }
ActionId Node::after(double delay, Fn call) { return run(std::make_unique<Timer>(delay, false, std::move(call))); }

void Node::stop(ActionId id) {
  if (!actions_) return;
  const auto found = std::ranges::find(actions_->list, id, &NodeActions::Running::id);
  if (found == actions_->list.end()) return;
  // Keeps the action alive until erase() is through: what it holds may call back into the list
  // when it is destroyed.
  const auto stopped = *found;
  stopped->over = true;
  actions_->list.erase(found);
}

void Node::stopActions() {
  if (actions_) actions_->stopAll();
}

void Node::stopActionsBelow() {
  const NodePtr self = shared_from_this();
  stopActions();
  for (const NodePtr& child : std::vector(children_)) child->stopActionsBelow();
}

void Node::pauseActions(bool paused) {
  // Pausing a node without actions still makes the record, so that those added later wait too.
  // Resuming such a node has nothing to do.
  if (!actions_ && !paused) return;
  if (!actions_) actions_ = std::make_shared<NodeActions>();
  actions_->paused = paused;
}

float ease::linear(float t) { return t; }
float ease::cubicOut(float t) { return 1 - (1 - t) * (1 - t) * (1 - t); }
float ease::sineOut(float t) { return std::sin(t * std::numbers::pi_v<float> / 2); }
float ease::in(float t) { return t * t; }
float ease::out(float t) { return 1 - (1 - t) * (1 - t); }
// Each arc is the parabola kPull × t², with kPull = 2.75², moved to its middle and lifted so that
// it reaches 1 where it meets the next. For the second, t = 1.5 / 2.75 gives 0.75, and t = 2 /
// 2.75 gives 7.5625 × (0.5 / 2.75)² + 0.75 = 1.
float ease::bounceOut(float t) {
  constexpr float kPull = 7.5625f, kWhole = 2.75f;         // falls for 1 / 2.75 of the time, then jumps of 2, 1 and 1/2 such parts
  if (t < 1 / kWhole) return kPull * t * t;
  const auto [middle, height] = t < 2 / kWhole      ? std::pair(1.5f, 0.75f)
                                : t < 2.5f / kWhole ? std::pair(2.25f, 0.9375f)
                                                    : std::pair(2.625f, 0.984375f);
  t -= middle / kWhole;
  return kPull * t * t + height;
}

ActionPtr moveTo(double seconds, Point to, Easing easing) {
  return change(seconds, easing, [to](const Node& node) { return moving(node.position(), to); });
}
ActionPtr moveBy(double seconds, Point by, Easing easing) {
  // The target is worked out at each start, so three rounds of it go three times as far, where
  // moveTo() would stand still after the first.
  return change(seconds, easing, [by](const Node& node) { return moving(node.position(), node.position() + by); });
}
ActionPtr scaleTo(double seconds, Point to, Easing easing) {
  return change(seconds, easing, [to](const Node& node) { return scaling(node.scale(), to); });
}
ActionPtr rotateTo(double seconds, float degrees, Easing easing) {
  return change(seconds, easing, [degrees](const Node& node) { return turning(node.rotation(), degrees); });
}
ActionPtr rotateBy(double seconds, float degrees, Easing easing) {
  return change(seconds, easing, [degrees](const Node& node) { return turning(node.rotation(), node.rotation() + degrees); });
}
ActionPtr fadeTo(double seconds, int opacity, Easing easing) {
  return change(seconds, easing, [opacity](const Node& start) {
    return [from = start.opacity(), opacity](Node& node, float part) {
      // Rounded, not cut off: half way from 255 to 0 is 127.5, which becomes 128.
      node.setOpacity(static_cast<int>(std::lround(std::lerp(static_cast<float>(from), static_cast<float>(opacity), part))));
    };
  });
}
ActionPtr fadeIn(double seconds) { return fadeTo(seconds, 255); }
ActionPtr fadeOut(double seconds) { return fadeTo(seconds, 0); }
ActionPtr tween(double seconds, double from, double to, std::function<void(Node&, double)> show, Easing easing) {
  return change(seconds, easing, [from, to, show = std::move(show)](const Node&) {
    return [from, to, show](Node& node, float part) {
      // At the end the callback gets the very target, which the sum could miss by a rounding
      // error.
      Errors::guarded("action", [&] { show(node, part == 1 ? to : from + (to - from) * static_cast<double>(part)); });
    };
  });
}

ActionPtr wait(double seconds) {
  return change(seconds, ease::linear, [](const Node&) { return [](Node&, float) {}; });
}
ActionPtr call(Fn what) {
  return std::make_unique<Call>([what = std::move(what)](Node&) { what(); });
}
ActionPtr place(Point at) {
  return std::make_unique<Call>([at](Node& node) { node.setPosition(at); });
}
ActionPtr show() {
  return std::make_unique<Call>([](Node& node) { node.setVisible(true); });
}
ActionPtr hide() {
  return std::make_unique<Call>([](Node& node) { node.setVisible(false); });
}
ActionPtr removeSelf() {
  return std::make_unique<Call>([](Node& node) { node.remove(); });
}
ActionPtr eachUpdate(std::function<bool(Node&, double)> what) { return std::make_unique<EachUpdate>(std::move(what)); }

ActionPtr sequence(std::vector<ActionPtr> parts) { return std::make_unique<Sequence>(std::move(parts)); }
ActionPtr together(std::vector<ActionPtr> parts) { return std::make_unique<Together>(std::move(parts)); }
// With 0 times or fewer the round is never started, and all the time is handed on.
ActionPtr repeat(int times, ActionPtr round) { return std::make_unique<Loop>(std::move(round), times); }
ActionPtr foreverSmooth(ActionPtr round) { return std::make_unique<Loop>(std::move(round)); }
ActionPtr calmly(ActionPtr what) { return std::make_unique<Loop>(std::move(what), 1, true); }
ActionPtr forever(ActionPtr round) { return std::make_unique<Loop>(std::move(round), std::numeric_limits<int64_t>::max(), true); }
