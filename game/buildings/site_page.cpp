#include "game/buildings/site_page.h"

#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/player/building.h"

SitePage::SitePage() {
  ui["btn_upgrade"].onTap([this] { begin(); }, SoundType::BUILDING_START);
}

SitePage::Site SitePage::siteOf(const Json& record) {
  const Json now = Uinfo::getBinfoByPos(Building{record}.pos()), &row = now ? now : record;
  return {Building{record}.pos(), Building{row}.type(), Building{row}.level()};
}

void SitePage::show(const SitePlan& plan, const ConditionInk& ink) {
  constexpr Color kDim{153, 153, 153};
  constexpr int kGains = 3;
  const bool isField = plan.building <= BuildingType::FIELD_METAL;
  ui["img_bg"].picture(isField ? "scene/site-field.png" : "scene/site-yard.png");
  ui["img_building"].picture(getSitePath(plan.building, plan.level));
  ui["lbl_now"].text(plan.now);
  ui["lbl_next"].text(plan.next);
  ui["img_next"].show(plan.target != 0);
  ui["lbl_target"].show(plan.target != 0);
  if (plan.target != 0) {
    ui["img_next"].picture(getBuildingSign(plan.target));
    ui["lbl_target"].text(ConfigData::getBuildingName(plan.target));
  }
  std::vector<std::string> gains = plan.gains;
  std::erase(gains, "");
  ui["pnl_change"].show(!gains.empty());
  gains.resize(kGains);
  for (int i = 0; i < kGains; ++i) ui[fmt::format("change_{}", i + 1)].show(!gains[i].empty())["text"].text(gains[i]);
  fillConditions(ui["pnl_conditions"], plan.conditions, ink);
  ui["pnl_conditions"].show(!plan.isFull);
  ui["clock"].show(!plan.isFull);
  ui["lbl_time"].text(plan.time);
  const auto bars = [](const Condition& condition) { return !condition.met && condition.held.empty(); };            // what is short can be had
  ui["btn_upgrade"].text(plan.isFull ? tr("满级") : plan.act).grey(std::ranges::any_of(plan.conditions, bars));
  ui["btn_upgrade"].node()->setColor(plan.isFull ? kDim : kWhite);
}

std::string buildingGain(int building) {
  using namespace BuildingType;
  constexpr std::pair<int, const char*> kGains[] = {{BARRACKS_ARCHER, "弓兵营可招募弓兵"},
                                                    {BARRACKS_CAVALRY, "骑兵营可招募骑兵"},
                                                    {BARRACKS_FOOT, "步兵营可招募步兵"},
                                                    {BARRACKS_MILITIA, "可招募更多的士兵"},
                                                    {FIELD_COIN, "民居可生产银币"},
                                                    {FIELD_FOOD, "农田可生产粮草"},
                                                    {FIELD_METAL, "铁矿可生产镔铁"},
                                                    {FIELD_WOOD, "木场可生产木材"},
                                                    {LIBRARY, "开启更多的科技研究"},
                                                    {BLACKSMITH, "解锁更多装备"},
                                                    {PALACE, "升级解锁新的建筑和功能"},
                                                    {WAREHOUSE, "提高资源受保护数量"},
                                                    {WALL, "提高城防实力"},
                                                    {WASH, "洗炼铺用于洗炼装备"},
                                                    {SHOP, "商店可购买物品"},
                                                    {TAVERN, "聚贤馆可招募武将"},
                                                    {JU_BAO_PEN, "聚宝可获得资源和道具"},
                                                    {COUNSELLOR, "每个等级的内阁开启一项新功能"}};
  const auto gain = std::ranges::find(kGains, building, &std::pair<int, const char*>::first);
  return gain == std::end(kGains) ? "" : tr(gain->second);
}

int64_t hourlyYield(int field, int level) { return ConfigData::find("lv_res", field, level)["output_hour"].whole(); }
Source fromBuilding(int building) { return {.screen = UI_TYPE::BUILDING, .building = building, .way = WAY_TYPE::BUILDING_UPDATE_RES}; }
