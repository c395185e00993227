#include "game/world/terrain.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <queue>
#include <vector>

#include "game/config/config_data.h"
#include "game/core/session.h"

namespace {

using enum Terrain::Soil;
using enum Terrain::Growth;

constexpr int kWorld = Spot::kLast, kWorldSeed = 112000;   // another seed is another world

// ---- Noise: smooth hills between 0 and 1, "wave" fields from one to the next

float chance(int seed, int x, int y) {
  uint32_t mix =
      static_cast<uint32_t>(x) * 0x8da6b343u ^ static_cast<uint32_t>(y) * 0xd8163841u ^ static_cast<uint32_t>(kWorldSeed + seed) * 0xcb1ab31fu;
  mix = (mix ^ mix >> 15) * 0x2c1b3c6du;
  mix = (mix ^ mix >> 12) * 0x297a2d39u;
  return static_cast<float>((mix ^ mix >> 15) >> 8) / static_cast<float>(1 << 24);
}

float eitherWay(int seed, int x, int y) {                  // never near the middle
  const float lot = chance(seed, x, y);
  return lot < 0.5f ? lot / 2 : 0.5f + lot / 2;
}

float noise(int seed, float x, float y, float wave, float (*lot)(int, int, int) = chance) {
  const float left = std::floor(x / wave), low = std::floor(y / wave);
  const int column = static_cast<int>(left), row = static_cast<int>(low);
  const auto smooth = [](float t) { return t * t * (3 - 2 * t); };
  const float along = smooth(x / wave - left), up = smooth(y / wave - low);
  return std::lerp(std::lerp(lot(seed, column, row), lot(seed, column + 1, row), along),
                   std::lerp(lot(seed, column, row + 1), lot(seed, column + 1, row + 1), along), up);
}
float noise(int seed, Spot spot, float wave) { return noise(seed, static_cast<float>(spot.x), static_cast<float>(spot.y), wave); }

// ---- Towns and the roads between them

struct Road {
  Spot from, to;
  bool laid = false;
  bool comesNear(Spot spot) const {
    return spot.x >= std::min(from.x, to.x) - kRoom && spot.x <= std::max(from.x, to.x) + kRoom && spot.y >= std::min(from.y, to.y) - kRoom &&
           spot.y <= std::max(from.y, to.y) + kRoom;
  }
  static constexpr int kRoom = 7;                          // how far it may turn aside
};

struct Country {
  Country();
  int fromTown(Spot spot) const { return spot.isInWorld() ? distance[at(spot)] : kFar; }      // in fields, up to kFar
  uint8_t roads(Spot);                                     // its sides

  static constexpr int kFar = 6;

 private:
  static size_t at(Spot spot) { return static_cast<size_t>((spot.x - 1) * kWorld + spot.y - 1); }
  void lay(Road&);

  std::vector<uint8_t> distance = std::vector<uint8_t>(kWorld * kWorld, kFar), sides = std::vector<uint8_t>(kWorld * kWorld);
  std::vector<Road> all;
};
AppState<Country> country;

Country::Country() {
  std::vector<Spot> towns;
  for (const Json& row : ConfigData::rows("npc_castle")) towns.push_back(siteOf(row));
  for (const Spot town : towns)
    for (int x = town.x - kFar; x <= town.x + kFar; ++x)
      for (int y = town.y - kFar; y <= town.y + kFar; ++y)
        if (const Spot spot{x, y}; spot.isInWorld()) distance[at(spot)] = std::min(distance[at(spot)], static_cast<uint8_t>(town.ringTo(spot)));
  // A road joins two towns unless another one lies between them.
  constexpr int kLongest = 45 * 45;
  const auto apart = [](Spot a, Spot b) { return (a.x - b.x) * (a.x - b.x) + (a.y - b.y) * (a.y - b.y); };       // its square
  for (size_t i = 0; i < towns.size(); ++i)
    for (size_t j = i + 1; j < towns.size(); ++j) {
      const Spot a = towns[i], b = towns[j];
      const int length = apart(a, b);
      if (length > kLongest) continue;
      if (std::ranges::none_of(towns, [&](Spot c) { return apart(a, c) < length && apart(b, c) < length; })) all.push_back({a, b});
    }
}

uint8_t Country::roads(Spot spot) {
  if (!spot.isInWorld()) return 0;
  for (Road& road : all)
    if (!road.laid && road.comesNear(spot)) lay(road);
  return sides[at(spot)];
}

// ---- Height, water and woods

float height(Spot spot) {                                  // low fields are lakes, high ones mountains; towns stand in the plain
  const float own = noise(1, spot, 4.7f) * 0.68f + noise(2, spot, 2.6f) * 0.32f;
  const int near = country->fromTown(spot);
  return near > 4 ? own : near > 3 ? std::clamp(own, 0.35f, 0.6f) : 0.5f;
}
constexpr float kLake = 0.27f, kHill = 0.67f, kMountain = 0.71f;
bool isLake(Spot spot) {                                   // all around the world lies the sea; some lakes have an island
  constexpr float kIslands = 0.07f;
  return !spot.isInWorld() || (height(spot) < kLake && chance(12, spot.x, spot.y) > kIslands);
}
bool isMountain(Spot spot) { return height(spot) > kMountain; }

// A river runs where this changes its sign, from corner to corner of the fields; so its pieces always meet. It makes a bow around towns.
bool leftBank(int x, int y) {                              // of the corner between x and x + 1, y and y + 1
  const float column = static_cast<float>(x), row = static_cast<float>(y),
              town = static_cast<float>(std::max(0, 5 - country->fromTown({x, y}))) * 0.3f;
  return noise(3, column, row, 9.5f, eitherWay) * 0.85f + noise(4, column, row, 3.7f) * 0.15f + town > 0.5f;
}
struct River {
  uint8_t sides = 0, inflow = 0;
};
River river(Spot spot) {
  if (isLake(spot)) return {};
  const auto [x, y] = spot;
  const bool banks[] = {leftBank(x - 1, y - 1), leftBank(x - 1, y), leftBank(x, y), leftBank(x, y - 1)};   // from the left corner, with the clock
  River river;
  for (size_t side = 0; side < std::size(banks); ++side) {
    const bool before = banks[side], after = banks[(side + 1) % std::size(banks)];
    if (before != after) river.sides |= 1u << side;
    if (after && !before) river.inflow |= 1u << side;
  }
  if (isMountain(spot)) river.sides &= Terrain::SE | Terrain::SW;          // its spring lies at the foot of the mountain
  return river;
}

// ---- Laying a road: the easiest way, over rivers only straight

constexpr struct {
  int x, y;
  uint8_t side, back, across;                              // across: the sides of a river that it can cross
} kWays[] = {{-1, 0, Terrain::NW, Terrain::SE, Terrain::NE | Terrain::SW},
             {0, 1, Terrain::NE, Terrain::SW, Terrain::NW | Terrain::SE},
             {1, 0, Terrain::SE, Terrain::NW, Terrain::NE | Terrain::SW},
             {0, -1, Terrain::SW, Terrain::NE, Terrain::NW | Terrain::SE}};

// The search for the cheapest way between two towns, in the box around them.
class Survey {
 public:
  explicit Survey(const Road&);
  struct Step {
    Spot spot;
    int way;                                               // by which it was reached
  };
  std::vector<Step> find();                                // from the end back to the start; nothing when there is no way

 private:
  struct Field {
    int price = -1;                                        // not looked at yet; 0: nobody gets through
    uint8_t water = 0;
  };
  struct Reached {                                         // a field, in one of the four ways
    int cost = std::numeric_limits<int>::max(), before = -1;
  };
  struct Next {
    int atLeast, key;                                      // what the whole road will cost
    bool operator<(const Next& other) const { return atLeast > other.atLeast; }   // the cheapest first
  };
  size_t at(Spot spot) const { return static_cast<size_t>((spot.x - low.x) * high + spot.y - low.y); }
  Step stepOf(int key) const { return {{low.x + key / 4 / high, low.y + key / 4 % high}, key % 4}; }
  Field look(Spot);
  void reach(Step, int cost, int before);
  void goOn(int key);

  static constexpr int kPrice = 10, kTurn = 4, kBridge = 60, kRough = 24;
  const Road& road;
  const Spot low;
  const int wide, high;
  std::vector<Field> fields;
  std::vector<Reached> reached;
  std::priority_queue<Next> open;
};

Survey::Survey(const Road& itsRoad)
    : road(itsRoad), low{std::min(road.from.x, road.to.x) - Road::kRoom, std::min(road.from.y, road.to.y) - Road::kRoom},
      wide(std::abs(road.from.x - road.to.x) + 2 * Road::kRoom + 1), high(std::abs(road.from.y - road.to.y) + 2 * Road::kRoom + 1),
      fields(static_cast<size_t>(wide * high)), reached(fields.size() * 4) {}

Survey::Field Survey::look(Spot spot) {
  Field& field = fields[at(spot)];
  if (field.price < 0) {
    field.water = river(spot).sides;
    field.price = isLake(spot) || isMountain(spot) ? 0 : kPrice + static_cast<int>(noise(5, spot, 5) * kRough) + (field.water ? kBridge : 0);
  }
  return field;
}

void Survey::reach(Step step, int cost, int before) {
  const int key = static_cast<int>(at(step.spot)) * 4 + step.way;
  Reached& known = reached[static_cast<size_t>(key)];
  if (known.cost <= cost) return;
  known = {cost, before};
  open.push({cost + kPrice * step.spot.fieldsTo(road.to), key});
}

void Survey::goOn(int key) {
  const auto [spot, arrived] = stepOf(key);
  const bool onBridge = look(spot).water != 0;
  for (int way = 0; way < 4; ++way) {
    const Spot next{spot.x + kWays[way].x, spot.y + kWays[way].y};
    if ((onBridge && way != arrived) || !road.comesNear(next)) continue;
    const auto [price, water] = look(next);
    const bool isPassable = price > 0 && (!water || water == kWays[way].across);
    if (isPassable) reach({next, way}, reached[static_cast<size_t>(key)].cost + price + (way == arrived ? 0 : kTurn), key);
  }
}

std::vector<Survey::Step> Survey::find() {
  for (int way = 0; way < 4; ++way) reach({road.from, way}, 0, -1);
  while (!open.empty()) {
    const int here = open.top().key;
    open.pop();
    if (stepOf(here).spot != road.to) {
      goOn(here);
      continue;
    }
    std::vector<Step> all;
    for (int key = here; key >= 0; key = reached[static_cast<size_t>(key)].before) all.push_back(stepOf(key));
    return all;
  }
  return {};
}

void Country::lay(Road& road) {
  road.laid = true;
  const std::vector<Survey::Step> steps = Survey(road).find();
  for (size_t i = 0; i + 1 < steps.size(); ++i) {
    sides[at(steps[i].spot)] |= kWays[steps[i].way].back;
    sides[at(steps[i + 1].spot)] |= kWays[steps[i].way].side;
  }
}

bool isWood(Spot spot) { return noise(6, spot, 4.4f) * 0.7f + noise(7, spot, 2.1f) * 0.3f > 0.575f; }

}  // namespace

float lotOf(Spot spot, int seed) { return chance(seed + 100, spot.x, spot.y); }

Spot siteOf(const Json& town) { return Spot::before(town["world_pos"].as<int>()) + Spot{town["pos_x"].as<int>(), town["pos_y"].as<int>()}; }

Terrain terrain(Spot spot) {
  Terrain land;
  const auto around = [spot](auto&& is) {
    return is(Spot{spot.x - 1, spot.y}) || is(Spot{spot.x + 1, spot.y}) || is(Spot{spot.x, spot.y - 1}) || is(Spot{spot.x, spot.y + 1});
  };
  const float lot = chance(8, spot.x, spot.y);
  land.lake = isLake(spot);
  if (land.lake) {
    if (lot < 0.08f && !around([](Spot next) { return !isLake(next); })) land.growth = Boat;
    return land;
  }
  const River water = river(spot);
  land.river = water.sides;
  land.inflow = water.inflow & water.sides;
  land.road = country->roads(spot);
  const float high = height(spot);
  const bool mountain = high > kMountain, byWater = around(isLake), town = country->fromTown(spot) <= 2;
  if (mountain || around(isMountain))
    land.soil = Rock;
  else if (isWood(spot) && !town)
    land.soil = Moss;
  else if (byWater || noise(9, spot, 3.5f) > 0.78f)
    land.soil = Sand;
  else if (country->fromTown(spot) < Country::kFar && !land.river && !land.road && noise(13, spot, 2.6f) > 0.55f)
    land.soil = Acre;
  else if (noise(14, spot, 4.2f) > 0.66f)
    land.soil = Heath;
  else if (noise(10, spot, 3.2f) > 0.52f)
    land.soil = Meadow;
  if (mountain) {
    land.growth = lot < 0.5f ? Mountain : lot < 0.8f ? Peak : lot < 0.9f ? Hill : Pines;
  } else if (town || land.river || land.road) {
    const bool isStraight = land.road == (Terrain::NW | Terrain::SE) || land.road == (Terrain::NE | Terrain::SW);
    if (isStraight && !land.river && !town && lot < 0.08f) land.growth = Cart;
  } else if (high > kHill) {
    land.growth = Hill;
  } else if (isWood(spot)) {
    const bool edge = around([](Spot next) { return !isWood(next) || isLake(next); });
    land.growth = edge && lot < 0.55f ? Grove : noise(11, spot, 9) > 0.5f ? Pines : Forest;
  } else if (byWater && lot < 0.5f) {
    land.growth = Reeds;
  } else if (lot < 0.3f && land.soil != Acre) {
    land.growth = lot < 0.06f ? Orchard : lot < 0.11f ? Rocks : lot < 0.16f ? Bamboo : Grove;
  }
  return land;
}
