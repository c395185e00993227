#include "game/city/products.h"

#include "game/city/produce_team.h"
#include "game/config/ids.h"
#include "game/player/soldier_operate.h"

namespace {

using namespace BuildingType;

constexpr Maker kMakers[] = {{BARRACKS_FOOT, "btn_0312", "btn_free_recruit", "", 2},
                             {BARRACKS_ARCHER, "btn_0312", "btn_free_recruit", "", 2},
                             {BARRACKS_CAVALRY, "btn_0312", "btn_free_recruit", "", 2},
                             {BARRACKS_MILITIA, "btn_0312", "btn_free_recruit", "", 2},
                             {LIBRARY, "btn_0346", "btn_free_tech", "btn_free_lbr", 3},
                             {BLACKSMITH, "btn_0318", "", "btn_free_bsm"},
                             {METERIALS_WORKSHOP, "btn_0347"}};

Json readyMaterials() {                                    // those of the first slot that has some
  for (const Json& job : ProduceTeam::listData())
    if (Product{job}.type() == ProduceType::MATERIALS && Product{job}.isDone()) return job;
  return {};
}

}  // namespace

const Maker* makerOf(int building) {
  const auto found = std::ranges::find(kMakers, building, &Maker::building);
  return found == std::end(kMakers) ? nullptr : found;
}

std::string productPicture(int building) {
  constexpr int kMaterials = 264, kTroops = 20;
  std::string name = std::to_string(building);
  if (building == METERIALS_WORKSHOP) name = fmt::format("icon_{}", kMaterials + readyMaterials()["team_type"].whole());
  if (building == BARRACKS_MILITIA) name = std::to_string(kTroops + SoldierOperate::getMilitiaType());
  return "ui/images/building_gain_icon/" + name + ".png";
}

void collect(int building) {
  switch (building) {
    case LIBRARY: return ProduceTeam::getTech(TECH_TYPE::NORMAL_TECH);
    case METERIALS_WORKSHOP: return ProduceTeam::gainMaterial(readyMaterials()["pos"].as<int>());
    case BLACKSMITH:
      for (const Json& job : ProduceTeam::equipProduceList())
        if (Product{job}.isDone()) ProduceTeam::getCombEquip(Product{job}.type());
      return;
    default: ProduceTeam::getSoldiers(building);
  }
}
