#include "game/city/ResourceFieldItem.h"

#include <cmath>

#include "game/city/BuildingTeam.h"
#include "game/config/level_stages.h"
#include "game/config/lookups.h"
#include "game/ui/MessageManager.h"
#include "game/ui/actions.h"
#include "game/ui/effects.h"

namespace {

BuildingState stateOf(const Json& row) {
  if (row["is_unlock"].whole() == 0) return BuildingState::LOCK;
  return row["building_level"].whole() == 0 ? BuildingState::UNLOCK : BuildingState::NORMAL;
}

constexpr Point kSignAbove{0, 52};

std::string pictureOf(int type, int level) {
  constexpr int kGrown = 10, kHigh = 30;
  std::string picture = ConfigData::getDrawInfo(type)["desc2"].text();
  return picture.insert(picture.rfind('.'), level < kGrown ? "-low" : level < kHigh ? "" : "-high");
}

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
  if (const int type = row["building_type"].as<int>(); BuildingManager::isResourceFiledType(type)) type_ = type;
  info_.set("building_type", type_);
  info_.set("building_level", level);
}

void ResourceFieldItem::show(const Json& row) {
  info_ = row;
  take(row, row["building_level"].as<int>());
  if (const BuildingState work = BuildingTeam::workAt(pos_); work != BuildingState::NONE) return tick(work, BuildingTeam::getLeftTime(pos_));
  state_ = stateOf(row);
  look();
}

void ResourceFieldItem::look() {
  constexpr int kFaint = 160;
  const bool built = state_ >= BuildingState::NORMAL, empty = state_ == BuildingState::UNLOCK;
  item_.show(state_ != BuildingState::NONE && !hidden);
  plate.show(built && !hidden);
  if (panel) panel->show(works() && !hidden);
  if (state_ == BuildingState::NONE) return;
  item_["img_field"].picture(pictureOf(type(), level())).show(!empty).fade(works() ? kFaint : 255);
  item_["img_field"].grey(state_ == BuildingState::LOCK);
  item_["img_build"].show(empty);
  keepPlaying(item_["plot"], "New_building", empty);
  keepPlaying(item_["work"], "hammer", works());
  if (works()) canUp(false);
  levy(levy_);
  showLevel();
}

void ResourceFieldItem::showLevel() {
  plate["Image_star"].show(ResourceField::isImproving(level(), type()));
  drawLevel(plate, ResourceField::getConvertLv(level(), type()));
}

void ResourceFieldItem::start(BuildingState work, const Json& row) {
  if (work == BuildingState::TRANSFORM)
    nextType_ = row["building_type"].as<int>();
  else
    take(row, level());
  tick(work, row["finish_left_ts"].whole());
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

void ResourceFieldItem::finish(Scope& life, const Json& row) {
  const bool demolished = state_ == BuildingState::UNDER_DELETE;
  const int number = pos_ % 100, level = row["building_level"].as<int>();
  take(row, demolished ? 0 : level);
  const std::string name = ConfigData::getBuildingName(type());
  state_ = demolished ? BuildingState::UNLOCK : BuildingState::NORMAL;
  look();
  playOnce(life, item_, "complete");
  if (demolished) return MessageManager::show(tr("Lv.{1}{2}{3}号拆除完成！", {level, name, number}));
  MessageManager::showRTE_ADV2(
      {runs("{1}{2}{3}号建造完成！", {BuildingFinishTVColor}, {ResourceField::getLVTitleName(level, type()), name, number}, 30)});
}

void ResourceFieldItem::levy(HARVEST_TYPE::Id kind) {
  constexpr int kIcons[] = {0, 37, 35, 34, 36};            // by kind of field
  if (state_ != BuildingState::NORMAL || hidden) kind = HARVEST_TYPE::NONE;
  if (std::exchange(levy_, kind) == kind) return;
  const bool gold = kind == HARVEST_TYPE::GOLD;
  hover(sign, kind != HARVEST_TYPE::NONE);
  keepPlaying(item_["halo"], "", false);
  if (kind == HARVEST_TYPE::NONE) return;
  keepPlaying(item_["halo"], gold ? "crops_full" : "harvested", true);
  sign["ring"].picture(gold ? "city/levy-gold.png" : "city/levy-green.png");
  sign["img_icon"].picture(fmt::format("ui/city_raw/icon_{}.png", kIcons[type()]));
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
bool ResourceFieldItem::offersLevy(Point inWorld) const { return sign.shown() && sign.node()->covers(inWorld); }
