#include "game/world/landscape.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <set>

#include "engine/draw/canvas.h"
#include "game/config/screen.h"
#include "game/world/projection.h"
#include "game/world/terrain.h"

namespace {

Terrain::Growth lower(Terrain::Growth growth) {            // what stands behind a mountain must be seen
  return growth == Terrain::Growth::Mountain || growth == Terrain::Growth::Peak ? Terrain::Growth::Hill : growth;
}

float sizeOf(Terrain::Growth growth, Spot spot) {          // no two mountains are alike
  const bool isHigh = growth >= Terrain::Growth::Hill && growth <= Terrain::Growth::Mountain;
  return isHigh ? 0.78f + 0.36f * lotOf(spot, 31) : 1;
}

}  // namespace

int depthOf(Spot spot) { return std::max(0, spot.x - spot.y + 501); }

// The pictures of the land in a season, looked up once.
struct Landscape::Art {
  std::array<PicturePtr, 16> river{}, road{};              // by the sides that they touch
  std::array<PicturePtr, 16> bank{}, water{};              // of lakes, for a corner, by the fields around it
  std::array<PicturePtr, 5> soil{};
  std::array<PicturePtr, 11> growth{};
  PicturePtr cart{}, grass[2]{}, shore{}, deep{}, mouth[4]{}, bridges[2]{};

  explicit Art(std::string_view season) {
    const auto find = [](std::string_view name) { return pictures::find(fmt::format("world/{}.png", name)); };
    const auto dressed = [&](std::string_view name) { return find(fmt::format("{}{}", season, name)); };
    const char* const kSides[] = {"nw", "ne", "se", "sw"};
    for (unsigned sides = 1; sides < 16; ++sides) {
      const bool blind = (sides & (sides - 1)) == 0;       // a straight one, whose other end lies below a mountain or a town
      std::string way;
      for (unsigned side = 0; side < 4; ++side)
        if ((sides >> side & 1) || (blind && (sides >> (side ^ 2) & 1))) way += std::string("-") + kSides[side];
      river[sides] = find("river" + way);
      road[sides] = find("road" + way);
      if (sides < 15) bank[sides] = find(fmt::format("bank-{}", sides));
      water[sides] = find(fmt::format("water-{}", sides));
    }
    const char* const kSoils[] = {"", "meadow", "moss", "sand", "rock"};
    for (size_t i = 1; i < soil.size(); ++i) soil[i] = dressed(kSoils[i]);
    const char* const kGrowths[] = {"", "orchard", "rocks", "reeds", "grove", "forest", "pines", "hill", "peak", "mountain"};
    for (size_t i = 1; i < std::size(kGrowths); ++i) growth[i] = dressed(kGrowths[i]);
    growth[static_cast<size_t>(Terrain::Growth::Boat)] = find("boat");
    cart = pictures::find("people/cart.png");
    grass[0] = dressed("grass-1");
    grass[1] = dressed("grass-2");
    shore = dressed("lake-shore");
    deep = find("lake-deep");
    for (size_t side = 0; side < std::size(kSides); ++side) mouth[side] = find(fmt::format("mouth-{}", kSides[side]));
    bridges[0] = find("bridge-nw-se");
    bridges[1] = find("bridge-ne-sw");
  }
};

class Landscape::Pieces : public Node {
 public:
  void clear() {
    all.clear();
    redraw();
  }
  void add(const PicturePtr& picture, Point lowerMiddle, float scale = 1) {
    const float width = picture->size().width * scale, height = picture->size().height * scale;
    all.push_back({picture.get(), {lowerMiddle.x - width / 2, lowerMiddle.y, width, height}});
  }
  void addFlat(const PicturePtr& picture, Point middle) { add(picture, {middle.x, middle.y - picture->size().height / 2}); }

 private:
  struct Piece {
    const Picture* picture;
    Rect box;
  };
  void draw(Canvas& canvas) override {
    for (const Piece& piece : all) canvas.picture(*piece.picture, piece.box);
  }
  std::vector<Piece> all;
};

Landscape::Landscape(const Widget& below, const Widget& theStanding, std::function<bool(Spot)> taken)
    : soil(make<Pieces>()), standing(theStanding), isTaken(std::move(taken)) {
  below.add(soil);
}

bool Landscape::show(Point centre) {
  const int newSum = static_cast<int>(std::lround(centre.x + centre.y)), newDifference = static_cast<int>(std::lround(centre.x - centre.y));
  if (newSum == sum && newDifference == difference) return false;
  sum = newSum;
  difference = newDifference;
  redraw();
  return true;
}

std::vector<Landscape::Field> Landscape::inSight() const {
  constexpr float kBeside = 184, kAbove = 96, kHigh = 160; // how far pieces reach over their fields
  const Size window = WIN_SIZE();
  const auto fields = [](float points, double step) { return static_cast<int>(points / step) + 1; };
  const int wide = fields(window.width / 2 + kBeside, kPlane.stepX), up = fields(window.height / 2 + kAbove, kPlane.stepY),
            down = fields(window.height / 2 + kHigh, kPlane.stepY);
  std::vector<Field> all;
  for (int row = difference - up; row <= difference + down; ++row)
    for (int along = sum - wide + ((sum - wide + row) & 1); along <= sum + wide; along += 2) {
      const Spot spot{(along + row) / 2, (along - row) / 2};
      Field& field = all.emplace_back(spot, row, kPlane.toScreen(middleOf(spot)), terrain(spot));
      if (!isTaken(spot)) continue;
      field.land.growth = Terrain::Growth::None;
      field.land.lake = false;                             // whoever settles there has an island
    }
  return all;
}

void Landscape::wear(int season) {
  constexpr const char* kFolders[] = {"spring/", "", "autumn/", "winter/"};
  const auto before = std::exchange(art, std::make_shared<Art>(kFolders[std::clamp(season, 1, 4) - 1]));   // kept until nothing shows it
  redraw();
}

void Landscape::redraw() {
  constexpr int kSummer = 2;
  if (!art) return wear(kSummer);
  const std::vector<Field> fields = inSight();
  drawGrowth(fields);
  drawSoil(fields);
}

void Landscape::drawGrowth(const std::vector<Field>& fields) {
  constexpr float kCart = 0.6f, kCartBelow = 14;           // its size, and how far its wheels stand below the middle of the road
  std::map<int, std::shared_ptr<Pieces>> before;
  before.swap(rows);
  for (const auto& [spot, row, middle, land] : fields) {
    std::shared_ptr<Pieces>& pieces = rows[row];
    if (!pieces) {
      if (const auto known = before.extract(row))
        pieces = known.mapped();
      else {
        pieces = make<Pieces>();
        pieces->setOrder(depthOf(spot));
        standing.add(pieces);
      }
      pieces->clear();
    }
    const bool hides = isTaken({spot.x - 1, spot.y + 1}) || isTaken({spot.x - 1, spot.y}) || isTaken({spot.x, spot.y + 1});
    const Terrain::Growth growth = hides ? lower(land.growth) : land.growth;
    if (growth == Terrain::Growth::Cart)
      pieces->add(art->cart, middle - Point{0, kCartBelow}, kCart);
    else if (growth != Terrain::Growth::None)
      pieces->add(art->growth[static_cast<size_t>(growth)], middle - Point{12 - 24 * lotOf(spot, 32), static_cast<float>(kPlane.stepY)},
                  sizeOf(growth, spot));
  }
  for (const auto& [row, pieces] : before) pieces->remove();
}

void Landscape::drawSoil(const std::vector<Field>& fields) {
  soil->clear();
  const auto layer = [&](auto&& pictureOf) {               // each lies over the whole land, so that pieces melt into each other
    for (const Field& field : fields)
      if (const PicturePtr& picture = pictureOf(field)) soil->addFlat(picture, field.middle);
  };
  const PicturePtr none;
  std::set<int64_t> lakes;
  for (const Field& field : fields)
    if (field.land.lake) lakes.insert(field.spot.castleId());
  layer([&](const Field& f) -> const PicturePtr& { return (f.spot.x + f.spot.y) % 2 ? none : art->grass[lotOf(f.spot, 33) < 0.5f]; });
  layer([&](const Field& f) -> const PicturePtr& { return art->soil[static_cast<size_t>(f.land.soil)]; });
  const auto isLake = [&lakes](Spot at) { return lakes.contains(at.castleId()); };
  constexpr unsigned kAll = 15;
  struct Corner {
    Point at{};
    unsigned wet = 0;                                      // which fields around it are water, from the left with the clock
  };
  std::vector<Corner> corners;                             // so that one line runs around all that meet
  for (const auto& [spot, row, middle, land] : fields) {
    const auto [x, y] = spot;
    const unsigned wet = isLake(spot) | isLake({x, y + 1}) << 1 | isLake({x + 1, y + 1}) << 2 | isLake({x + 1, y}) << 3;
    if (wet) corners.push_back({kPlane.toScreen(middleOf(spot) + Point{0.5f, 0.5f}), wet});
  }
  layer([&](const Field& f) -> const PicturePtr& {
    const auto [x, y] = f.spot;
    const bool isInside = isLake({x - 1, y}) && isLake({x + 1, y}) && isLake({x, y - 1}) && isLake({x, y + 1});
    return f.land.lake && !isInside ? art->shore : none;
  });
  for (const Corner& corner : corners)
    if (corner.wet != kAll) soil->addFlat(art->bank[corner.wet], corner.at);
  for (const Field& field : fields) drawRiver(field, isLake);
  for (const Corner& corner : corners) soil->addFlat(art->water[corner.wet], corner.at);
  for (const Corner& corner : corners)
    if (corner.wet == kAll) soil->addFlat(art->deep, corner.at);
  layer([&](const Field& f) -> const PicturePtr& { return art->road[f.land.road]; });
  layer([&](const Field& f) -> const PicturePtr& { return f.land.road && f.land.river ? art->bridges[f.land.road & Terrain::NW ? 0 : 1] : none; });
}

void Landscape::drawRiver(const Field& field, const std::function<bool(Spot)>& isLake) {
  const auto& [spot, row, middle, land] = field;
  if (!land.river) return;
  const Spot beside[] = {{spot.x - 1, spot.y}, {spot.x, spot.y + 1}, {spot.x + 1, spot.y}, {spot.x, spot.y - 1}};
  unsigned mouths = 0;                                     // the sides on which it runs into a lake, whose water begins behind the edge
  for (unsigned side = 0; side < 4; ++side)
    if ((land.river >> side & 1) && isLake(beside[side])) mouths |= 1u << side;
  if (mouths == land.river && !land.road) return;          // from a lake to a lake: that is a headland
  soil->addFlat(art->river[land.river], middle);
  for (unsigned side = 0; side < 4; ++side)
    if (mouths >> side & 1) soil->addFlat(art->mouth[side ^ 2], kPlane.toScreen(middleOf(beside[side])));
}
