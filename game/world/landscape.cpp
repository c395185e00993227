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

}  // namespace

int depthOf(Spot spot) { return std::max(0, spot.x - spot.y + 501); }

// The pictures of the land in a season, looked up once.
struct Landscape::Art {
  std::array<PicturePtr, 16> river{}, road{};              // by the sides that they touch
  std::array<PicturePtr, 5> soil{};
  std::array<PicturePtr, 11> growth{};
  PicturePtr cart{}, grass[2]{}, shore{}, edge{}, water{}, island{}, bridges[2]{};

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
    }
    const char* const kSoils[] = {"", "meadow", "moss", "sand", "rock"};
    for (size_t i = 1; i < soil.size(); ++i) soil[i] = dressed(kSoils[i]);
    const char* const kGrowths[] = {"", "orchard", "rocks", "reeds", "grove", "forest", "pines", "hill", "peak", "mountain"};
    for (size_t i = 1; i < std::size(kGrowths); ++i) growth[i] = dressed(kGrowths[i]);
    growth[static_cast<size_t>(Terrain::Growth::Boat)] = find("boat");
    cart = pictures::find("people/cart.png");
    grass[0] = dressed("grass-1");
    grass[1] = dressed("grass-2");
    shore = find("lake-shore");
    edge = find("lake-edge");
    water = find("lake-water");
    island = find("lake-island");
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
      pieces->add(art->growth[static_cast<size_t>(growth)], middle - Point{0, static_cast<float>(kPlane.stepY)});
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
  const auto isIsland = [&lakes](const Field& field) {     // the water around would cover it
    constexpr int kMost = 3;
    const auto [x, y] = field.spot;
    const Spot beside[] = {{x - 1, y}, {x + 1, y}, {x, y - 1}, {x, y + 1}};
    return !field.land.lake && std::ranges::count_if(beside, [&](Spot spot) { return lakes.contains(spot.castleId()); }) >= kMost;
  };
  layer([&](const Field& f) -> const PicturePtr& { return (f.spot.x + f.spot.y) % 2 ? none : art->grass[(f.spot.x / 2 + f.spot.y) & 1]; });
  layer([&](const Field& f) -> const PicturePtr& { return art->soil[static_cast<size_t>(f.land.soil)]; });
  const auto isLake = [&lakes](int x, int y) { return lakes.contains(Spot{x, y}.castleId()); };
  const auto lake = [&](const PicturePtr& picture) {       // with a small piece where fields only meet at a corner, so that banks run smoothly
    constexpr float kSmall = 0.68f;
    layer([&](const Field& f) -> const PicturePtr& { return f.land.lake ? picture : none; });
    for (const Field& field : fields)
      for (const int side : {-1, 1}) {
        const auto [x, y] = field.spot;
        if (!field.land.lake || !isLake(x + side, y + 1) || (isLake(x + side, y) && isLake(x, y + 1))) continue;
        const Point corner = kPlane.toScreen(middleOf(field.spot) + Point{static_cast<float>(side) / 2, 0.5f});
        soil->add(picture, {corner.x, corner.y - picture->size().height * kSmall / 2}, kSmall);
      }
  };
  lake(art->shore);
  lake(art->edge);
  layer([&](const Field& f) -> const PicturePtr& { return art->river[f.land.river]; });
  lake(art->water);
  layer([&](const Field& f) -> const PicturePtr& { return isIsland(f) ? art->island : none; });
  layer([&](const Field& f) -> const PicturePtr& { return art->road[f.land.road]; });
  layer([&](const Field& f) -> const PicturePtr& { return f.land.road && f.land.river ? art->bridges[f.land.road & Terrain::NW ? 0 : 1] : none; });
}
