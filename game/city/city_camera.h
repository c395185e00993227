#pragma once
#include <optional>
#include <vector>

#include "engine/touch.h"
#include "game/ui/widget.h"

// The camera of the city: one finger moves the map and lets it glide, two fingers or the wheel zoom. It never looks beyond the map.
class CityCamera {
 public:
  CityCamera(const Widget& map, Fn touched, std::function<void(Point onMap)> tapped);
  void onShow(Point place);                                // of the map's lower left corner in full size; zoomed, the same is in the middle
  // Brings it to the middle of the window, just below the messages, as near as the edges allow.
  // arrived: once, also when something else stops it on its way.
  void gotoPosition(Point onMap, double seconds, Fn arrived = {});

 private:
  struct Pinch {
    float apart, scale;
    Point centre;
  };
  Point within(Point place) const;                         // the nearest that the edges allow
  void stop();
  void moveTo(Point place) { map->setPosition(within(place)); }
  Point centre() const;                                    // the point of the map in the middle of the window
  void zoom(float scale, Point centre);
  void glide(Point speed);
  void fingers(const std::vector<Finger>& down);
  void pinchTo(float apart, bool byWheel);
  void zoomTo(float scale, double seconds);

  Maybe<Node> map;                                         // of a damaged layout it is missing
  Fn onArrival;
  bool held = false, zoomed = false, unsettled = false;    // zoomed: since that finger came
  std::optional<Pinch> pinch;
  std::optional<float> goal;                               // the scale that it is on its way to
};
