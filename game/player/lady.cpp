/*
 * Finds a lady's configuration row and the tokens for winning her or for her next quality.
 */
#include "game/player/lady.h"

#include "game/config/config_data.h"
#include "game/config/lookups.h"

Json Lady::known() const { return ConfigData::find("female_hero", id()); }
int64_t Lady::tokensNeeded() const { return owned() ? ConfigData::getBreakHeroPieceNum(quality()) : ConfigData::getUnlockHeroPieceNum(quality()); }
