#pragma once
#include "engine/ui/image.h"

// A bar that its picture fills from the left. A nine-patch gets shorter, any other picture is cut.
class LoadingBar : public Image {
 public:
  explicit LoadingBar(std::string_view picture = {});
  void setTrough(std::string_view picture);                // what it lies in
  void setRim(float);                                      // how far from the trough's edges
  double percent() const { return percent_; }
  void setPercent(double);                                 // kept in 0 to 100
  Rect filled() const;                                     // marks ride on its right edge

 protected:
  LoadingBar(const LoadingBar&) = default;
  NodePtr clone() const override { return NodePtr(new LoadingBar(*this)); }
  void draw(Canvas&) override;
  virtual Rect groove() const;                             // that the bar can fill

 private:
  PicturePtr trough;
  float rim = 0;
  double percent_ = 100;
};
