#include "game/config/names.h"

#include <algorithm>
#include <stdexcept>

#include "game/config/abilities.h"
#include "game/config/ids.h"
#include "game/core/texts.h"

namespace {

template <size_t N> std::string nth(const char* const (&names)[N], int number) {
  return number >= 1 && static_cast<size_t>(number) <= N ? tr(names[number - 1]) : "";
}

constexpr std::pair<const char*, int> kMakers[] = {
    {ProduceType::SOLIDER_FOOT, BuildingType::BARRACKS_FOOT},
    {ProduceType::SOLIDER_ARCHER, BuildingType::BARRACKS_ARCHER},
    {ProduceType::SOLIDER_CAVALRY, BuildingType::BARRACKS_CAVALRY},
    {ProduceType::SOLIDER_MILITIA, BuildingType::BARRACKS_MILITIA},
    {ProduceType::TECH, BuildingType::LIBRARY},
    {ProduceType::EQUIP, BuildingType::BLACKSMITH},
    {ProduceType::EQUIPRECAST, BuildingType::BLACKSMITH},
    {ProduceType::MATERIALS, BuildingType::METERIALS_WORKSHOP},
};

}  // namespace

std::string ATKER_NAME(int landType) { return landType == 211 ? tr("黄巾军") : landType == 212 ? tr("西凉军") : ""; }
std::string ATKER_NAME_2(int wave) { return nth({"董卓军华雄", "董卓军郭汜", "董卓军李傕", "董卓军贾诩"}, std::clamp(wave, 1, 4)); }
std::string MONSTER_LV_NAME(int level) { return nth({"初级", "中级", "高级", "顶级"}, level); }
std::string MONSTER_COUNSELLOR_LV_NAME(int level) { return nth({"点兵教头", "点兵军师", "点兵将军", "点兵统领"}, level); }
std::string MILITARY_NAME(int troop) { return nth({"步兵", "弓兵", "骑兵"}, troop); }
std::string EQUIP_TYPE_NAME(int slot) { return nth({"武 器", "战 马", "盔 甲", "头 盔", "将 印", "兵 符"}, slot); }
std::string HEROSTAR_TYPE(int type) { return nth({"卦", "雷", "风", "火", "泽", "天", "地", "山", "水"}, type); }
std::string chief_name(int office) { return nth({"王", "丞相", "军师", "将军"}, office); }
std::string STATE_NAME_ORIGIN(int state) { return state == 0 ? tr("群雄") : nth({"魏", "蜀", "吴"}, state); }
std::string STATE_NAME_COMPELET_ORIGIN(int state) { return state == 0 ? tr("群雄") : nth({"魏国", "蜀国", "吴国"}, state); }

std::string ABILITY_NAME(int kind) {
  switch (kind) {
    case ABILITY_TYPE::ABILITY_TYPE_ATK: return tr("攻击");
    case ABILITY_TYPE::ABILITY_TYPE_DEF: return tr("防御");
    case ABILITY_TYPE::ABILITY_TYPE_BLOOD_ONE_COLOUM:
    case ABILITY_TYPE::ABILITY_TYPE_BLOOD_4_COLOUM: return tr("兵力");
    case ABILITY_TYPE::ABILITY_TYPE_FORCIABLE_ATK: return tr("强攻");
    case ABILITY_TYPE::ABILITY_TYPE_FORCIABLE_DEF:
    case ABILITY_TYPE::ABILITY_TYPE_FEMALE_FORCIABLE_DEF: return tr("强防");
    case ABILITY_TYPE::ABILITY_TYPE_EXTRA_INC: return tr("基础资质");
    default: return "";
  }
}

std::string PaperPiece_TYPE(int mission) {
  const int kind = mission / 10000, number = mission % 10000;
  if (kind < 1 || kind > 4 || number < 1 || number > 8) return "";
  constexpr const char* kPlans[] = {"民居图纸{1}", "木场图纸{1}", "农田图纸{1}", "铁矿图纸{1}"};
  return tr(kPlans[kind - 1], {number + 8});
}

std::vector<int> HEROSTAR_SUITNUM(int suit) {
  if (suit % 10 > 1) return {};
  if (suit >= 10 && suit <= 91) return {2, 4};
  if (suit >= 1000 && suit <= 1321) return {2};
  return {};
}

int produceTypeToBuildingType(std::string_view produceType) {
  for (const auto& [type, building] : kMakers) {
    if (produceType == type) return building;
  }
  throw std::logic_error(fmt::format("failed to convert produceType to buildingType, produceType: {}", produceType));
}

std::string buildingTypeToProduceType(int buildingType, const Json& production) {
  const auto underWay = [&](const char* type) {
    for (const Json& job : production) {
      if (job["type"].text() == type) return true;
    }
    return false;
  };
  for (const auto& [type, building] : kMakers) {
    if (building == buildingType && (building != BuildingType::BLACKSMITH || underWay(type))) return type;
  }
  throw std::logic_error(fmt::format("failed to convert buildingType to produceType, buildingType: {}", buildingType));
}

std::string CommonUtil::getShortServerName(std::string_view sign, int server, int state) {
  return tr("{1}{2}{3}〔server〕", {tr(sign), server, STATE_NAME_ORIGIN(state)});
}

std::string CommonUtil::getServerName(std::string_view sign, int server, int state) {
  return tr("{1}{2}{3}〔server〕", {tr(sign), server, STATE_NAME_COMPELET_ORIGIN(state)});
}

std::string CommonUtil::getFormatStateName(const Json& state) {
  if (!state["state_name"]) return trasnlateSvcStr(state.text());
  return tr("{1}-{2}", {state["state_name"], STATE_NAME_COMPELET_ORIGIN(state["ori_ustate"].as<int>())});
}
