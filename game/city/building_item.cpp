#include "game/city/building_item.h"

#include <algorithm>

#include "game/city/produce_team.h"
#include "game/city/products.h"
#include "game/city/signs.h"
#include "game/config/building_look.h"
#include "game/config/ids.h"
#include "game/config/level_stages.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/player/building.h"
#include "game/player/gate.h"
#include "game/player/task.h"
#include "game/ui/actions.h"
#include "game/ui/effects.h"
#include "game/ui/guide_hand.h"
#include "game/ui/message_manager.h"

using namespace BuildingType;

namespace {

bool isOneOf(int type, std::initializer_list<int> types) { return std::ranges::count(types, type); }
bool sleeps(int type) { return isOneOf(type, {BARRACKS_FOOT, BARRACKS_ARCHER, BARRACKS_CAVALRY, LIBRARY, BLACKSMITH}); }

constexpr struct {
  int type;
  Point place;
} kPlaces[] = {
    // clang-format off
    {PALACE, {1130, 1708}}, {COUNSELLOR, {1510, 1717}}, {HEROSTAR, {583, 1433}}, {MARKET, {896, 1397}}, {HELP, {884, 1400}},
    {WAREHOUSE, {1942, 1573}}, {BARRACKS_MILITIA, {1842, 1495}}, {JU_BAO_PEN, {2212, 1448}}, {TAVERN, {1677, 1426}}, {METERIALS_WORKSHOP, {2047, 1363}},
    {SHOP, {1868, 1302}}, {LIBRARY, {1407, 1290}}, {BLACKSMITH, {1262, 1176}}, {BARRACKS_FOOT, {1562, 1140}}, {WASH, {1022, 1130}},
    {WALL, {2003, 1058}}, {BARRACKS_CAVALRY, {1402, 1034}}, {BARRACKS_ARCHER, {1244, 960}}};
// clang-format on

Widget pictureOn(const Widget& map, int type) {
  const auto known = std::ranges::find(kPlaces, type, [](const auto& each) { return each.type; });
  if (known == std::end(kPlaces)) throw std::logic_error(fmt::format("can't get the position of building: {}", type));
  const Point place = known->place;
  const Widget item = putOnMap(map["building"], "BuildingItem", type, place, static_cast<int>(-place.y));   // the nearer ones hide those behind
  item["img_building"].picture(BuildingLook::of(type).picture());
  return item;
}
Widget putBelow(const Widget& item, const Widget& layer, const char* layout, int type, float distance) {
  const Point foot = item.place() - Point{0, item["img_building"].size().height / 2};
  return putOnMap(layer, layout, type, foot - Point{0, distance}, item.node()->order());
}

// A plate holds its name, with room for the level and the arrow.
void widen(const Widget& plate, const Widget& name) {
  constexpr float kBeside = 44;
  const Size size = plate.node()->size();
  plate.node()->setSize({std::max(size.width, name.node()->size().width + kBeside), size.height});
}

}  // namespace

int plannedAt(Point onMap) {
  constexpr Size kGround{115, 65};                         // from its middle to its corners, sideways and upright
  const auto lies = [=](const auto& each) {
    const Point away = onMap - each.place;
    return std::abs(away.x) / kGround.width + std::abs(away.y) / kGround.height <= 1;
  };
  const auto found = std::ranges::find_if(kPlaces, lies);
  return found == std::end(kPlaces) ? 0 : found->type;
}

int levelSeen(int type, int level) {
  const bool own = isOneOf(type, {PALACE, LIBRARY, WAREHOUSE, BARRACKS_FOOT, BARRACKS_ARCHER, BARRACKS_CAVALRY});
  return own ? level : Uinfo::getBuildingLvByType(PALACE);
}

BuildingItem::BuildingItem(int type, const Widget& map)
    : type_(type), item_(pictureOn(map, type)), plate(putBelow(item_, map["name"], type == WALL ? "BuildingName_wall" : "BuildingName", type, 6)),
      panel(putBelow(item_, map["state"], "BuildingState", type, type == WALL ? 62 : 44), type) {
  plate["Image_title"].picture(ConfigData::getDrawInfo(type)["desc3"].text());
  widen(plate["Image_1"], plate["Image_title"]);
  if (const Maker* const maker = makerOf(type)) {
    panel.onTap(maker->loot, [=] { ProduceTeam::quickBuildByMonster(maker->lootKind, type); });
    panel.onTap(maker->talent, [=] { ProduceTeam::quickProduce(ProduceTeam::talentJob(type), ProduceTeam::SpeedUp::Talent); });
  }
  plate["Image_lvup"].node()->run(Actions::upAndDown2(0.4, 3));
  item_["harvest"].node()->run(Actions::upAndDown2(1, 5));
  hover(plate["Image_lvup"], false);
  hover(item_["harvest"], false);
}

void BuildingItem::show(const Json& row) {
  const bool makes = state_ == BuildingState::PRODUCING;
  if (state_ > BuildingState::NORMAL && !makes) return;    // the level shows when the work ends
  info_ = row;
  level_ = Building{row}.level();
  if (!makes) return look();
  dress();
  showLevel();
}

void BuildingItem::look() {
  state_ = level_ > 0 ? BuildingState::NORMAL : BuildingState::UNLOCK;
  item_["img_building"].show(level_ > 0 || type_ == WALL);
  dress();
  keepPlaying(item_["plot"], type_ == WALL ? "New_building2" : "New_building", level_ == 0);
  keepPlaying(item_["site"], "building_levelup", false);
  keepPlaying(item_["mood"], "sleep", level_ > 0 && sleeps(type_));
  showLevel();
  panel.show(false);
  guide();
}

void BuildingItem::dress() {
  item_["img_building"].color(lightOfSeason(type_));
  if (type_ == WALL)
    drawWall();
  else
    drawBuilding();
}

void BuildingItem::show(bool shown) {
  item_.show(shown);
  plate.show(shown);
  panel.show(shown && state_ > BuildingState::NORMAL);
}

void BuildingItem::begin(BuildingState state) {
  const bool makes = state == BuildingState::PRODUCING;
  state_ = state;
  keepPlaying(item_["plot"], "", false);
  keepPlaying(item_["mood"], fmt::format("working_{}", type_), makes);
  keepPlaying(item_["site"], "building_levelup", !makes);
  if (!makes) canUp(false);
}

void BuildingItem::start(BuildingState state, const Json& row) {
  info_ = row;
  if (const int stands = Building{row}.level(); state == BuildingState::UNDER_BUILT && stands != level_) {
    level_ = stands;                                       // others were built there while the device slept
    look();
  }
  tick(state, Building{row}.left());
  playOnce(session(), item_["site"], "smoke");
}

void BuildingItem::tick(BuildingState state, int64_t left) {
  if (state_ != state) {
    begin(state);
    panel.begin(state);
  }
  panel.tick(state, type_, level_, left);
  raiseOffers();
}

void BuildingItem::raiseOffers() const { panel.raise(item_.place() + Point{0, item_["img_building"].size().height / 2}, ready || hasSign(type_)); }

void BuildingItem::finish(const Json& row) {
  const std::string name = ConfigData::getBuildingName(Building{row}.type());
  const bool demolished = state_ == BuildingState::UNDER_DELETE;
  info_ = row;
  level_ = Building{row}.level();
  look();
  playOnce(session(), item_, "complete");
  if (demolished)
    MessageManager::show(tr("{1}拆除完成！", {name}));
  else
    MessageManager::showRTE_ADV2({runs("{1}{2}建造完成！", {BuildingFinishTVColor}, {ResourceField::getLVTitleName(level_, type_), name}, 30)});
}

void BuildingItem::produce(const Json& row) {
  if (state_ != BuildingState::NORMAL && state_ != BuildingState::PRODUCING) return;      // what is built there shows its own time
  const Maker* const maker = makerOf(type_);
  if (!maker || !isTurnOf(row)) return;
  const std::string kind = Product{row}.type();
  const std::string icon = fmt::format("ui/city_raw/{}.png", kind == ProduceType::EQUIPRECAST ? "btn_0349" : maker->seal);
  if (state_ != BuildingState::PRODUCING) {
    begin(BuildingState::PRODUCING);
    panel.begin(icon);
  }
  panel.mark(icon);
  const int64_t left = Product{row}.left(), need = Product{row}.total();
  if (Product{row}.jumps())
    panel.jumpTo(left, need);
  else
    panel.showTime(left, need);
  guide();
  const bool byTalent = *maker->talent && !ProduceTeam::talentJob(type_).empty();
  if (*maker->talent) panel.offer(maker->talent, byTalent);
  if (*maker->loot) panel.offer(maker->loot, !byTalent && ProduceTeam::getDropAccFree(type_));
  raiseOffers();
}

// The smithy makes two things at a time, and shows them in turn; the workshop makes several, and shows what is done next.
bool BuildingItem::isTurnOf(const Json& row) const {
  constexpr int kSeconds = 5;
  if (type_ == METERIALS_WORKSHOP)
    return std::ranges::none_of(ProduceTeam::listData(), [&](const Json& other) {
      return Product{other}.type() == Product{row}.type() && !Product{other}.isDone() && Product{other}.exactLeft() < Product{row}.exactLeft();
    });
  const bool both = ProduceTeam::isProducingExist(ProduceType::EQUIP) && ProduceTeam::isProducingExist(ProduceType::EQUIPRECAST);
  return type_ != BLACKSMITH || !both || (getSvcTime() / kSeconds % 2 == 0) == (Product{row}.type() == ProduceType::EQUIP);
}

void BuildingItem::produced() {
  if (state_ == BuildingState::PRODUCING && ProduceTeam::jobIn(type_).empty()) look();
  if (ready || !makerOf(type_)) return;
  ready = true;
  hover(item_["harvest"], true);
  item_["harvest"]["img_icon"].picture(productPicture(type_));
  guide();
}

// A refusal is followed by the news that it still waits.
void BuildingItem::harvest() {
  ready = false;
  hover(item_["harvest"], false);
  highlight(item_["harvest"], ButtonEffect::CIRCLE, false);
  playOnce(session(), item_, "harvest");
  SoundPlayer::play(SoundType::HARVEST);
  collect(type_);
}

void BuildingItem::endProducing() {
  ready = ready && ProduceTeam::isReady(type_);            // the smithy may have another piece
  hover(item_["harvest"], ready);
  if (state_ == BuildingState::PRODUCING && ProduceTeam::jobIn(type_).empty()) look();
}

void BuildingItem::remindProduceReady() const { highlight(item_["harvest"], ButtonEffect::CIRCLE); }

bool BuildingItem::wantsResearch() const {
  constexpr int kFirst = 60, kSecond = 100;                // the tasks that want one
  return type_ == LIBRARY && (UinfoInterface::hasTaskById(kFirst) || UinfoInterface::hasTaskById(kSecond));
}
void BuildingItem::guide() { keepPlaying(item_["guide"], "guide001", (ready || state_ == BuildingState::NORMAL) && wantsResearch()); }
bool BuildingItem::covers(Point inWorld) const {
  const Widget sign = item_["harvest"];
  const auto there = [&](const Widget& part) { return part.node()->covers(inWorld); };
  return item_.shown() && (there(item_["img_building"]) || there(plate["Image_1"]) || (sign.shown() && there(sign)));
}
void BuildingItem::tapped() const {                        // a guide that led here ends
  keepPlaying(item_["guide"], "", false);
  removeGuideHand(item_);
}

void BuildingItem::broken(bool broken) {
  isBroken = broken;
  drawWall();
}
void BuildingItem::drawWall() {
  const Widget image = item_["img_building"];
  image.picture(level_ == 0 ? "city/14-site.png" : getTownPath(isBroken ? "14-broken" : "14", levelSeen(WALL, level_)));
  keepPlaying(image, isBroken ? "burning" : "building_14", level_ > 0);
}

void BuildingItem::drawBuilding() {
  const int level = levelSeen(type_, level_);
  const Widget image = item_["img_building"];
  image.picture(getBuildingPath(type_, level));
  const std::string life = ConfigData::getDrawInfo(type_)["desc4"].text();
  if (!life.empty()) keepPlaying(image, fmt::format("{}{}", life, getAge(level)), true);
}

void BuildingItem::canUp(bool can) { hover(plate["Image_lvup"], can && state_ != BuildingState::UNDER_BUILT); }

bool BuildingItem::hasLevels() const { return ResourceField::hasLevels(type_); }

void BuildingItem::showLevel() {
  plate["level"].show(level_ > 0 && hasLevels());
  drawLevel(plate, level_, type_ == WALL);
}
