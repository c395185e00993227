#pragma once
#include "engine/ui/image.h"

// A box that holds others, with a colour or a picture as its ground. It keeps its size.
class Panel : public Image {
 public:
  Panel();
  void setGround(Color, int opacity = 255);                // 0: none

 protected:
  Panel(const Panel&) = default;
  NodePtr clone() const override { return NodePtr(new Panel(*this)); }
  void draw(Canvas&) override;

 private:
  Color ground;
  uint8_t groundOpacity = 0;
};
