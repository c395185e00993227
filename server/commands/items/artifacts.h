#pragma once
#include "game/config/lookups.h"
#include "server/player.h"

ConfigData::WeaponProp artifactGains(const Player&);       // what those of the state give each of his heroes
