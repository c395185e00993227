#include "game/city/BuildingItem.h"

#include <algorithm>

#include "game/city/ProduceTeam.h"
#include "game/config/ids.h"
#include "game/config/level_stages.h"
#include "game/config/lookups.h"
#include "game/core/time_text.h"
#include "game/player/SoldierOperate.h"
#include "game/ui/MessageManager.h"
#include "game/ui/actions.h"
#include "game/ui/effects.h"

namespace {

using namespace BuildingType;
bool isOneOf(int type, std::initializer_list<int> types) { return std::ranges::count(types, type); }
bool sleeps(int type) { return isOneOf(type, {BARRACKS_FOOT, BARRACKS_ARCHER, BARRACKS_CAVALRY, LIBRARY, BLACKSMITH}); }

bool gives(int type) { return isOneOf(type, {BARRACKS_FOOT, BARRACKS_ARCHER, BARRACKS_CAVALRY, BARRACKS_MILITIA, LIBRARY}); }

const char* produceIcon(int type, bool recasts) {
  switch (type) {
    case LIBRARY: return "ui/city_raw/btn_0346.png";
    case BLACKSMITH: return recasts ? "ui/city_raw/btn_0349.png" : "ui/city_raw/btn_0318.png";
    case METERIALS_WORKSHOP: return "ui/city_raw/btn_0347.png";
    default: return "ui/city_raw/btn_0312.png";
  }
}

}  // namespace

BuildingItem::BuildingItem(int type, Widget item, Widget itsPlate, Widget itsPanel)
    : type_(type), item_(std::move(item)), plate(std::move(itsPlate)), panel(std::move(itsPanel), type) {
  plate["Image_lvup"].node()->run(Actions::upAndDown2(0.4, 3));
  item_["harvest"].node()->run(Actions::upAndDown2(1, 5));
  hover(plate["Image_lvup"], false);
  hover(item_["harvest"], false);
}

void BuildingItem::show(const Json& row) {
  if (state_ != BuildingState::UNLOCK && state_ != BuildingState::NORMAL) return;         // its end will tell
  info_ = row;
  level_ = row["building_level"].as<int>();
  look();
}

void BuildingItem::look() {
  state_ = level_ > 0 ? BuildingState::NORMAL : BuildingState::UNLOCK;
  item_["img_building"].show(level_ > 0 || type_ == WALL);
  keepPlaying(item_["plot"], type_ == WALL ? "New_building2" : "New_building", level_ == 0);
  keepPlaying(item_["site"], "building_levelup", false);
  showLevel();
  rest();
}

void BuildingItem::rest() {
  panel.show(false);
  keepPlaying(item_["sleep"], "sleep", level_ > 0 && sleeps(type_));
}

void BuildingItem::show(bool shown) {
  item_.show(shown);
  plate.show(shown);
  panel.show(shown && state_ > BuildingState::NORMAL);
}

void BuildingItem::begin(BuildingState state) {
  state_ = state;
  keepPlaying(item_["plot"], "", false);
  keepPlaying(item_["sleep"], "", false);
  keepPlaying(item_["site"], "building_levelup", state != BuildingState::PRODUCING);
  if (state != BuildingState::PRODUCING) canUp(false), hiresFaster(false);
}

void BuildingItem::start(Scope& life, BuildingState state, const Json& row) {
  info_ = row;
  tick(state, row["finish_left_ts"].whole());
  playOnce(life, item_["site"], "smoke");
}

void BuildingItem::tick(BuildingState state, int64_t left) {
  if (state_ != state) {
    begin(state);
    panel.begin(state);
  }
  panel.tick(state, type_, level_, left);
}

void BuildingItem::finish(Scope& life, const Json& row) {
  const std::string name = ConfigData::getBuildingName(row["building_type"].as<int>());
  const bool demolished = state_ == BuildingState::UNDER_DELETE;
  info_ = row;
  level_ = row["building_level"].as<int>();
  look();
  playOnce(life, item_, "complete");
  if (demolished)
    MessageManager::show(tr("{1}拆除完成！", {name}));
  else
    MessageManager::showRTE(runs("{1}{2}建造完成！", {BuildingFinishTVColor}, {ResourceField::getLVTitleName(level_, type_), name}, 30));
}

void BuildingItem::produce(const Json& row) {
  if (state_ != BuildingState::NORMAL && state_ != BuildingState::PRODUCING) return;      // what is built there shows its own time
  const std::string kind = row["type"].text();
  const bool recasts = kind == ProduceType::EQUIPRECAST;
  if (recasts && ProduceTeam::isProducingExist(ProduceType::EQUIP)) return;               // the smithy forges as well
  begin(BuildingState::PRODUCING);
  panel.begin(produceIcon(type_, recasts));
  panel.showTime(row["leftTime"].whole(), ProduceTeam::getMaxProduceTime(kind));
}

// The smithy makes two things at a time.
bool BuildingItem::works() const {
  return type_ == BLACKSMITH && (ProduceTeam::isProducingExist(ProduceType::EQUIP) || ProduceTeam::isProducingExist(ProduceType::EQUIPRECAST));
}
void BuildingItem::produced() {
  if (state_ == BuildingState::PRODUCING && !works()) rest();
  if (ready || !gives(type_)) return;
  ready = true;
  const int icon = type_ == BARRACKS_MILITIA ? 20 + SoldierOperate::getSoldierTypeByBuildingType(type_) : type_;
  hover(item_["harvest"], true);
  item_["harvest"]["img_icon"].picture(fmt::format("ui/images/building_gain_icon/{}.png", icon));
}
void BuildingItem::harvest(Scope& life) {
  hover(item_["harvest"], false);
  playOnce(life, item_, "harvest");
  SoundPlayer::play(SoundType::HARVEST);
  if (type_ == LIBRARY)
    ProduceTeam::getTech(TECH_TYPE::NORMAL_TECH);
  else
    ProduceTeam::getSoldiers(type_);
}
void BuildingItem::endProducing() {
  ready = false;
  hover(item_["harvest"], false);
  if (state_ == BuildingState::PRODUCING && !works()) look();
}

void BuildingItem::canUp(bool can) { hover(plate["Image_lvup"], can && state_ != BuildingState::UNDER_BUILT); }

void BuildingItem::hiresFaster(bool faster) {
  keepPlaying(item_["buff"], "city_buff", faster && (state_ == BuildingState::NORMAL || state_ == BuildingState::PRODUCING));
}

bool BuildingItem::hasLevels() const { return !isOneOf(type_, {TAVERN, WASH, BLACKSMITH, HELP, SHOP, MARKET}); }

void BuildingItem::showLevel() {
  plate["level"].show(level_ > 0 && hasLevels());
  drawLevel(plate, level_, type_ == WALL);
}
