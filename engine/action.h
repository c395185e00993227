#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "engine/node.h"

// Something a node does over time. It belongs to the node, starts with the first update in the running scene,
// and hands the time it did not need to the next step of its chain. start() begins it anew, for loops.
class Action {
 public:
  virtual ~Action() = default;
  virtual void start(Node&) {}
  virtual double step(Node&, double seconds) = 0;          // the time left over once it has ended, kGoesOn before
  static constexpr double kGoesOn = -1;
};
using ActionPtr = std::unique_ptr<Action>;

// The actions of one node, in the order they came.
struct NodeActions {
  struct Running {
    ActionId id;
    ActionPtr action;
    uint64_t born;
    bool started = false, over = false;
  };
  std::vector<std::shared_ptr<Running>> list;
  bool paused = false;
  void step(Node&, double seconds);                        // bears adding and stopping from inside
  void stopAll();
  static bool halted(const Node&);                         // for chains: a part has stopped, paused or detached what runs it
  static inline uint64_t round = 0;                        // the update that runs: what begins in it has used no time yet
  static bool calm() { return round % 2; }                 // what moves for ever rests in it, all at once: so nothing has to be drawn

 private:
  const Running* now = nullptr;
};

using Easing = float (*)(float);
namespace ease {
float linear(float), cubicOut(float), sineOut(float), in(float), out(float), bounceOut(float);
}

ActionPtr moveTo(double seconds, Point, Easing = ease::linear);
ActionPtr moveBy(double seconds, Point, Easing = ease::linear);   // from where the node stands when the step begins
ActionPtr place(Point);
ActionPtr scaleTo(double seconds, Point, Easing = ease::linear);
ActionPtr rotateTo(double seconds, float degrees, Easing = ease::linear);   // to the very number, no shortest way
ActionPtr rotateBy(double seconds, float degrees, Easing = ease::linear);
ActionPtr fadeTo(double seconds, int opacity, Easing = ease::linear);
ActionPtr fadeIn(double seconds);
ActionPtr fadeOut(double seconds);
ActionPtr wait(double seconds);
ActionPtr call(Fn);
ActionPtr show();
ActionPtr hide();
ActionPtr removeSelf();                                    // with clean-up, from inside its own step
ActionPtr tween(double seconds, double from, double to, std::function<void(Node&, double)>, Easing = ease::linear);   // bars, numbers
ActionPtr eachUpdate(std::function<bool(Node&, double seconds)>);   // with the time that has passed; false ends it

ActionPtr sequence(std::vector<ActionPtr>);
ActionPtr together(std::vector<ActionPtr>);                // ends with its longest part
ActionPtr repeat(int times, ActionPtr round);
ActionPtr forever(ActionPtr round);                        // moves at every second update; without length: one round each
ActionPtr calmly(ActionPtr);                               // once, at every second update as well
ActionPtr foreverSmooth(ActionPtr round);                  // at each, for what is fast or has to catch the eye
template <class... A> ActionPtr sequence(ActionPtr first, A... more) {
  std::vector<ActionPtr> all;
  all.push_back(std::move(first));
  (all.push_back(std::move(more)), ...);
  return sequence(std::move(all));
}
template <class... A> ActionPtr together(ActionPtr first, A... more) {
  std::vector<ActionPtr> all;
  all.push_back(std::move(first));
  (all.push_back(std::move(more)), ...);
  return together(std::move(all));
}
