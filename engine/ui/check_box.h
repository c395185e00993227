#pragma once
#include <functional>

#include "engine/ui/image.h"

// A box with a tick that a tap sets and clears.
class CheckBox : public Image {
 public:
  explicit CheckBox(std::string_view box = {}, std::string_view tick = {});
  void setTick(std::string_view picture);
  bool ticked() const { return ticked_; }
  void setTicked(bool);
  void onTick(std::function<void(bool ticked)>);           // by a finger; it may set the tick back

 protected:
  CheckBox(const CheckBox&) = default;
  NodePtr clone() const override { return NodePtr(new CheckBox(*this)); }
  void touched(Phase, const Finger&) override;
  void draw(Canvas&) override;

 private:
  PicturePtr tick;
  bool ticked_ = false;
  Own<std::shared_ptr<std::function<void(bool)>>> changed; // shared with a call that is under way
};
