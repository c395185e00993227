#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "game/config/spot.h"
#include "game/ui/widget.h"
#include "game/world/terrain.h"

// The land around the middle of the view: soil, water and roads below everything, woods and mountains in rows among what else stands there.
class Landscape {
 public:
  using IsTaken = std::function<bool(Spot)>;               // where somebody has built, no tree stands
  Landscape(const Widget& soil, const Widget& water, const Widget& standing, IsTaken);
  bool show(Point centre);                                 // whether other fields have come into sight; else it costs nothing
  void redraw();
  void wear(int season);                                   // of the year, from 1 for spring; until somebody tells it is summer

 private:
  class Pieces;
  struct Art;
  struct Field {
    Spot spot;
    int row;                                               // x - y
    Point middle;
    Terrain land;
  };
  std::vector<Field> inSight() const;
  void drawGrowth(const std::vector<Field>&);
  void drawSoil(const std::vector<Field>&);
  void drawWater(const std::vector<Field>&);               // and the roads that cross it
  void drawRiver(const Field&, const std::function<bool(Spot)>& isLake);
  void move(const Field&, const std::string& animation, const std::string& movement, Node& on);

  std::shared_ptr<const Art> art;
  std::shared_ptr<Pieces> soil, water;
  std::map<int, std::shared_ptr<Pieces>> rows{};           // by x - y
  struct Moving {
    std::string name;
    NodePtr node;
  };
  std::map<int64_t, Moving> moving{}, movedBefore{};       // what does, by its field
  Widget standing;
  IsTaken isTaken;
  int sum = 0, difference = 0;                             // x + y and x - y of the middle
};
int depthOf(Spot);                                         // the order of what stands there: the nearer, the later
