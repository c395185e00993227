#pragma once
#include <algorithm>
#include <cstdlib>

#include "engine/json.h"

// A place on the map of the world: x and y from 1 to 500, in 25 areas of a hundred by a hundred.
struct Spot {
  int x = 0, y = 0;
  static constexpr int kLast = 500;
  static constexpr Spot capital() { return {250, 250}; }
  static Spot of(const Json& castleId) { return {static_cast<int>(castleId.whole() / 1000 % 1000), static_cast<int>(castleId.whole() % 1000)}; }
  int64_t castleId() const { return 1000000 + int64_t{x} * 1000 + y; }
  static constexpr int kCentre = 12;                       // the area around the capital
  int area() const { return (x - 1) / 100 * 5 + (y - 1) / 100; }
  static constexpr Spot before(int area) { return {area / 5 * 100, area % 5 * 100}; }   // its places follow: 1 to 100 more
  constexpr Spot operator+(Spot more) const { return {x + more.x, y + more.y}; }
  int fieldsTo(Spot other) const { return std::abs(x - other.x) + std::abs(y - other.y); }   // as armies march, never across
  int ringTo(Spot other) const { return std::max(std::abs(x - other.x), std::abs(y - other.y)); }   // of the fields around it, 1 for neighbours
  bool isInWorld() const { return x >= 1 && y >= 1 && x <= kLast && y <= kLast; }
  bool isCentral() const { return isInWorld() && area() == kCentre; }
  Spot famousNear() const {                                // the famous city in whose reach a place of the centre lies; {} for none
    constexpr int kFirst = 210, kLastOne = 290, kStep = 20;
    const auto near = [](int place) {                      // on one axis; 0 between two cities
      const int site = kFirst + (place - kFirst + kStep / 2) / kStep * kStep;
      return site >= kFirst && site <= kLastOne && std::abs(place - site) < kStep / 2 ? site : 0;
    };
    return near(x) && near(y) ? Spot{near(x), near(y)} : Spot();
  }
  bool operator==(const Spot&) const = default;
};
