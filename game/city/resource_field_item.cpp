#include "game/city/resource_field_item.h"

#include <cmath>

#include "game/city/building_manager.h"
#include "game/city/building_team.h"
#include "game/city/harvest_ranks.h"
#include "game/config/config_data.h"
#include "game/config/level_stages.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/session.h"
#include "game/player/building.h"
#include "game/ui/actions.h"
#include "game/ui/effects.h"
#include "game/ui/message_manager.h"

namespace {

BuildingState stateOf(const Json& row) {
  if (row["is_unlock"].whole() == 0) return BuildingState::LOCK;
  return Building{row}.level() == 0 ? BuildingState::UNLOCK : BuildingState::NORMAL;
}

constexpr Point kSignAbove{0, 44};                         // it hides no middle of the fields behind

}  // namespace

ResourceFieldItem::ResourceFieldItem(int pos, const Widget& itsMap, Point place)
    : pos_(pos), type_(pos / 100), map(itsMap),
      item_(putOnMap(map["fields"], "ResourceFieldItem", pos, place, static_cast<int>(-place.y))),     // the nearer ones hide those behind
      plate(putOnMap(map["name"], "ResourceFieldName", pos, place)), sign(putOnMap(map["building_bubble"], "HarvestIcon", pos, place + kSignAbove)) {
  plate["img_lvUp"].node()->run(Actions::upAndDown2(0.4, 3));
  sign.node()->run(Actions::upAndDown2(1, 9));
  hover(plate["img_lvUp"], false);
  hover(sign, false);
  look();
}

// The numbers come from outside; a kind that is no field changes nothing.
void ResourceFieldItem::take(const Json& row, int level) {
  if (const int type = Building{row}.type(); BuildingManager::isResourceFiledType(type)) type_ = type;
  info_.set(Building::kType, type_);
  info_.set(Building::kLevel, level);
}

void ResourceFieldItem::show(const Json& row) {
  info_ = row;
  take(row, Building{row}.level());
  if (const BuildingState work = BuildingTeam::workAt(pos_); work != BuildingState::NONE) return tick(work, BuildingTeam::getLeftTime(pos_));
  state_ = stateOf(row);
  look();
}

void ResourceFieldItem::dress() { item_["img_field"].color(lightOfSeason(type())); }

void ResourceFieldItem::look() {
  constexpr int kFaint = 160;
  const bool empty = state_ == BuildingState::UNLOCK;
  item_.show(state_ != BuildingState::NONE && !hidden);
  plate.show(state_ >= BuildingState::NORMAL && level() > 0 && !hidden);
  if (panel) panel->show(works() && !hidden);
  if (state_ == BuildingState::NONE) return;
  item_["img_field"].picture(getFieldPath(type(), level())).show(!empty && !raided()).fade(works() ? kFaint : 255);
  dress();
  item_["img_field"].grey(state_ == BuildingState::LOCK);
  item_["img_build"].show(empty);
  keepPlaying(item_["plot"], "New_building", empty);
  keepPlaying(item_["work"], "hammer", works());
  keepPlaying(item_["raid"], "raid", raided());
  if (works()) canUp(false);
  showLevel();
  showSign();
}

void ResourceFieldItem::showLevel() {
  plate["Image_star"].show(ResourceField::isImproving(level(), type()));
  drawLevel(plate, ResourceField::getConvertLv(level(), type()));
}

void ResourceFieldItem::start(BuildingState work, const Json& row) {
  if (work != BuildingState::TRANSFORM) take(row, level());
  tick(work, Building{row}.left());
}

void ResourceFieldItem::tick(BuildingState work, int64_t left) {
  constexpr Point kPanelBelow{0, 62};
  if (state_ != work) {
    state_ = work;
    if (!panel) panel.emplace(putOnMap(map["state"], "BuildingState", pos_, item_.place() - kPanelBelow), pos_, TimeText::LongClock);
    panel->begin(work);
    look();
  }
  panel->tick(work, type(), level(), left);
}

void ResourceFieldItem::finish(const Json& row) {
  const bool demolished = state_ == BuildingState::UNDER_DELETE;
  const int number = pos_ % 100, level = Building{row}.level();
  take(row, demolished ? 0 : level);
  const std::string name = ConfigData::getBuildingName(type());
  state_ = demolished ? BuildingState::UNLOCK : BuildingState::NORMAL;
  look();
  playOnce(session(), item_, "complete");
  if (demolished) return MessageManager::show(tr("Lv.{1}{2}{3}号拆除完成！", {level, name, number}));
  MessageManager::showRTE_ADV2(
      {runs("{1}{2}{3}号建造完成！", {BuildingFinishTVColor}, {ResourceField::getLVTitleName(level, type()), name, number}, 30)});
}

void ResourceFieldItem::levy(HARVEST_TYPE::Id kind) {
  levy_ = kind;
  showSign();
}

void ResourceFieldItem::showSign() {
  constexpr int kIcons[] = {0, 37, 35, 34, 36};            // by kind of field
  const bool locked = state_ == BuildingState::LOCK, levied = state_ == BuildingState::NORMAL && levy_ != HARVEST_TYPE::NONE;
  const bool gold = levy_ == HARVEST_TYPE::GOLD;
  const FieldOpening how = locked ? opening() : FieldOpening();
  const std::string key = how.way() == Mission ? "" : how.row["unlock_ui"].text();
  hover(sign, (levied || !key.empty()) && !hidden);
  keepPlaying(item_["halo"], gold ? "crops_full" : "harvested", levied);
  highlight(sign, ButtonEffect::CIRCLE, how.way() > Plan);
  sign["ring"].picture(gold ? "city/levy-gold.png" : "city/levy-green.png").show(levied);
  sign["img_icon"].picture(locked ? key : fmt::format("ui/city_raw/icon_{}.png", kIcons[type()])).scale(locked ? 1 : 0.8f);
}

void ResourceFieldItem::canUp(bool can) { hover(plate["img_lvUp"], can && !works()); }
bool ResourceFieldItem::canUp() const { return plate["img_lvUp"].shown(); }

void ResourceFieldItem::show(bool shown) {
  hidden = !shown;
  look();
}

double ResourceFieldItem::away(Point inWorld) const {
  constexpr double kHalfWidth = 88, kHalfHeight = 44;
  const Point at = item_.node()->toLocal(inWorld);
  return item_.shown() ? std::abs(at.x) / kHalfWidth + std::abs(at.y) / kHalfHeight : HUGE_VAL;
}
bool ResourceFieldItem::hasSignAt(Point inWorld) const {
  constexpr float kRadius = 34, kPointed = 6;              // its head is above the middle
  const Point at = sign.node()->toLocal(inWorld);
  return sign.shown() && std::hypot(at.x - sign.size().width / 2, at.y - sign.size().height / 2 - kPointed) <= kRadius;
}

bool ResourceFieldItem::raided() const { return state_ == BuildingState::LOCK && pos_ % 100 == 1 && opening().way() == Battle; }
int ResourceFieldItem::nextType() const {                  // the queue knows, also after a new login
  return state_ == BuildingState::TRANSFORM ? Building{BuildingTeam::rowAt(pos_)}.type() : 0;
}
FieldOpening ResourceFieldItem::opening() const { return {ConfigData::row("building_unlock", type(), pos())}; }
