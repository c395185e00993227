#pragma once
#include <string>

// For tools that play a real session against the local game.
void showLogin(const std::string& mainServer, const std::string& account);   // the client has booted
void tapLogin();                                           // GameState::IN_GAME says that the game is reached
void chooseState();                                        // where a new name is asked for it
