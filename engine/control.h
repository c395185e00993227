#pragma once
#include <functional>

#include "engine/touch.h"

// A node that fingers can work, one at a time. The engine tests its box; touches pass where it is switched off.
class Control : public Node {
 public:
  Control() = default;
  bool touchable() const { return touchable_; }
  void setTouchable(bool touchable) { touchable_ = touchable; }   // off: a press that is under way is cancelled
  void setSwallow(bool swallow) { swallow_ = swallow; }    // off: what lies below gets the touch as well
  void setClip(bool);                                      // what lies in it shows, and takes touches, only inside its box
  bool clips() const { return clip_; }
  void onTouch(std::function<void(Phase, const Finger&)>); // one handler: a new one replaces the old, also while it runs
  void onTap(Fn);                                          // "ended": lifted inside
  void tap();                                              // as a finger would; for tests and the guide
  void paintTree(Canvas&, const Affine& outer, const Tint& inherited) override;

 protected:
  Control(const Control&) = default;
  NodePtr clone() const override { return NodePtr(new Control(*this)); }
  virtual void touched(Phase, const Finger&);              // looks of the kind first, then the handlers

  // What scrolls also sees the fingers on all that lies in it, after those things. It takes over the one that has pulled it 10 points.
  virtual float pulled(const Finger&) const { return -1; } // how far along its axis; below 0: it doesn't scroll
  virtual void pull(Phase, const Finger&) {}               // began: a finger lies on it; moved, ended: it has taken over; cancelled: it hasn't
  virtual bool wheel(float /*steps*/, bool /*sideways*/) { return false; }   // whether it could scroll that way

 private:
  friend class Touches;
  bool touchable_ = false, swallow_ = true, clip_ = false;
  Own<std::shared_ptr<std::function<void(Phase, const Finger&)>>> touch;   // shared with a call that is under way
  Own<std::shared_ptr<Fn>> tapped;
};
