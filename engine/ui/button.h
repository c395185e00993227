#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"

// A picture with a title that is pressed. Without pictures of their own, "pressed" is drawn darker and "dim" in grey.
class Button : public Image {
 public:
  explicit Button(std::string_view picture = {}, std::string_view title = {});
  void setPressedPicture(std::string_view name);
  void setDimPicture(std::string_view name);

  const std::string& title() const { return title_->text(); }
  const TextStyle& titleStyle() const { return title_->style(); }
  const Label& caption() const;                            // the title as it is drawn
  void setTitle(std::string_view);                         // shrinks to stay inside
  void setTitleStyle(const TextStyle&);

  bool enabled() const { return enabled_; }
  void setEnabled(bool);                                   // off: dim, and takes touches without an answer

 protected:
  Button(const Button&);
  NodePtr clone() const override { return NodePtr(new Button(*this)); }
  void touched(Phase, const Finger&) override;
  void draw(Canvas&) override;

 private:
  PicturePtr pressed, dim;
  std::shared_ptr<Label> title_;                           // a part of its own drawing, not a child
  bool enabled_ = true;
  Own<std::optional<Finger>> finger;                       // that holds it down
};
