/*
 * Tells whether the player's task of type 34, or without one that of type 1006, has the given
 * level as the first number of its need.
 */
#include "game/march/bandit_task.h"

#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/player/task.h"

bool taskWantsBandits(int banditLevel) {
  constexpr int kDefeat = 34, kDefeatMany = 1006;
  const Json task = UinfoInterface::hasTaskByType(kDefeat), other = task ? task : UinfoInterface::hasTaskByType(kDefeatMany);
  const std::vector<int64_t> need = Task{ConfigData::find("guide", other["step"].whole())}.need();
  return !need.empty() && need.front() == banditLevel;
}
