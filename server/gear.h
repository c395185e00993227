#pragma once
#include "server/player.h"

// The equipment of a player: whole records with a number each, ue_id, and the hero who wears it, hero_id; 0 is the bag.
Json gear(Player&);
Json gear(Player&, int64_t wearer);
void setGear(Player&, Json all);
Json addGear(Player&, int64_t kind);                       // into the bag; the new piece
