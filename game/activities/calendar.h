#pragma once
#include "game/core/time_text.h"
#include "game/player/activity.h"

// What this client knows of activities: their titles, their pages, and the list in which each stands.
enum class ActivitySet { Normal, Anniversary, Festival };

std::vector<Activity> activitiesOf(ActivitySet);           // what has no title there gets no row
std::string titleOf(const Activity&);
std::string pageOf(int aid);
std::string carnivalTitle(int64_t edition);                // nothing for one that this client doesn't know

bool calls(const Activity&);                               // a red point: something to do, or new since less than a day
void markSeen(const Activity&);                            // then it is no longer new
bool anyCalls(ActivitySet);
bool hasBegun(const Activity&, TimeText = TimeText::LargestWord);   // else he is told when it will
