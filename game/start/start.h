#pragma once
#include "game/core/scope.h"

// The road into the game: language, splash, login background, version check; then the login takes over.
void startClient();                                        // after boot(); the first step comes with the next update

// Its steps, each calls back once.
void checkLang(Fn then);
void showChooseLang(std::function<void(bool changed)>, bool inGame);   // the login opens it as well; a choice there counts from the next start
void playSplash(Fn then);
void packageUpdate(const Json& reply);                      // another installation, as the update check would offer it
void checkVersionAndUpdate();                              // ends in Login::entry()

void askRepair(Scope&, Fn agreed = {});                    // back to the packaged version, from the next start on
