#pragma once
#include "server/player.h"

void addBlessing(const Player&, Json& hero);               // of today, to a hero on duty
