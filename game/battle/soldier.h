#pragma once
#include <string>
#include <vector>

#include "engine/animation.h"

// One figure on the field: a soldier, or the general. It moves in the time of the fight, but steps at its own pace however fast that is.
class Soldier {
 public:
  struct Place {
    int side = 0, row = 0;                                 // rows from 0, downwards, three to a team
    size_t column = 0;                                     // of his army
    int team() const { return row / 3; }
  };
  struct Leg {
    float by = 0, pace = 0;                                // points, and points a second, towards the enemy
    const char* movement = "walk";
  };
  Soldier(const std::string& kind, Place, Point at, float scale);

  bool alive() const { return !fallen; }
  bool marches() const { return !way.empty(); }
  const Place& place() const { return place_; }
  const AnimationPtr& figure() const { return figure_; }
  void loop(const char* movement);                         // walks, cheers until told otherwise
  void stand();                                            // in a way of his own
  void once(const char* movement, int speed);
  void march(std::vector<Leg>);                            // and stands at its end
  void tick(double seconds);
  void raiseStandard();
  void raiseDust();
  void layDust(int speed);
  void fall(int speed);                                    // and lies there for a while; a general stays
  void giveWay(int speed);                                 // before the next general stands in his place

 private:
  void nextLeg();
  AnimationPtr carry(const char* name, Point at);
  void lie(int speed);
  void dropStandard(int speed);

  Place place_;
  std::string kind, lying;                                 // his animation, and what he looks like who has fallen
  bool leads = false;                                      // a general: there is only one like him
  AnimationPtr figure_, dust, standard;
  std::vector<Leg> way;                                    // the next one last
  bool fallen = false;
};
std::string soldierKind(int troop, int advanced);          // its animation
std::string generalKind(const std::string& portrait);      // the hero as he is in his portrait; who has none is some general
