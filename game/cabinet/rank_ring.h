#pragma once
#include <array>

// Ranks in their order, seen on a ring of three cards: the one in front, the one before it on the left, and the next one on the right.
class RankRing {
 public:
  explicit RankRing(int last) : last(last) {}
  void show(double rank);                                  // brings it to the front; 3.5 is half-way to the fourth. It ends with the ranks
  void turn(double degrees) { show(place - degrees / kStep); }   // to the right, where lower ranks come from
  double at() const { return place; }
  int front() const;
  double angle(int rank) const { return (rank - place) * kStep; }   // 0 in front, up to 180 to both sides
  bool has(int rank) const { return rank >= 1 && rank <= last; }

  struct Look {
    float x, scale;                                        // x from the middle of the ring
    int order;
  };
  Look look(int rank) const;

 private:
  static constexpr double kStep = 120;
  int last;
  double place = 1;
};
