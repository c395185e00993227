#pragma once
#include <functional>
#include <string>

#include "game/core/scope.h"

// The road from the chosen server into the game: main server, branch server, role. It ends once: in a session that loads, or in a
// message, and then the screen below it works.
namespace GameLogin {
void login();                                              // to User::server, with the account of the platform
void reLoginInGame();                                      // the same player on a new line, under his screens
void getAccountInfo(Scope&, std::function<void(const Json& roles)>);   // his role on each server, by index; nothing without an answer

void checkUpdate(Scope&, Fn current);                      // asks the game server; where there is a newer client, he is told to start again

// For the screens on the way.
void enterBranch(const std::string& address, Fn entered, Fn failed);
void enterGame();                                          // the role is there
}  // namespace GameLogin
