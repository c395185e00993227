#include "game/world/landscape.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <set>

#include "engine/animation.h"
#include "engine/draw/canvas.h"
#include "game/config/screen.h"
#include "game/world/projection.h"
#include "game/world/terrain.h"

namespace {

Terrain::Growth lower(Terrain::Growth growth) {            // what stands behind a mountain must be seen
  return growth == Terrain::Growth::Mountain || growth == Terrain::Growth::Peak ? Terrain::Growth::Hill : growth;
}

constexpr const char* kSides[] = {"nw", "ne", "se", "sw"};

bool stirs(Spot spot) { return lotOf(spot, 36) < 0.55f; }   // where water moves; elsewhere it is still
bool blossoms(Spot spot) { return lotOf({spot.x / 2, spot.y / 2}, 46) < 0.5f; }               // a wood, some fields at a time

std::string lifeOf(Terrain::Growth growth, Spot spot) {     // of a wood: trees in blossom shed their petals, most others sway
  constexpr float kSway = 0.9f;
  if (growth != Terrain::Growth::Forest && growth != Terrain::Growth::Pines) return {};
  if (blossoms(spot)) return "land_petals";
  if (lotOf(spot, 36) >= kSway) return {};
  return growth == Terrain::Growth::Forest ? "land_wood" : "land_pines";
}

float sizeOf(Terrain::Growth growth, Spot spot) {          // no two mountains are alike
  const bool isHigh = growth >= Terrain::Growth::Hill && growth <= Terrain::Growth::Mountain;
  return isHigh ? 0.78f + 0.36f * lotOf(spot, 31) : 1;
}

}  // namespace

int depthOf(Spot spot) { return std::max(0, spot.x - spot.y + 501); }

// The pictures of the land in a season, looked up once.
struct Landscape::Art {
  std::array<PicturePtr, 16> river{}, otherRiver{}, road{};            // by the sides that they touch
  std::array<std::array<PicturePtr, 3>, 16> bank{}, water{};   // of lakes, for a corner, by the fields around it: three courses of the shore
  std::array<std::array<PicturePtr, 2>, 7> soil{};
  std::array<std::array<PicturePtr, 2>, 11> growth{};      // woods have another one, where many trees blossom
  PicturePtr grass[2]{}, acres[2]{}, shore{}, deep[3]{}, afloat{}, mouth[4]{}, bridges[2]{};
  std::string look;                                        // of crowns that sway

  explicit Art(std::string_view season) : look(season.empty() ? "" : fmt::format("+{}", season.substr(0, season.size() - 1))) {
    const auto find = [](std::string_view name) { return pictures::find(fmt::format("world/{}.png", name)); };
    const auto dressed = [&](std::string_view name) { return find(fmt::format("{}{}", season, name)); };
    for (unsigned sides = 1; sides < 16; ++sides) {
      const bool blind = (sides & (sides - 1)) == 0;       // a straight one, whose other end lies below a mountain or a town
      std::string way;
      for (unsigned side = 0; side < 4; ++side)
        if ((sides >> side & 1) || (blind && (sides >> (side ^ 2) & 1))) way += std::string("-") + kSides[side];
      river[sides] = find("river" + way);
      otherRiver[sides] = std::popcount(sides) == 2 ? find("river" + way + "-b") : river[sides];
      road[sides] = find("road" + way);
      for (size_t i = 0; const char* const course : {"", "-b", "-c"}) {
        if (sides < 15) bank[sides][i] = find(fmt::format("bank-{}{}", sides, course));
        water[sides][i++] = find(fmt::format("water-{}{}", sides, sides < 15 ? course : ""));
      }
    }
    const char* const kSoils[] = {"", "meadow", "moss", "sand", "rock", "heath", "meadow"};
    for (size_t i = 1; i < soil.size(); ++i) soil[i] = {dressed(kSoils[i]), dressed(std::string(kSoils[i]) + "-b")};
    const char* const kGrowths[] = {"", "orchard", "rocks", "reeds", "grove", "bamboo", "forest", "pines", "hill", "peak", "mountain"};
    for (size_t i = 1; i < std::size(kGrowths); ++i) {
      const bool isWood = i == static_cast<size_t>(Terrain::Growth::Forest) || i == static_cast<size_t>(Terrain::Growth::Pines);
      growth[i] = {dressed(kGrowths[i]), dressed(std::string(kGrowths[i]) + (isWood ? "-b" : ""))};
    }
    grass[0] = dressed("grass-1");
    grass[1] = dressed("grass-2");
    acres[0] = dressed("acre-1");
    acres[1] = dressed("acre-2");
    shore = dressed("lake-shore");
    for (size_t i = 0; const char* const waves : {"", "-b", "-c"}) deep[i++] = find(fmt::format("lake-deep{}", waves));
    afloat = dressed("afloat");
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
  void addLayer(const std::vector<Field>& fields, auto&& pictureOf) {      // over the whole land, so that pieces melt into each other
    for (const Field& field : fields)
      if (const PicturePtr& picture = pictureOf(field)) addFlat(picture, field.middle);
  }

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

Landscape::Landscape(const Widget& belowFrames, const Widget& aboveThem, const Widget& theStanding, IsTaken taken)
    : soil(make<Pieces>()), water(make<Pieces>()), standing(theStanding), isTaken(std::move(taken)) {
  belowFrames.add(soil);
  aboveThem.add(water);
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
  movedBefore.swap(moving);
  drawGrowth(fields);
  drawSoil(fields);
  drawWater(fields);
  for (const auto& [field, old] : movedBefore) old.node->remove();
  movedBefore.clear();
}

void Landscape::move(const Field& field, const std::string& animation, const std::string& movement, Node& on) {
  const int64_t id = field.spot.castleId();
  const std::string name = animation + movement;
  if (const auto known = movedBefore.find(id); known != movedBefore.end() && known->second.name == name) {
    moving.insert(movedBefore.extract(known));             // goes on
    return;
  }
  const AnimationPtr made = Animation::of(animation);
  made->setAnchor({});
  made->setPosition(field.middle);
  made->play(movement);
  made->skipTo(lotOf(field.spot, 37));
  on.add(made);
  moving[id] = {name, made};
}

void Landscape::drawGrowth(const std::vector<Field>& fields) {
  std::map<int, std::shared_ptr<Pieces>> before;
  before.swap(rows);
  for (const Field& field : fields) {
    const auto& [spot, row, middle, land] = field;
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
    if (growth != Terrain::Growth::None && growth < Terrain::Growth::Boat)
      pieces->add(art->growth[static_cast<size_t>(growth)][blossoms(spot)],
                  middle - Point{12 - 24 * lotOf(spot, 32), static_cast<float>(kPlane.stepY)}, sizeOf(growth, spot));
    if (growth == Terrain::Growth::Cart) move(field, "land_cart", land.road & Terrain::NW ? "nw-se" : "ne-sw", *pieces);
    if (growth == Terrain::Growth::Boat) move(field, "land_boat", {}, *pieces);
    if (const std::string life = lifeOf(growth, spot); !life.empty()) move(field, life + art->look, {}, *pieces);
  }
  for (const auto& [row, pieces] : before) pieces->remove();
}

void Landscape::drawSoil(const std::vector<Field>& fields) {
  const PicturePtr none;
  soil->clear();
  const auto layer = [&](auto&& pictureOf) { soil->addLayer(fields, pictureOf); };
  layer([&](const Field& f) -> const PicturePtr& { return (f.spot.x + f.spot.y) % 2 ? none : art->grass[lotOf(f.spot, 33) < 0.5f]; });
  layer([&](const Field& f) -> const PicturePtr& { return art->soil[static_cast<size_t>(f.land.soil)][lotOf(f.spot, 45) < 0.5f]; });
  layer([&](const Field& f) -> const PicturePtr& { return f.land.soil == Terrain::Soil::Acre ? art->acres[lotOf(f.spot, 41) < 0.5f] : none; });
}

void Landscape::drawWater(const std::vector<Field>& fields) {
  const PicturePtr none;
  water->clear();
  const auto layer = [&](auto&& pictureOf) { water->addLayer(fields, pictureOf); };
  std::set<int64_t> lakes;
  for (const Field& field : fields)
    if (field.land.lake) lakes.insert(field.spot.castleId());
  const auto isLake = [&lakes](Spot at) { return lakes.contains(at.castleId()); };
  constexpr unsigned kAll = 15;
  struct Corner {
    Point at{};
    unsigned wet = 0;                                      // which fields around it are water, from the left with the clock
    size_t course = 0;                                     // of its shore
  };
  std::vector<Corner> corners;                             // so that one line runs around all that meet
  for (const auto& [spot, row, middle, land] : fields) {
    const auto [x, y] = spot;
    const unsigned wet = isLake(spot) | isLake({x, y + 1}) << 1 | isLake({x + 1, y + 1}) << 2 | isLake({x + 1, y}) << 3;
    if (wet) corners.push_back({kPlane.toScreen(middleOf(spot) + Point{0.5f, 0.5f}), wet, static_cast<size_t>(lotOf(spot, 34) * 3)});
  }
  const auto isByShore = [&isLake](const Field& f) {
    const auto [x, y] = f.spot;
    return f.land.lake && !(isLake({x - 1, y}) && isLake({x + 1, y}) && isLake({x, y - 1}) && isLake({x, y + 1}));
  };
  layer([&](const Field& f) -> const PicturePtr& { return isByShore(f) ? art->shore : none; });
  for (const Corner& corner : corners)
    if (corner.wet != kAll) water->addFlat(art->bank[corner.wet][corner.course], corner.at);
  for (const Field& field : fields) drawRiver(field, isLake);
  for (const Corner& corner : corners) water->addFlat(art->water[corner.wet][corner.course], corner.at);
  for (const Corner& corner : corners)
    if (corner.wet == kAll) water->addFlat(art->deep[corner.course], corner.at);
  constexpr float kAfloat = 0.3f;
  for (const Field& field : fields)
    if (isByShore(field) && lotOf(field.spot, 42) < kAfloat)
      water->addFlat(art->afloat, field.middle + Point{40 * lotOf(field.spot, 43) - 20, 20 * lotOf(field.spot, 44) - 10});
  for (const Field& field : fields)
    if (field.land.lake && field.land.growth != Terrain::Growth::Boat && stirs(field.spot)) move(field, "land_lake", {}, *water);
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
  const bool isOther = !land.road && lotOf(spot, 35) < 0.5f;
  water->addFlat((isOther ? art->otherRiver : art->river)[land.river], middle);
  const auto name = [](unsigned side) { return kSides[std::countr_zero(side)]; };
  if (std::popcount(land.river) == 2 && !land.road && stirs(spot))
    move(field, "land_river", fmt::format("{}-{}", name(land.inflow), name(land.river ^ land.inflow)), *water);
  for (unsigned side = 0; side < 4; ++side)
    if (mouths >> side & 1) water->addFlat(art->mouth[side ^ 2], kPlane.toScreen(middleOf(beside[side])));
}
