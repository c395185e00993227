#pragma once
#include "game/state/state_info.h"
#include "game/ui/question.h"

// Whether a part of the state's hub is open to the player. If not, he is told which level is missing.
bool mayEnter(StateBtnType::Id, const char* title, Tell how = Tell::Window);
void openStateBuilding();                                  // where its members build, if he may
