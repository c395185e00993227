#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/ui/widget.h"

// Soldiers who walk up and down in the city, behind the buildings and before them. Every now and then one of them says something.
class Patrol {
 public:
  Patrol(const Widget& map, std::function<bool()> interrupts);      // while something does, nobody speaks
  Patrol(const Patrol&) = delete;
  Patrol& operator=(const Patrol&) = delete;
  void grow(int wall, int barracks, int player);           // the higher these levels, the more of them; nobody leaves

 private:
  NodePtr someone() const;                                 // in sight, if there is anybody
  void speak();
  void follow();

  struct Squad {
    NodePtr node;
    int need;                                              // what brings it
    float side;                                            // of its bubble: 1 to its left, 0 to its right
  };
  std::vector<Squad> squads;
  NodePtr bubble, speaker;
  std::function<bool()> interrupts;
};

std::string patrolLine(int level, bool anytime);           // the next thing to say in the city of a player of that level
