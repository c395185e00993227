#include "game/world/holdings.h"

#include <array>
#include <cmath>

#include "engine/draw/canvas.h"
#include "game/world/projection.h"
#include "game/world/sketch.h"
#include "game/world/world.h"

namespace {

constexpr struct {
  int x, y;                                                // the neighbour
  size_t from, to;                                         // the corners between it and the field
} kSides[] = {{-1, 0, 0, 1}, {0, 1, 1, 2}, {1, 0, 2, 3}, {0, -1, 3, 0}};

constexpr float kFirst = 0.5f, kLast = 500.5f;             // borders between fields lie half a field from their middles

// Each is whole: then it stays the same while the map moves, and isn't drawn again.
void line(Canvas& canvas, Point from, Point to, float radius, Color color, float alpha) {
  canvas.segment(kPlane.toScreen(from), kPlane.toScreen(to), radius, color, alpha);
}

class FieldBorders : public Node {
  void draw(Canvas& canvas) override {
    constexpr float kReach = 11;                           // fields from the middle to those out of sight
    const auto [x, y] = World::centre();
    const auto isNear = [](float at, float middle) { return std::abs(at - middle) < kReach; };
    for (float at = kFirst; at <= kLast; ++at)
      if (isNear(at, x)) line(canvas, {at, kFirst}, {at, kLast}, 0.75f, kWhite, 0.3f);
    for (float at = kFirst; at <= kLast; ++at)
      if (isNear(at, y)) line(canvas, {kFirst, at}, {kLast, at}, 0.75f, kWhite, 0.3f);
  }
};

class AreaBorders : public Node {
  void draw(Canvas& canvas) override {
    constexpr Color kArea{255, 140, 40}, kBlock{225, 220, 205};
    lines(canvas, {kFirst, kLast, 100}, 2, kArea, 0.6f);
    lines(canvas, {200.5f, 300.5f, 20}, 1.5f, kBlock, 0.5f);
  }
  struct Square {
    float from, to, step;
  };
  static void lines(Canvas& canvas, Square square, float radius, Color color, float alpha) {
    const auto [from, to, step] = square;
    for (float at = from + step; at < to; at += step) {
      line(canvas, {at, from}, {at, to}, radius, color, alpha);
      line(canvas, {from, at}, {to, at}, radius, color, alpha);
    }
  }
};

std::map<int64_t, int> ownersOf(const LandMap& lands) {    // by field: cities cover several
  std::map<int64_t, int> all;
  for (const auto& [id, land] : lands)
    if (const int owner = land.owner().value_or(0); owner > 0)
      for (const Spot spot : land.fields()) all[spot.castleId()] = owner;
  return all;
}

}  // namespace

NodePtr fieldBorders() { return make<FieldBorders>(); }
NodePtr areaBorders() { return make<AreaBorders>(); }

class Holdings::Fields : public Node {
 public:
  struct Field {
    std::array<Point, 4> corners;                          // left, top, right, bottom
    int state;
    std::array<bool, 4> borders;
  };
  void set(std::vector<Field> now) {
    all = std::move(now);
    redraw();
  }

 private:
  void draw(Canvas& canvas) override {
    constexpr float kTint = 0.2f;
    for (const Field& field : all) {
      canvas.polygon(field.corners, kGroundColors[field.state], kTint);
      for (size_t side = 0; side < std::size(kSides); ++side)
        if (field.borders[side]) drawBorder(canvas, field.corners[kSides[side].from], field.corners[kSides[side].to], kGroundColors[field.state]);
    }
  }
  std::vector<Field> all;
};

Holdings::Holdings(const Widget& below) : fields(make<Fields>()) { below.add(fields); }

void Holdings::show(const LandMap& lands) {
  const std::map<int64_t, int> owners = ownersOf(lands);
  std::vector<Fields::Field> seen;
  for (const auto& [id, land] : lands) {
    const int state = land.owner().value_or(0);
    if (land.kind().isCity() || state < 1 || state > 3) continue;
    const Point at = land.middle();
    Fields::Field field{{}, state, {}};
    constexpr Point kCorners[] = {{-0.5f, -0.5f}, {-0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, -0.5f}};
    for (size_t i = 0; i < field.corners.size(); ++i) field.corners[i] = kPlane.toScreen(at + kCorners[i]);
    for (size_t i = 0; i < std::size(kSides); ++i) {
      const auto next = owners.find(Spot{land.spot().x + kSides[i].x, land.spot().y + kSides[i].y}.castleId());
      field.borders[i] = next == owners.end() || next->second != state;
    }
    seen.push_back(field);
  }
  fields->set(std::move(seen));
}
