#include "game/player/gate.h"

#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/player/kept.h"
#include "game/player/task.h"
#include "game/player/uinfo.h"
#include "game/player/uinfo_interface.h"

namespace {

bool hasTech(int tech) {
  const Json needed = ConfigData::find("tech", tech);
  const Json& finished = kept(InfoType::TECH);
  return needed && std::any_of(finished.begin(), finished.end(), [&](const Json& each) {
           const Json row = ConfigData::find("tech", each["tid"].whole());
           return row && row["tclass"].whole() == needed["tclass"].whole() && row["tlv"].whole() >= needed["tlv"].whole();
         });
}

Json openTask(std::string_view field, int64_t value) {
  for (const Json& task : kept(InfoType::TASK))
    if (task[field].whole() == value && !Task{task}.finished()) return task;
  return {};
}

std::array<int64_t, 2> bossUnrest() {                      // step and time; 0 while there is none
  constexpr int kActivity = 179;
  return numbers<2>(Uinfo::getActivityInfo(kActivity)["avalue"].text());
}

}  // namespace

bool allowed(const Gate& gate, Tell way) {
  const struct {
    int needed;
    bool reached;
  } kSteps[] = {{gate.level, gate.level <= Uinfo::getPlayerLv()},
                {gate.vip, gate.vip <= Uinfo::getUserVip()},
                {gate.office, gate.office <= Uinfo::getOfficeLv()},
                {gate.mission, gate.mission <= Uinfo::getMissionId()},
                {std::max(gate.buildingLevel, gate.building ? 1 : 0), std::max(1, gate.buildingLevel) <= Uinfo::getBuildingLvByType(gate.building)},
                {gate.tech, gate.tech && hasTech(gate.tech)}};
  for (const auto& step : kSteps) {
    if (step.needed == 0 || step.reached) continue;
    if (way != Tell::Silent && *gate.text) tell(way, runs(gate.text, {}, {step.needed}));
    return false;
  }
  return true;
}

Json UinfoInterface::hasTaskByType(int type) { return openTask("type", type); }
Json UinfoInterface::hasTaskById(int step) { return openTask("step", step); }

bool Uinfo::checkBossUnrestInfo(bool openShop) {
  constexpr int kGathering = 1791, kFighting = 1792, kOnlyShop = -1;
  const int step = getBossUnrestStep();
  return step == kGathering || step == kFighting || (openShop && step == kOnlyShop);
}
int Uinfo::getBossUnrestStep() { return asInt(bossUnrest()[0]); }
int64_t Uinfo::getBossUnrestStepTime() { return bossUnrest()[1]; }
