#pragma once
#include <functional>

#include "engine/touch.h"

// A node that fingers can work. The engine tests its box; touches pass where it is switched off.
class Control : public Node {
 public:
  bool touchable() const { return touchable_; }
  void setTouchable(bool);
  void setSwallow(bool swallow) { swallow_ = swallow; }    // off: what lies below gets the touch as well
  bool swallows() const { return swallow_; }
  void onTouch(std::function<void(Phase, const Finger&)>); // one handler: a new one replaces the old, also while it runs
  void onTap(Fn);                                          // "ended": lifted inside
  void tap();                                              // as a finger would; for tests and the guide

 protected:
  Control() = default;
  Control(const Control&) = default;
  friend class Touches;
  virtual void touched(Phase, const Finger&);              // looks of the kind first, then the handlers

 private:
  bool touchable_ = false, swallow_ = true;
  struct Handlers { std::function<void(Phase, const Finger&)> touch; Fn tap; };
  Own<std::shared_ptr<Handlers>> handlers;                 // shared with a call that is under way
};
