#pragma once
#include "engine/action.h"
#include "engine/control.h"
#include "engine/ui/rows.h"

enum class Scroll : uint8_t { Upright, Sideways, Both };
// Only what a finger or the wheel does is told. Bounce: let go beyond that end, with the content still where it was pulled to.
enum class ScrollEvent : uint8_t { Scrolling, AtTop, AtBottom, AtLeft, AtRight, BounceTop, BounceBottom, BounceLeft, BounceRight };

// A window on content that is larger than itself. Children, and how they are arranged, belong to the container inside it.
// The container is as large as its arrangement needs or as setContentSize() says, and never smaller than the view.
// With a most, the view itself is no higher than what is in it, and grows softly when more comes while it shows.
class ScrollView : public Control {
 public:
  explicit ScrollView(Scroll way = Scroll::Upright);
  virtual void setWay(Scroll);
  void setBounce(bool bounce) { bounces = bounce; }        // whether it can be pulled past its ends, also when all fits
  Node& inside() const override;
  void setContentSize(Size);                               // keeps the distance from the top
  void setMost(float height);                              // as high as its content, up to this; 0: as high as it was made
  float most() const { return most_; }
  Size contentSize() const { return inside().size(); }

  // Percent: 0 is the left and the top end. Nothing to scroll reads as 0 sideways and 100 upright.
  Point percent() const;
  void jumpTo(Point percent);
  void scrollTo(Point percent, double seconds, Easing = ease::cubicOut);
  bool shows(const Node& child) const;                     // at least a part of it
  Point pulledOut() const;                                 // how far beyond its ends: below 0 left and top, above 0 right and bottom
  void onScroll(std::function<void(ScrollEvent)>);
  void setRows(Rows::Source);                              // its children from now on, made as they come into sight; {}: they stay as they are
  const std::shared_ptr<Rows>& rows() const { return rows_; }   // nothing: its children are what has been added

 protected:
  ScrollView(const ScrollView&) = default;
  NodePtr clone() const override { return NodePtr(new ScrollView(*this)); }
  void arrange() override;
  void update(double seconds) override;
  void entered() override;
  void left() override;
  float pulled(const Finger&) const override;
  void pull(Phase, const Finger&) override;
  bool wheel(float steps, bool sideways) override;

 private:
  // At: how far the upper left corner of the view is from that of the content.
  struct Motion {
    enum Kind { Rest, Held, Glide, Run } kind = Rest;
    Point at, speed;                                       // points a second
    Point grip;                                            // what the finger holds
    bool gripped = false;
    Point from, to;
    double elapsed = 0, length = 0;
    Easing easing = nullptr;
  };
  struct Growth {
    std::optional<uint64_t> opened, seen;                  // the first update that lays it out since it came, and the last
    float last = 0;                                        // its height before that one: filled anew it shrinks for a moment
    float from = 0, to = 0;
    double elapsed = 0;
  };
  float longestPage();
  float grown(float height);                               // how much of that height it has by now
  bool grows() const;
  Point room() const;                                      // how far it can scroll
  Point within(Point) const;
  Point place(Point percent) const;
  void put(Point);
  void follow(Point);                                      // what a user does: told, and kept within the ends without bounce
  void start(Motion::Kind);
  void tell(ScrollEvent);
  Rect sight() const;                                      // what shows of the content
  void move(double seconds);
  void rouse();                                            // has updates as long as it needs them

  Scroll way;
  bool bounces = true;
  float most_ = 0;
  Size asked;
  Own<Motion> motion;
  Own<Growth> growth;
  Own<std::shared_ptr<std::function<void(ScrollEvent)>>> scrolled;
  Own<std::shared_ptr<Rows>> rows_;
  Rect seen;
};
