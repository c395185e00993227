#pragma once
#include "game/core/scope.h"
#include "game/player/task.h"

// The player's tasks above the buttons of the main screen: the next one, or all of them.
namespace TaskBar {
void clickTaskBar();                                       // as a tap on the first task: its reward, or the way there
}

std::string progressOf(const Task&);                       // "(3/10)", or nothing where nothing is counted
const char* taskIcon(const Task&);
void claim(Scope&, const Task&, Fn then = {});             // its reward
