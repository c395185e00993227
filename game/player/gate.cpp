/*
 * Compares the player's progress with the conditions of a gate in a fixed order. The first one
 * that is not met ends the check and supplies the number for the message.
 */
#include "game/player/gate.h"

#include "game/config/config_data.h"
#include "game/player/building.h"
#include "game/player/kept.h"
#include "game/player/lord.h"
#include "game/player/tech.h"
#include "game/player/vip.h"

namespace {

// Any finished tech of the same family at the needed level or above will do; a tech that
// Tech::of() doesn't know is never reached.
bool hasTech(int tech) {
  const Tech needed = Tech::of(tech);
  const Json& finished = kept(InfoType::TECH);
  return needed && std::any_of(finished.begin(), finished.end(), [&](const Json& each) {
           const Tech known = Tech::of(Tech{each}.id());
           return known && known.family() == needed.family() && known.level() >= needed.level();
         });
}

}  // namespace

bool allowed(const Gate& gate, Tell way) {
  // A needed value of 0 is no condition. A building without a level asks for level 1, since max(0,
  // 1) is 1.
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
    // An empty text or Silent only drops the message; the gate stays shut.
    if (way != Tell::Silent && *gate.text) tell(way, runs(gate.text, {}, {step.needed}));
    return false;
  }
  return true;
}
