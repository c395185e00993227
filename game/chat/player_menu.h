#pragma once
#include "game/platform/profile.h"
#include "game/ui/widget.h"

void openPlayerMenu(const Widget& head, const Profile&);   // what can be done with whoever speaks; a player's own head opens his card
