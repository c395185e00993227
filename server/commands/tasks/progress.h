#pragma once
#include "server/deeds.h"

namespace server {

Json tasksOf(Player&);                                     // as clients know them, with how far he is
bool isGuidedTo(const Player&, int64_t milestone);         // 40 the heroes, 135 the world, 250 the campaign
Json finishedTask(Player&, int64_t step);                  // its row of cfg_guide; nothing while it isn't his, or isn't done
void endTask(Player&, int64_t step);                       // what comes next takes its place
void remindOfTask(Player&);                                // a main one that a fight has finished, when he may be back from it
void followTasks(Player&);                                 // after all that he does or meets: his client is told what has changed

}  // namespace server
