#pragma once
#include <string_view>

#include "engine/control.h"
#include "engine/draw/picture.h"

// What lies behind a picture, in its shape.
enum class Shade : uint8_t { None, Shadow, Outline };

// A picture, and the base of all widgets that show one.
class Image : public Control {
 public:
  explicit Image(std::string_view picture = {});
  const PicturePtr& picture() const { return picture_; }   // nothing: shows none
  void setPicture(std::string_view name);                  // "": none
  void setPicture(PicturePtr);
  void setKeepsSize(bool keeps) { keepsSize = keeps; }     // off at first: it takes the size of each new picture
  void setCentre(const Rect&);                             // of a nine-patch, in pixels from the upper left; else as the picture says
  void setMirrored(bool sideways, bool upright);
  void setShade(Shade);

 protected:
  Image(const Image&) = default;
  NodePtr clone() const override { return NodePtr(new Image(*this)); }
  void draw(Canvas&) override;
  void show(Canvas&, const Picture&, const Rect& box) const;   // as it stretches
  bool stretches(const Picture& shown) const { return centre.width > 0 || shown.centre().width > 0; }

 private:
  void stretch(Canvas&, const Picture&, const Rect& box) const;
  void showShade(Canvas&, const Picture&, const Rect& box) const;

  PicturePtr picture_;
  Rect centre;
  bool keepsSize = false, mirroredX = false, mirroredY = false;
  Shade shade = Shade::None;
};
