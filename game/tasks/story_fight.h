#pragma once
#include "engine/basics.h"

// Fights that the tutorial only tells of: the server knows nothing of them, and their end is certain.
enum class StoryFight { Turbans, Robbers };
void playStoryFight(StoryFight, Fn then);
