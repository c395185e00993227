#pragma once
#include "game/core/scope.h"

// In which language the client speaks: the one that was chosen, the only one, or the player's choice.
void checkLang(Fn then);                                   // at the start
void showChooseLang(std::function<void(bool changed)>, bool inGame);   // a choice in the game counts from the next start on
