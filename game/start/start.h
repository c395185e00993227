#pragma once
#include "game/core/scope.h"

// The road into the game: language, splash, login background, version check; then the login takes over.
void startClient();                                        // after boot(); the first step comes with the next update
void playSplash(Fn then);
