#pragma once
#include "game/config/lookups.h"
#include "server/player.h"

namespace server {

ConfigData::WeaponProp artifactGains(const Player&);       // what those of the state give each of his heroes

}  // namespace server
