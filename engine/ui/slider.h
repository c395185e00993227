#pragma once
#include <functional>

#include "engine/ui/loading_bar.h"

// A bar with a knob that a finger moves. Its box is what the finger may touch; the bar lies in the middle of it.
class Slider : public LoadingBar {
 public:
  explicit Slider(std::string_view picture = {}, std::string_view knob = {});
  void setKnob(std::string_view picture);
  void setThickness(float);                                // of the bar
  void onSlide(std::function<void(double percent)>);       // by a finger; it may set another value
  void onRelease(Fn);                                      // or taken away

 protected:
  Slider(const Slider&) = default;
  NodePtr clone() const override { return NodePtr(new Slider(*this)); }
  void touched(Phase, const Finger&) override;
  void draw(Canvas&) override;
  Rect groove() const override;

 private:
  PicturePtr knob;
  float thickness = 16;
  Own<std::shared_ptr<std::function<void(double)>>> slid;  // shared with a call that is under way
  Own<std::shared_ptr<Fn>> released;
};
