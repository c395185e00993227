#pragma once
#include <optional>

#include "game/ui/widget.h"

// What the map shows. A finger moves it and lets it glide on; what has come to rest on the border of an area goes back into it.
class WorldView {
 public:
  struct Ears {
    Fn moved{};                                            // at each step of it
    Fn touched{};                                          // a finger comes
    std::function<void(Point place)> tapped{};
  };
  WorldView(const Widget& plane, const Widget& touch, Ears);
  Point centre() const { return centre_; }                 // in fields, with fractions
  void jump(Point centre);                                 // ends every movement
  void scrollTo(Point place);                              // smoothly; nothing outside of the area that it looks at

 private:
  struct Fling {
    Point speed{};                                         // fields a second
    double seconds = 0;                                    // since the finger left
  };
  struct Goal {
    std::optional<float> x{}, y{};
    explicit operator bool() const { return x || y; }
  };
  void stop() {
    fling.reset();
    goal = {};
  }
  void moveBy(Point fields);
  void goOn();
  bool step(double seconds);                               // whether it still moves
  void backIntoArea();

  Maybe<Node> plane;
  Fn moved;
  Point centre_{};
  std::optional<Fling> fling;
  Goal goal;
  bool moving = false;
};
float areaMiddle(float coordinate);                        // of the area that holds this x or y
