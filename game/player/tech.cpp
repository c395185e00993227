#include "game/player/tech.h"

#include "game/config/config_data.h"

Tech Tech::of(int id) { return {ConfigData::find("tech", id)}; }
