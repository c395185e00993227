#pragma once
#include "game/core/events.h"
#include "game/core/scope.h"
#include "game/player/task.h"

// How his first task stands after each change, as {data}: he can have its reward, he is still at it, or there is none.
namespace EventName {
inline constexpr Event TASK_FINISH{"task_finish"}, TASK_NEW{"task_new"}, TASK_NO_NEW{"task_no_new"};
}

// The player's tasks above the buttons of the main screen: the next one, or all of them.
namespace TaskBar {
void clickTaskBar();                                       // as a tap on the first task: its reward, or the way there
}

std::string progressOf(const Task&);                       // "(3/10)", or nothing where nothing is counted
const char* taskIcon(const Task&);
void claim(Scope&, const Task&, Fn then = {});             // its reward
