#include "game/world/lands.h"

#include <algorithm>
#include <cmath>

#include "engine/action.h"
#include "engine/animation.h"
#include "engine/log.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "game/config/config_data.h"
#include "game/config/screen.h"
#include "game/core/server_time.h"
#include "game/player/boss_unrest.h"
#include "game/player/lord.h"
#include "game/player/task.h"
#include "game/state/season.h"
#include "game/world/land_look.h"
#include "game/world/landscape.h"
#include "game/world/overlays.h"
#include "game/world/projection.h"
#include "game/world/world.h"

namespace {

using overlays::Layer;

int64_t idOf(Spot spot) { return spot.castleId(); }

// ---- What hangs on a land

AnimationPtr effect(std::string_view name, Point anchor, float scale = 1) {
  const AnimationPtr made = Animation::of(name);
  made->setAnchor(anchor);
  made->setScale(scale);
  made->play();
  return made;
}

NodePtr image(std::string_view name, Point anchor) {
  const auto made = make<Image>(name);
  made->setAnchor(anchor);
  return made;
}

void addLook(const Land& land) {
  const float half = static_cast<float>(lookSide(land)) / 2;
  const Point middle = land.middle(), lowerCorner{middle.x + half, middle.y - half};
  overlays::put("look", land.castleId(), {lowerCorner, Layer::Lands, depthOf(land.spot())}, landLook(land));
}

void addName(const Land& land) {
  const NodePtr plate = layouts::make("land_name");
  Widget(plate)["name"].text(titleOf(land)).color(titleColorOf(land));
  const Point middle = land.middle();
  overlays::put("name", land.castleId(), {{middle.x + 0.25f, middle.y - 0.25f}, Layer::Names, 2}, plate);
}

void addFrame(const Land& land) {                          // in the colour of whom the land around it serves
  const bool inCentre = currentSeason().imperial && land.spot().isCentral(), isTown = land.type() == LandType::TOWN;
  const bool isOwn = idOf(land.spot()) == idOf(Spot::of(Uinfo::getCastleId()));
  if (!isTown && !isOwn && !(inCentre && land.kind().isCity())) return;
  const int holder = inCentre ? land.owner().value_or(0) : land.state(), side = land.side();
  const int fields = inCentre && !isTown ? side : side + 2;
  const std::string look = isOwn ? "own" : std::to_string(holder >= 1 && holder <= 3 ? holder : 0);
  const auto frame = make<Image>(fmt::format("map/frame/main_area_{}.png", look));
  frame->setKeepsSize(true);
  frame->setSize({static_cast<float>(fields * 2 * kPlane.stepX), static_cast<float>(fields * 2 * kPlane.stepY)});
  overlays::put("frame", land.castleId(), {land.middle(), Layer::Soil}, frame);
}

void addShield(const Land& land) {                         // a dome, until its protection ends
  if (!land.kind().isCity() || !land.isProtected()) return;
  constexpr struct {
    const char* name;
    Point anchor;
    float scale;
  } kDomes[] = {{"block11", {0.5f, 0.15f}, 1}, {"block22", {0.5f, 0.1f}, 1}, {"block33", {0.5f, 0.2f}, 1.3f}};
  const auto& [name, anchor, scale] = kDomes[land.side() - 1];
  const AnimationPtr dome = effect(name, anchor, scale);
  if (!land.isProtectedForEver()) dome->run(sequence(wait(static_cast<double>(land.protectedUntil() - getSvcTime())), removeSelf()));
  overlays::put("shield", land.castleId(), {land.middle(), Layer::Names, 1}, dome);
}

void addFights(const Land& land) {
  const Point middle = land.middle();
  const auto side = static_cast<float>(land.side());
  if (land.row["is_under_atk"].whole() > 0)
    overlays::put("fight", land.castleId(), {middle, Layer::Names, 1}, effect("The battle_2", {0.5f, -0.2f}, 1.1f));
  const bool burns = land.row["is_def"].whole() > 0 && land.row["is_defeat"].whole() > 0;
  const bool isCapital = land.kind().tap == LandKind::Tap::Capital;
  if (land.kind().isCity() && (burns || (isCapital && Uinfo::checkBossUnrestInfo())))
    overlays::put("fire", land.castleId(), {middle, Layer::Lands, depthOf(land.spot())}, effect("The battle_1", {0.43f, 0.3f}, 1.3f * side));
}

void addSigns(const Land& land) {
  const Point middle = land.middle();
  const auto side = static_cast<float>(land.side());
  const Point left{middle.x - side / 4, middle.y - side / 4}, right{middle.x + side / 4, middle.y + side / 4};
  if (const int64_t buff = land.row["act_buff"]["act_184_buff"].whole())
    overlays::put("buff", land.castleId(), {middle, Layer::Names, 1}, effect(buff == 1 ? "city_buff" : "city_debuff", {0.5f, 0.46f}, 1.3f));
  if (const int flag = land.row["flag"].as<int>(); flag >= 1 && flag <= 6 && land.type() == LandType::CASTLE)
    overlays::put("season flag", land.castleId(), {right, Layer::Lands, depthOf(land.spot())},
                  effect(fmt::format("season_flag_{:02}", flag), {0, 0}));
  if (land.isAttacked())                                   // a state has declared war on it
    overlays::put("target", land.castleId(), {left, Layer::Names, 3}, image("ui/icon/myflag.png", {0.5f, 0}));
  else if (land.isGathered())
    overlays::put("harvest", land.castleId(), {left, Layer::Names, 3}, image("ui_hp/icon/icon_0234.jpg", {0.5f, 0}));
}

void pointAt(const Land& land) { overlays::put("guide", land.castleId(), {land.middle(), Layer::Names, 10}, effect("guide001", {0.5f, 0}, 0.6f)); }

bool isAskedFor(const Land& land) {                        // by a task: bandits of its level, or any place that is free to gather at
  constexpr int kDefeatBandits = 34, kGather = 1000;
  if (land.kind().group == LandKind::Group::Resource) return !land.isGathered() && UinfoInterface::hasTaskByType(kGather);
  if (land.type() != LandType::BANDITS) return false;
  const Task task{UinfoInterface::hasTaskByType(kDefeatBandits)};
  return task && task.guide()["typeneed"].whole() == land.level();
}

void build(const Land& land) {
  if (land.kind().group != LandKind::Group::Open) {
    addFrame(land);
    addLook(land);
    addName(land);
  }
  addShield(land);
  addFights(land);
  addSigns(land);
  if (isAskedFor(land)) pointAt(land);
  for (const LandPart::Make& make : LandPart::all()) make(land);
}

// ---- Which of them

bool isInSight(const Land& land, Point centre) {           // or will be, once the map has moved by a field
  constexpr float kAhead = 140, kHighest = 260;
  const Size window = WIN_SIZE();
  const auto side = static_cast<float>(land.side());
  const Point away = kPlane.toScreen(land.middle()) - kPlane.toScreen(centre);
  const float beside = window.width / 2 + 136 * side, below = window.height / 2 + kHighest, above = window.height / 2 + 68 * side;
  return std::abs(away.x) < beside + kAhead && away.y > -below - kAhead && away.y < above + kAhead;
}

}  // namespace

LandChange changeOf(const LandMap& standing, const LandMap& wanted) {
  LandChange change;
  for (const auto& [id, land] : standing)
    if (const auto now = wanted.find(id); now == wanted.end() || now->second.row != land.row) change.gone.push_back(id);
  for (const auto& [id, land] : wanted)
    if (const auto before = standing.find(id); before == standing.end() || before->second.row != land.row) change.fresh.push_back(id);
  return change;
}

std::vector<Spot> Lands::around(Point centre) {
  constexpr float kReach = 4, kBeside = 1, kBelow = 3;     // kReach: the map asks again after that many fields; what stands reaches over its own
  const Size window = WIN_SIZE();
  const auto wide = static_cast<float>(window.width / 2 / kPlane.stepX) + kBeside,
             high = static_cast<float>(window.height / 2 / kPlane.stepY) + kBelow;
  const int most = static_cast<int>((wide + high) / 2 + kReach) + 1, x = static_cast<int>(centre.x), y = static_cast<int>(centre.y);
  std::vector<Spot> all;
  for (int column = -most; column <= most; ++column)
    for (int row = -most; row <= most; ++row) {
      const Spot spot{x + column, y + row};
      const auto along = static_cast<float>(std::abs(column + row)), up = static_cast<float>(std::abs(row - column));
      const bool isSeen = along <= wide + 2 * kReach && up <= high + 2 * kReach;
      if (isSeen && spot.isInWorld()) all.push_back(spot);
    }
  return all;
}

void Lands::take(const std::vector<Spot>& asked, const std::vector<Land>& answer) {
  told = asked;
  for (const Spot spot : asked) known.erase(idOf(spot));
  for (const Land& land : answer)
    if (land.kind().group != LandKind::Group::Unknown) known[idOf(land.spot())] = land;
  forgetFar(centre);
  covered.clear();
  for (const auto& [id, land] : known)
    for (const Spot spot : land.fields()) covered[idOf(spot)] = id;
  show(centre);
}

void Lands::forgetFar(Point from) {
  constexpr float kFar = 30;
  std::erase_if(known, [from](const auto& entry) {
    const Point at = entry.second.middle();
    return std::max(std::abs(at.x - from.x), std::abs(at.y - from.y)) > kFar;
  });
}

void Lands::show(Point newCentre) {
  centre = newCentre;
  LandMap wanted;
  for (const LandMap* const lands : {&places, &known})     // the first one on a field counts
    for (const auto& [id, land] : *lands)
      if (isInSight(land, centre)) wanted.emplace(id, land);
  const auto [gone, fresh] = changeOf(standing, wanted);
  for (const int64_t id : gone) overlays::dropAll(id);
  for (const int64_t id : fresh) Errors::guarded("Lands", [&] { build(wanted.at(id)); }, Errors::Harm::Slight);
  standing = std::move(wanted);
}

void Lands::redraw(std::initializer_list<int> types) {
  std::erase_if(standing, [types](const auto& entry) {
    const bool isOld = std::ranges::count(types, entry.second.type()) > 0;
    if (isOld) overlays::dropAll(entry.first);
    return isOld;
  });
  show(centre);
}

void Lands::cover(LandMap now) {
  places = std::move(now);
  show(centre);
}

const Land* Lands::at(Spot spot) const {
  if (const auto place = places.find(idOf(spot)); place != places.end()) return &place->second;
  const auto found = covered.find(idOf(spot));
  return found == covered.end() ? nullptr : &known.at(found->second);
}

bool Lands::hasTold(Spot spot) const { return std::ranges::count(told, spot) > 0; }

void World::pointAtCounsellors(int level) {
  for (const Land& land : lands())
    if (land.type() == LandType::COUNSELLOR && land.ownLevel() == level && overlays::find("look", land.castleId())) pointAt(land);
}
