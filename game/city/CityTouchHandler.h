#pragma once
#include <optional>
#include <vector>

#include "engine/touch.h"
#include "game/ui/widget.h"

// The camera of the city: one finger moves the map and lets it glide, two fingers or the wheel zoom. It never looks beyond the map.
class CityTouchHandler {
 public:
  explicit CityTouchHandler(const Widget& map);
  void onShow(Point place);                                // of the map's lower left corner

 private:
  struct Pinch {
    float apart, scale;
    Point centre;
  };
  void moveTo(Point);                                      // or as near as the edges allow
  Point centre() const;                                    // the point of the map in the middle of the window
  void zoom(float scale, Point centre);
  void glide();
  void fingers(const std::vector<Finger>& down);
  void pinchTo(float apart);
  void snap();

  NodePtr map;
  Point speed;                                             // of the finger, in points an update
  bool held = false, unsettled = false;
  std::optional<Pinch> pinch;
};
