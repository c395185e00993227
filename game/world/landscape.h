#pragma once
#include <functional>
#include <map>

#include "game/config/spot.h"
#include "game/ui/widget.h"

// The land around the middle of the view: soil, water and roads below everything, woods and mountains in rows among what else stands there.
class Landscape {
 public:
  Landscape(const Widget& below, const Widget& standing, std::function<bool(Spot)> isTaken);  // where somebody has built, no tree stands
  bool show(Point centre);                                 // whether other fields have come into sight; else it costs nothing
  void redraw();

 private:
  class Pieces;

  std::shared_ptr<Pieces> soil;
  std::map<int, std::shared_ptr<Pieces>> rows{};           // by x - y
  Widget standing;
  std::function<bool(Spot)> isTaken;
  int sum = 0, difference = 0;                             // x + y and x - y of the middle
};
int depthOf(Spot);                                         // the order of what stands there: the nearer, the later
