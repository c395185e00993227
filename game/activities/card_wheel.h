#pragma once
#include <array>

// Three cards around a wheel, a level each: a step further to the right stands the next one. What passes behind takes the level three further on.
class CardWheel {
 public:
  struct Card {
    double angle = 0;                                      // in degrees, 0 in front, to the right above it
    int level = 0;
  };
  CardWheel(int itsLowest, int itsHighest) : lowest(itsLowest), highest(itsHighest) {}

  void start(int level);                                   // that one in front
  bool turn(double degrees);                               // above 0 to lower levels; false at the ends, where it stays
  bool bring(size_t card, double degrees);                 // to the front, by so much at most; true once it can't come any nearer
  size_t front() const;
  size_t onTheLeft() const { return (front() + 2) % cards.size(); }
  size_t onTheRight() const { return (front() + 1) % cards.size(); }

  std::array<Card, 3> cards{};

 private:
  bool step(double degrees);

  int lowest, highest;
};
