#pragma once
#include <string>

#include "game/ui/dialog.h"

// For tools that play a real session against the local game.
void showLogin(const std::string& mainServer, const std::string& account);   // the client has booted
Args sampleOf(const std::string& dialog);                  // in the client's language, as what comes from the server would be
void tapLogin();                                           // GameState::IN_GAME says that the game is reached
void chooseState();                                        // where a new name is asked for it
