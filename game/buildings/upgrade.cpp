// What the next level of a building or a field brings and takes, and the order to build it.
#include "game/buildings/hires.h"
#include "game/buildings/site_page.h"
#include "game/city/building_team.h"
#include "game/city/produce_team.h"
#include "game/config/config_data.h"
#include "game/config/level_stages.h"
#include "game/config/lookups.h"
#include "game/core/rows.h"
#include "game/player/bonuses.h"
#include "game/player/building.h"
#include "game/player/records.h"
#include "game/player/soldier_operate.h"
#include "game/player/task.h"
#include "game/ui/effects.h"
#include "game/ui/help_id.h"

namespace {

using namespace BuildingType;

struct Step {
  int building, level, next;                               // next: the same where it is full grown
  Json plan{};                                             // what the next one takes
  bool isFull() const { return next == level; }
};
Step stepFrom(int level, int building) {
  if (!ConfigData::getBuildingInfo(building, level)) level = 0;
  const int next = ResourceField::getNextLevel(level, building);
  const Json plan = ConfigData::getBuildingInfo(building, next);
  return {building, level, plan ? next : level, plan};
}

std::string moreYield(const Step& step) {
  const int64_t now = hourlyYield(step.building, step.level), next = hourlyYield(step.building, step.next), more = next ? next - now : 0;
  return tr(ResourceField::isImproving(step.next, step.building) ? "{1}：{2}+{3}：{4}" : "{1}：{2}+{3}",
            {ResourceField::getLVDesc(step.level, step.building), now, more, now + more});
}

std::string moreRoom(const Step& step) {
  const int64_t times = step.building == BARRACKS_MILITIA ? 2 : 1;
  return tr("容量：{1}+{2}", {SoldierOperate::getCampMaxSoldier(step.building), times * ConfigData::getCampAddNext(step.level)});
}

std::string newTalent(const Step& step) {
  int talent = 0;
  for (const Json& row : ConfigData::rows("talent_building"))
    if (Building{row}.type() == step.building && Building{row}.level() == step.next) talent = HireOffer{row}.forGold();
  return talent ? tr("解锁{1}", {ConfigData::getTalentNameLv(talent)}) : "";
}

std::string newMaterial(const Step& step) {
  constexpr const char* kColours[] = {"绿色", "金色", "红色", "紫色"};
  return step.next >= 1 && step.next <= std::ssize(kColours) ? tr("可生产{1}材料", {tr(kColours[step.next - 1])}) : "";
}

std::string levelGain(const Step& step) {
  switch (step.building) {
    case FIELD_COIN:
    case FIELD_WOOD:
    case FIELD_FOOD:
    case FIELD_METAL: return moreYield(step);
    case BARRACKS_FOOT:
    case BARRACKS_ARCHER:
    case BARRACKS_CAVALRY:
    case BARRACKS_MILITIA: return moreRoom(step);
    case PALACE:
    case BLACKSMITH:
    case LIBRARY: return newTalent(step);
    case METERIALS_WORKSHOP: return newMaterial(step);
    case JU_BAO_PEN: return step.next == 2 ? tr("解锁换宝功能") : step.next == 3 ? tr("解锁打包功能") : "";
    default: return "";
  }
}

std::string timeOf(const Step& step) {
  const double faster = ResourceField::isImproving(step.next, step.building) ? 0 : Uinfo::getReducePerBuild();
  const auto seconds = static_cast<int64_t>(step.plan["need_time"].real() * (1 - faster));
  return tr("{1}时间 {2}", {ResourceField::getLVStateName(step.level, step.building), timeText(seconds, TimeText::HourClock)});
}

bool isAskedFor(int building) {                            // by a task
  constexpr int kBuild = 1, kImprove = 2;
  return std::ranges::any_of(Uinfo::getInfoFromLocal(InfoType::TASK), [=](const Json& row) {
    const Task task{row};
    const std::vector<int64_t> need = task.need();
    return (task.type() == kBuild || task.type() == kImprove) && !task.finished() && !need.empty() && need[0] == building;
  });
}

class Upgrade : public SitePage {
 private:
  void open(const Args& given) override {
    way = {given.el(1)};
    refreshOn({EventName::INFO_CHANGED});
    refresh();
  }

  void refresh() override {
    const Site site = here();
    const Step step = stepFrom(site.level, site.kind);
    help(step.building <= FIELD_METAL ? HelpID::RESFIELD : HelpID::OFFICE);
    ui["lbl_conditions"].text(ResourceField::getLVConditionName(step.level, step.building));
    show({.building = step.building,
          .level = step.next,
          .now = ResourceField::getLVTitleName(step.level, step.building) + " " + ConfigData::getBuildingName(step.building),
          .next = ResourceField::getNextLVDesc(ResourceField::getPreLevel(step.next, step.building), step.building),
          .gains = {buildingGain(step.building), levelGain(step)},
          .conditions = step.isFull() ? std::vector<Condition>() : conditions(step),
          .time = step.isFull() ? "" : timeOf(step),
          .act = step.level == 0 ? tr("建造") : ResourceField::getLVStateName(step.level, step.building),
          .isFull = step.isFull()});
    highlight(ui["btn_upgrade"], ButtonEffect::RECT5, !step.isFull() && isAskedFor(step.building));
  }

  std::vector<Condition> conditions(const Step& step) {
    const auto need = [&step](const char* what) { return step.plan[what].whole(); };
    const std::string further = step.plan["need_blv_desc"].text();
    const Source source = fromBuilding(step.building);
    std::vector<Condition> all{needsBuilder([this] { close(); })};
    if (step.building != PALACE && need("need_main_lv") > 0) all.push_back(needsPalace(need("need_main_lv"), [this] { visit(PALACE); }));
    if (!further.empty() && further != "0") all.push_back({.text = further});
    if (need("need_user_lv") > 0) all.push_back(needsPlayer(need("need_user_lv")));
    if (need("need_coin") > 0) all.push_back(needsItems({SILVER, need("need_coin")}, source));
    if (need("need_wood") > 0) all.push_back(needsItems({WOOD, need("need_wood")}, source));
    return all;
  }

  void begin() override {
    const Site site = here();
    int type = 0;                                          // what the server has to know besides the place
    if (site.kind <= FIELD_METAL) type = site.kind;
    if (site.kind == BARRACKS_MILITIA) type = SoldierOperate::getMilitiaType();
    if (site.kind == METERIALS_WORKSHOP && !ProduceTeam::jobIn(site.kind).empty()) return tell(Tell::Toast, runs("材料生产未完成无法升级"));
    BuildingTeam::startBuilding(shown, site.pos, [this] { back(); }, type);
  }

  Site here() const {
    Site site = siteOf(way.back());
    if (const int chosen = way.back()["building_switch"].as<int>()) site.kind = chosen;
    return site;
  }
  void visit(int building) {
    way.push_back(Uinfo::getBinfoByPos(building));
    refresh();
  }
  void back() override {
    if (way.size() == 1) return close();
    way.pop_back();
    refresh();
  }

  std::vector<Json> way{};                                 // the place that shows, after those that led to it
};
const Json kSample = Json::map({{Building::kPos, PALACE}, {Building::kType, PALACE}, {Building::kLevel, 25}});
const DialogEntry<Upgrade> entry{"ModUpgrade",
                                 {.layout = "ModUpgrade", .title = "主城建设", .help = HelpID::OFFICE, .full = true, .sample = {kSample}}};

}  // namespace
