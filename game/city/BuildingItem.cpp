#include "game/city/BuildingItem.h"

#include <algorithm>

#include "game/city/ProduceTeam.h"
#include "game/config/ids.h"
#include "game/config/level_stages.h"
#include "game/config/lookups.h"
#include "game/core/server_time.h"
#include "game/player/SoldierOperate.h"
#include "game/player/gate.h"
#include "game/ui/MessageManager.h"
#include "game/ui/actions.h"
#include "game/ui/effects.h"
#include "game/ui/guide_hand.h"

namespace {

using namespace BuildingType;
bool isOneOf(int type, std::initializer_list<int> types) { return std::ranges::count(types, type); }
bool sleeps(int type) { return isOneOf(type, {BARRACKS_FOOT, BARRACKS_ARCHER, BARRACKS_CAVALRY, LIBRARY, BLACKSMITH}); }

// Where things are made: the seal of the work, and the ways to end it sooner.
constexpr struct Maker {
  int type;
  const char* icon;
  const char *loot = "", *talent = "";                     // their buttons
  int lootKind = 0;
} kMakers[] = {{BARRACKS_FOOT, "btn_0312", "btn_free_recruit", "", 2},
               {BARRACKS_ARCHER, "btn_0312", "btn_free_recruit", "", 2},
               {BARRACKS_CAVALRY, "btn_0312", "btn_free_recruit", "", 2},
               {BARRACKS_MILITIA, "btn_0312", "btn_free_recruit", "", 2},
               {LIBRARY, "btn_0346", "btn_free_tech", "btn_free_lbr", 3},
               {BLACKSMITH, "btn_0318", "", "btn_free_bsm"},
               {METERIALS_WORKSHOP, "btn_0347"}};
const Maker* makerOf(int type) {
  const auto found = std::ranges::find(kMakers, type, &Maker::type);
  return found == std::end(kMakers) ? nullptr : found;
}

Json readyMaterials() {                                    // those of the first slot that has some
  for (const Json& job : ProduceTeam::listData())
    if (job["type"].text() == ProduceType::MATERIALS && job["get"].whole() == 1) return job;
  return {};
}

std::string productIcon(int type) {
  constexpr int kMaterials = 264, kTroops = 20;
  if (type == METERIALS_WORKSHOP) return fmt::format("icon_{}", kMaterials + readyMaterials()["team_type"].whole());
  return std::to_string(type == BARRACKS_MILITIA ? kTroops + SoldierOperate::getMilitiaType() : type);
}

}  // namespace

BuildingItem::BuildingItem(int type, Widget item, Widget itsPlate, Widget itsPanel)
    : type_(type), item_(std::move(item)), plate(std::move(itsPlate)), panel(itsPanel, type) {
  if (const Maker* const maker = makerOf(type)) {
    if (*maker->loot) itsPanel[maker->loot].onTap([=] { ProduceTeam::quickBuildByMonster(maker->lootKind, type); });
    if (*maker->talent) itsPanel[maker->talent].onTap([=] { ProduceTeam::quickProduce(ProduceTeam::talentJob(type), ProduceTeam::SpeedUp::Talent); });
  }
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
  if (type_ == WALL) drawWall();
  keepPlaying(item_["plot"], type_ == WALL ? "New_building2" : "New_building", level_ == 0);
  keepPlaying(item_["site"], "building_levelup", false);
  showLevel();
  rest();
  guide();
}

void BuildingItem::rest() {
  panel.show(false);
  feel(level_ > 0 && sleeps(type_) ? "sleep" : "");
}
void BuildingItem::feel(std::string_view animation) {
  if (std::exchange(mood, animation) == animation) return;
  keepPlaying(item_["mood"], "", false);
  keepPlaying(item_["mood"], animation, !animation.empty());
}

void BuildingItem::show(bool shown) {
  item_.show(shown);
  plate.show(shown);
  panel.show(shown && state_ > BuildingState::NORMAL);
}

void BuildingItem::begin(BuildingState state) {
  state_ = state;
  keepPlaying(item_["plot"], "", false);
  feel(state == BuildingState::PRODUCING ? fmt::format("working_{}", type_) : "");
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

void BuildingItem::produce(Scope& life, const Json& row) {
  if (state_ != BuildingState::NORMAL && state_ != BuildingState::PRODUCING) return;      // what is built there shows its own time
  const Maker* const maker = makerOf(type_);
  if (!maker || !isTurnOf(row)) return;
  const std::string kind = row["type"].text();
  const std::string icon = fmt::format("ui/city_raw/{}.png", kind == ProduceType::EQUIPRECAST ? "btn_0349" : maker->icon);
  if (state_ != BuildingState::PRODUCING) {
    begin(BuildingState::PRODUCING);
    panel.begin(icon);
  }
  panel.mark(icon);
  const int64_t left = row["leftTime"].whole(), need = ProduceTeam::getMaxProduceTime(kind);
  row["is_jump"].flag() ? panel.jumpTo(life, left, need) : panel.showTime(left, need);
  guide();
  const bool byTalent = *maker->talent && !ProduceTeam::talentJob(type_).empty();
  if (*maker->talent) panel.offer(maker->talent, byTalent);
  if (*maker->loot) panel.offer(maker->loot, !byTalent && ProduceTeam::getDropAccFree(type_));
}

// The smithy makes two things at a time, and shows them in turn.
bool BuildingItem::works() const {
  return type_ == BLACKSMITH && (ProduceTeam::isProducingExist(ProduceType::EQUIP) || ProduceTeam::isProducingExist(ProduceType::EQUIPRECAST));
}
bool BuildingItem::isTurnOf(const Json& row) const {
  constexpr int kSeconds = 5;
  const bool both = ProduceTeam::isProducingExist(ProduceType::EQUIP) && ProduceTeam::isProducingExist(ProduceType::EQUIPRECAST);
  return type_ != BLACKSMITH || !both || (serverTime() / kSeconds % 2 == 0) == (row["type"].text() == ProduceType::EQUIP);
}

void BuildingItem::produced() {
  if (state_ == BuildingState::PRODUCING && !works()) look();
  if (ready || !makerOf(type_)) return;
  ready = true;
  hover(item_["harvest"], true);
  item_["harvest"]["img_icon"].picture(fmt::format("ui/images/building_gain_icon/{}.png", productIcon(type_)));
  guide();
}

// A refusal is followed by the news that it still waits.
void BuildingItem::harvest(Scope& life) {
  ready = false;
  hover(item_["harvest"], false);
  highlight(item_["harvest"], ButtonEffect::CIRCLE, false);
  playOnce(life, item_, "harvest");
  SoundPlayer::play(SoundType::HARVEST);
  switch (type_) {
    case LIBRARY: return ProduceTeam::getTech(TECH_TYPE::NORMAL_TECH);
    case METERIALS_WORKSHOP: return ProduceTeam::gainMaterial(readyMaterials()["pos"].as<int>());
    case BLACKSMITH:
      for (const Json& job : ProduceTeam::equipProduceList())
        if (job["get"].whole() == 1) ProduceTeam::getCombEquip(job["type"].text());
      return;
    default: ProduceTeam::getSoldiers(type_);
  }
}

void BuildingItem::endProducing() {
  ready = ready && ProduceTeam::isReady(type_);            // the smithy may have another piece
  hover(item_["harvest"], ready);
  if (state_ == BuildingState::PRODUCING && !works()) look();
}

void BuildingItem::remindProduceReady() const { highlight(item_["harvest"], ButtonEffect::CIRCLE); }

bool BuildingItem::wantsResearch() const {
  constexpr int kFirst = 60, kSecond = 100;                // the tasks that want one
  return type_ == LIBRARY && (UinfoInterface::hasTaskById(kFirst) || UinfoInterface::hasTaskById(kSecond));
}
void BuildingItem::guide() { keepPlaying(item_["guide"], "guide001", (ready || state_ == BuildingState::NORMAL) && wantsResearch()); }
void BuildingItem::tapped() const {                        // whoever led here has reached his aim
  keepPlaying(item_["guide"], "", false);
  removeGuideHand(item_);
}

void BuildingItem::broken(bool broken) {
  isBroken = broken;
  drawWall();
}
void BuildingItem::drawWall() {
  const char* const look = level_ == 0 ? "city/14-site.png" : isBroken ? "city/14-broken.png" : "city/14.png";
  if (std::exchange(wall, look) == look) return;
  const Widget image = item_["img_building"];
  image.picture(look);
  keepPlaying(image, "", false);
  keepPlaying(image, isBroken ? "burning" : "building_14", level_ > 0);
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
