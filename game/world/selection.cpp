#include "game/world/selection.h"

#include "engine/animation.h"
#include "engine/ui/layout.h"
#include "game/config/lookups.h"
#include "game/core/server_time.h"
#include "game/player/records.h"
#include "game/player/wild_wins.h"
#include "game/state/season.h"
#include "game/ui/countdown.h"
#include "game/ui/managers.h"
#include "game/world/capital.h"
#include "game/world/landscape.h"
#include "game/world/map_lessons.h"
#include "game/world/overlays.h"
#include "game/world/projection.h"
#include "game/world/territory.h"

namespace {

using overlays::Layer;
using World::Opens;

constexpr struct {
  const char* movement;
  float x, y;                                              // of its corner, from the middle
  int depth;                                               // behind what stands there, or before it
} kCorners[] = {{"upper_right", -1, 1, -1}, {"upper_left", -1, -1, 0}, {"lower_right", 1, 1, 0}, {"lower_left", 1, -1, 1}};

void openWindow(const Land& land, Point at) {
  if (land.kind().isCity()) overlays::showInfo(land.castleId(), false);          // the window stands in their place
  openDialog("CastleInfoWindow", land.row, Json::array({at.x, at.y}));
}

bool isInCentre(Spot spot) { return currentSeason().imperial && spot.isCentral(); }

Land emptyLand(Spot spot, int type) {
  return {Json::map({{"land_type", type},
                     {"land_lv", 0},
                     {"cqr_uid", 0},
                     {"pos_x", spot.x},
                     {"pos_y", spot.y},
                     {"castle_id", spot.castleId()},
                     {"castle_name2", ConfigData::getWildName(type)}})};
}

}  // namespace

void Selection::choose(Spot spot, Opens opens) {
  clear();
  const Land* const found = lands.at(spot);
  if (!found) return chooseEmpty(spot, opens);
  const Land land = *found;                                // it may be drawn anew, or leave, in what follows
  chosen = land.spot();
  view.scrollTo(land.middle());
  if (land.kind().group != LandKind::Group::Castle) tellProtection(land);
  mark(land.middle(), land.side(), land.castleId());
  if (land.kind().isCity()) overlays::find("name", land.castleId()).hide();
  if (opens != Opens::Everything) return open(land, spot, opens);
  explainFirst(land.type() == LandType::TOWN                    ? MapLesson::Town
               : land.kind().group == LandKind::Group::Resource ? MapLesson::Resource
                                                                : MapLesson::None,
               lasting.guard([=, this] { open(land, spot, opens); }));
}

void Selection::chooseEmpty(Spot spot, Opens opens) {
  chosen = spot;
  isEarly = !lands.hasTold(spot);
  const Point middle = middleOf(spot);
  const Land plain = emptyLand(spot, isInCentre(spot) && Territory::mayOccupy(spot) ? LandType::OPEN : LandType::PLAIN);
  mark(middle, 1, plain.castleId());
  view.scrollTo(middle);
  const bool isForHisState = plain.type() == LandType::OPEN;         // he sees at once that it can be taken, also after a jump
  if (opens == Opens::Everything || isForHisState) openWindow(plain, middle);
}

void Selection::open(const Land& land, Spot tapped, Opens opens) const {
  const bool isCastle = land.kind().group == LandKind::Group::Castle;
  if (opens == Opens::Nothing || (opens == Opens::Castles && !isCastle)) return;
  const Widget look = overlays::find("look", land.castleId());
  switch (land.kind().tap) {
    case LandKind::Tap::Attack:
      return openDialog("SetAtkInfo", "pvp", Json::array({land.row, WildWins{Uinfo::getInfoFromLocal(InfoType::WILD_WINS)}.level()}), Json(), look);
    case LandKind::Tap::Gather:
      if (!isInCentre(tapped)) return openDialog("ModAtkRes", Json::array({land.row}));
      break;
    case LandKind::Tap::Detail: return openDialog("CheckCstInfo", land.row, look);
    case LandKind::Tap::Mystery:                           // on a field that is fought for it is one of several things to do
      if (!land.isAttacked() || land.row["ready"].flag()) return openDialog("MysPlace", land.row);
      break;
    case LandKind::Tap::Capital:
      if (!Capital::opensWindow()) return Capital::openDetail(land);
      break;
    case LandKind::Tap::Window: break;
  }
  openWindow(land, land.middle());
}

void Selection::mark(Point middle, int side, const Json& castleId) {
  const float half = static_cast<float>(side) / 2;
  const int here = depthOf(Spot::of(castleId));
  for (const auto& [movement, x, y, depth] : kCorners) {
    const AnimationPtr corner = Animation::of("selected");
    corner->setAnchor({0.5f, 0.15f});
    corner->play(movement);
    overlays::put(movement, castleId, {{middle.x + x * half, middle.y + y * half}, Layer::Lands, here + depth}, corner);
  }
}

void Selection::tellProtection(const Land& land) {
  const int64_t until = land.protectedUntil();
  if (until <= getSvcTime()) return;
  const NodePtr plate = layouts::make("land_name");
  constexpr Point kFree{0, 32};                            // of the round buttons around the middle
  overlays::put("protection", {}, {land.middle() + kPlane.along(kFree), Layer::Names, 3}, plate);
  countdown(lasting, Widget(plate)["name"], {.end = until, .style = TimeText::Words, .pattern = runs("保护时间:{1}")}, [] {
    overlays::drop("protection", {});
    World::refresh();
  });
}

void Selection::clear() {
  if (!chosen) return;
  const int64_t id = chosen->castleId();
  for (const auto& corner : kCorners) overlays::drop(corner.movement, id);
  overlays::drop("protection", {});
  overlays::showInfo(id, true);
  lasting.end();
  chosen.reset();
  isEarly = false;
  DialogManager.closeDialogByName("CastleInfoWindow");
}

void Selection::renew() {                                  // what comes to stand there later opens nothing: he hasn't tapped it
  if (!isEarly || !lands.hasTold(*chosen)) return;
  isEarly = false;
  if (lands.at(*chosen) && DialogList::shown("CastleInfoWindow")) choose(*chosen, Opens::Everything);
}
