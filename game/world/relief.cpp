#include "game/world/relief.h"

#include <array>
#include <chrono>
#include <cmath>
#include <map>
#include <vector>

#include "engine/draw/canvas.h"
#include "engine/scheduler.h"
#include "engine/ui/image.h"
#include "game/core/session.h"
#include "game/world/areas.h"
#include "game/world/projection.h"
#include "game/world/terrain.h"

namespace {

constexpr int kSide = 100;                                 // fields of an area
constexpr Projection kPaper{.stepX = 6.96, .stepY = -2.74, .origin = {696, 274}, .centre = {50.5f, 50.5f}};   // its rows run downwards
constexpr int kWide = 1392, kHigh = 548;
constexpr Color kSilk{232, 220, 160};

// Strokes of a round brush, all in fields of the area. What is flat on the ground is so on the paper; trees are round.
class Paper {
 public:
  struct Brush {
    Color color{};
    float radius = 0, strength = 1;
    bool isFlat = true;
  };
  void stroke(Point from, Point to, const Brush& brush) {
    const auto ratio = brush.isFlat ? static_cast<float>(kPaper.stepX / -kPaper.stepY) : 1;
    const Point a = kPaper.toScreen(from), b = kPaper.toScreen(to);
    const float reach = brush.radius * static_cast<float>(kPaper.stepX) * std::sqrt(2.f);
    const auto [left, right] = std::minmax(a.x, b.x);
    const auto [top, bottom] = std::minmax(a.y, b.y);
    const Point way{b.x - a.x, (b.y - a.y) * ratio};
    const float length = way.x * way.x + way.y * way.y;
    for (int y = std::max(0, static_cast<int>(top - reach / ratio)); y <= std::min(kHigh - 1, static_cast<int>(bottom + reach / ratio) + 1); ++y)
      for (int x = std::max(0, static_cast<int>(left - reach)); x <= std::min(kWide - 1, static_cast<int>(right + reach) + 1); ++x) {
        const Point here{static_cast<float>(x) + 0.5f - a.x, (static_cast<float>(y) + 0.5f - a.y) * ratio};
        const float along = length > 0 ? std::clamp((here.x * way.x + here.y * way.y) / length, 0.f, 1.f) : 0;
        const Point off{here.x - way.x * along, here.y - way.y * along};
        const float square = off.x * off.x + off.y * off.y;
        if (square >= reach * reach) continue;
        const float far = std::sqrt(square), steep = far > 0 ? std::hypot(off.x, off.y * ratio) / far : 1;   // an edge is soft in each direction
        blend(x, y, brush.color, std::min(1.f, (reach - far) / (1.5f * steep)) * brush.strength);
      }
  }
  void dot(Point at, const Brush& brush) { stroke(at, at, brush); }

  const uint32_t* cut() {                                  // along the border of the area
    for (int y = 0; y < kHigh; ++y) {
      const int beside = static_cast<int>(std::abs(static_cast<float>(y) + 0.5f - kHigh / 2.f) * kWide / kHigh);
      std::fill_n(&pixels[place(0, y)], beside, 0);
      std::fill_n(&pixels[place(kWide - beside, y)], beside, 0);
    }
    return pixels.data();
  }

 private:
  static size_t place(int x, int y) { return static_cast<size_t>(y * kWide + x); }
  static uint8_t mixed(uint8_t from, uint8_t to, float share) { return static_cast<uint8_t>(std::lerp(from, to, share)); }
  void blend(int x, int y, Color color, float share) {
    uint32_t& pixel = pixels[place(x, y)];
    const auto part = [pixel, share](int shift, uint8_t to) { return static_cast<uint32_t>(mixed(pixel >> shift & 0xff, to, share)) << shift; };
    pixel = 0xff000000u | part(0, color.red) | part(8, color.green) | part(16, color.blue);
  }
  std::vector<uint32_t> pixels = std::vector<uint32_t>(size_t{kWide} * kHigh, 0xff000000u | kSilk.blue << 16 | kSilk.green << 8 | kSilk.red);
};

// ---- What is painted of a field, layer by layer

using Layer = void (*)(Paper&, Point, const Terrain&);

void ways(Paper& paper, Point at, uint8_t sides, const Paper::Brush& brush) {
  constexpr Point kSides[] = {{-0.5f, 0}, {0, 0.5f}, {0.5f, 0}, {0, -0.5f}};
  std::vector<Point> ends;
  for (unsigned side = 0; side < 4; ++side)
    if (sides >> side & 1) ends.push_back(at + kSides[side]);
  if (ends.size() == 2) return paper.stroke(ends[0], ends[1], brush);              // no corner in its middle
  for (const Point end : ends) paper.stroke(at, end, brush);
}

void soil(Paper& paper, Point at, const Terrain& land) {
  constexpr Color kSoils[] = {{}, {222, 216, 142}, {190, 206, 122}, {242, 222, 164}, {222, 198, 142}, {228, 212, 142}, {212, 218, 126}};
  if (land.soil != Terrain::Soil::Grass) paper.dot(at, {kSoils[static_cast<size_t>(land.soil)], 0.9f, 0.5f});
}
constexpr Color kShore{70, 136, 158}, kWater{138, 206, 220}, kVerge{168, 132, 84}, kRoad{248, 236, 198};
void shore(Paper& paper, Point at, const Terrain& land) {
  if (land.lake) paper.dot(at, {kShore, 0.95f});
  ways(paper, at, land.river, {kShore, 0.42f});
}
void water(Paper& paper, Point at, const Terrain& land) {
  if (land.lake) paper.dot(at, {kWater, 0.8f});
  ways(paper, at, land.river, {kWater, 0.27f});
}
void verge(Paper& paper, Point at, const Terrain& land) { ways(paper, at, land.road, {kVerge, 0.3f}); }
void road(Paper& paper, Point at, const Terrain& land) { ways(paper, at, land.road, {kRoad, 0.17f}); }

void tree(Paper& paper, Point at, Color leaves) {
  constexpr Color kLine{148, 164, 92};
  const Spot field{static_cast<int>(at.x), static_cast<int>(at.y)};
  const Point crown{at.x - 0.8f + 0.6f * lotOf(field, 20), at.y + 0.2f + 0.6f * lotOf(field, 21)};
  paper.dot(crown, {.color = kLine, .radius = 0.46f, .isFlat = false});
  paper.dot(crown, {.color = leaves, .radius = 0.32f, .isFlat = false});
}

void mountain(Paper& paper, Point at, float radius, int steps) {                   // upwards on the screen, ever thinner
  constexpr Color kLine{170, 144, 92}, kSlope{224, 206, 150};
  for (const auto& [color, rim] : {std::pair{kLine, 0.14f}, {kSlope, 0.f}})
    for (int i = 0; i <= steps; ++i) {
      const float up = static_cast<float>(i) * 0.35f;
      paper.dot({at.x - up, at.y + up}, {color, radius * (1 - static_cast<float>(i) / static_cast<float>(steps + 1)) + rim});
    }
}

void growth(Paper& paper, Point at, const Terrain& land) {
  switch (land.growth) {
    case Terrain::Growth::Forest:
    case Terrain::Growth::Bamboo:
    case Terrain::Growth::Grove: return tree(paper, at, {176, 194, 108});
    case Terrain::Growth::Pines: return tree(paper, at, {152, 182, 108});
    case Terrain::Growth::Hill: return mountain(paper, at, 0.7f, 2);
    case Terrain::Growth::Peak:
    case Terrain::Growth::Mountain: return mountain(paper, at, 0.9f, 6);
    default: return;
  }
}
constexpr Layer kLayers[] = {soil, shore, water, verge, road, growth};

// Painted once for all who show that area, and kept as long as one of them does.
class Painting : public std::enable_shared_from_this<Painting> {
 public:
  explicit Painting(int itsArea) : area(itsArea), work(std::make_unique<Work>()) {}
  void begin() {
    if (!std::exchange(begun, true)) next();
  }
  void show(const std::shared_ptr<Image>& image) {
    image->setPicture(picture);
    if (!picture) waiting.push_back(image);
  }

 private:
  struct Work {
    int done = 0;
    std::vector<Terrain> land{};
    Paper paper{};
  };

  void next() {
    timers().next([self = weak_from_this()] {
      if (const auto painting = self.lock()) painting->goOn();
    });
  }
  void goOn() {
    constexpr auto kAtOnce = std::chrono::milliseconds(2);
    constexpr int kAll = kSide * kSide * (1 + static_cast<int>(std::size(kLayers)));
    for (const auto start = std::chrono::steady_clock::now(); work->done < kAll; ++work->done) {
      if (work->done % 20 == 0 && std::chrono::steady_clock::now() - start > kAtOnce) return next();
      paint(work->done % (kSide * kSide), work->done / (kSide * kSide));
    }
    const std::string name = fmt::format("relief of area {}", area);
    picture = pictures::made(name, kWide, kHigh, work->paper.cut());
    pictures::drop(name);                                  // only this one keeps it
    work.reset();
    for (const auto& image : std::exchange(waiting, {}))
      if (const auto shown = image.lock()) shown->setPicture(picture);
  }
  void paint(int field, int layer) {                       // first it looks at the land
    const Spot spot{field / kSide + 1, kSide - field % kSide};         // what lies behind comes first
    if (layer == 0)
      work->land.push_back(terrain(Spot::before(area) + spot));
    else
      kLayers[layer - 1](work->paper, middleOf(spot), work->land[static_cast<size_t>(field)]);
  }

  int area;
  bool begun = false;
  std::unique_ptr<Work> work;
  PicturePtr picture;
  std::vector<std::weak_ptr<Image>> waiting;
};

class Relief : public Image {                              // a meadow until it is painted, which begins when it is first seen
 public:
  explicit Relief(std::shared_ptr<Painting> itsPainting) : painting(std::move(itsPainting)) {}

 private:
  void draw(Canvas& canvas) override {
    if (picture()) return Image::draw(canvas);
    painting->begin();
    const auto [wide, high] = size();
    canvas.polygon(std::array{Point{0, high / 2}, Point{wide / 2, high}, Point{wide, high / 2}, Point{wide / 2, 0}}, kSilk);
  }
  std::shared_ptr<Painting> painting;
};

struct Paintings {
  std::map<int, std::weak_ptr<Painting>> all{};
};
AppState<Paintings> paintings;

}  // namespace

NodePtr reliefOf(int area, const Projection& projection) {
  auto painting = paintings->all[area].lock();
  if (!painting) paintings->all[area] = painting = std::make_shared<Painting>(area);
  const auto relief = make<Relief>(painting);
  relief->setKeepsSize(true);
  relief->setSize({static_cast<float>(projection.stepX * 2 * kSide), static_cast<float>(projection.stepY * 2 * kSide)});
  relief->setAnchor({0.5f, 0.5f});
  relief->setPosition(projection.toScreen(Areas::middle(area)));
  painting->show(relief);
  return relief;
}
