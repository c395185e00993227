// A field or the militia camp is turned into another kind, for a day and a third of what its level has cost.
#include "game/buildings/site_page.h"
#include "game/city/building_team.h"
#include "game/config/config_data.h"
#include "game/config/level_stages.h"
#include "game/config/lookups.h"
#include "game/player/building.h"
#include "game/player/soldier_operate.h"

namespace {

using namespace BuildingType;

int64_t third(const Json& price) { return (price.whole() + 2) / 3; }

std::vector<std::string> gainsOf(int target, int level) {
  switch (target) {
    case BARRACKS_FOOT: return {tr("改造为步兵营"), tr("可招募步兵"), tr("消耗粮草招募步兵")};
    case BARRACKS_ARCHER: return {tr("改造为弓兵营"), tr("可招募弓兵"), tr("消耗粮草招募弓兵")};
    case BARRACKS_CAVALRY: return {tr("改造为骑兵营"), tr("可招募骑兵"), tr("消耗粮草招募骑兵")};
    default: return {buildingGain(target), tr("每小时产出：{1}+{2}", {hourlyYield(target, level), 0})};
  }
}

class Transform : public SitePage {
 private:
  void open(const Args& given) override {
    record = given.el(1);
    target = given.el(2).as<int>();
    refreshOn({EventName::INFO_CHANGED});
    refresh();
  }

  void refresh() override {
    constexpr int64_t kDay = 86400;
    const Site site = siteOf(record);
    const bool isCamp = site.kind == BARRACKS_MILITIA;
    const Json plan = ConfigData::getBuildingInfo(isCamp ? site.kind : target, site.level);
    const std::string level = ResourceField::getLVTitleName(site.level, site.kind);
    show({.building = site.kind,
          .now = level + " " + ConfigData::getBuildingName(site.kind),
          .next = level,
          .target = target,
          .gains = gainsOf(target, site.level),
          .conditions = plan ? conditions(site.kind, plan) : std::vector<Condition>(),
          .time = plan ? tr("改造时间 {1}", {timeText(kDay, TimeText::HourClock)}) : "",
          .act = tr("改造"),
          .isFull = !plan},
         {.unmet = Colors::RED});
  }

  std::vector<Condition> conditions(int building, const Json& plan) {
    std::vector<Condition> all{needsBuilder([this] { close(); }), needsPalace(1), needsPlayer(1)};
    const Item prices[] = {{SILVER, third(plan["need_coin"])}, {WOOD, third(plan["need_wood"])}};
    for (const Item& price : prices)
      if (price.count > 0) all.push_back(needsItems(price, fromBuilding(building), false));
    return all;
  }

  void begin() override {
    const Site site = siteOf(record);
    const bool isCamp = site.kind == BARRACKS_MILITIA;
    const int type = isCamp ? SoldierOperate::getSoldierTypeByBuildingType(target) : target;
    if (type == (isCamp ? SoldierOperate::getMilitiaType() : site.kind)) return tell(Tell::Toast, runs("不能改建成同类型建筑", {Colors::GREEN}));
    BuildingTeam::startTransform(shown, site.pos, [this] { close(); }, type);
  }

  Json record{};
  int target = 0;                                          // a field, or the barracks whose soldiers the camp will train
};
const Json kSample = Json::map({{Building::kPos, 206}, {Building::kType, FIELD_WOOD}, {Building::kLevel, 25}});
const DialogEntry<Transform> entry{"ModTransform", {.layout = "ModTransform", .title = "建筑改造", .sample = {kSample, FIELD_FOOD}}};

}  // namespace
