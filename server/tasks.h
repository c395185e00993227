#pragma once
#include "server/player.h"

namespace server {

// What tasks count of a player's deeds and nothing else remembers. The numbers are kinds of cfg_guide.
namespace Deed {
enum Id : int {
  Forged = 30,
  TookTown = 35,
  Gathered = 1000,
  BeatBandits = 1006,
  Recruited = 1007,
  DidBranch = 1015,
  HurriedRecruits = 100003,
  Levied = 100004
};
}
void did(Player&, int deed, int64_t of = 0, int64_t count = 1);   // of: the piece, the level of the bandits or the town, the troop
int64_t didInAll(const Player&, int deed);                 // whatever it was of

Json tasksOf(Player&);                                     // as clients know them, with how far he is
Json finishedTask(Player&, int64_t step);                  // its row of cfg_guide; nothing while it isn't his, or isn't done
void endTask(Player&, int64_t step);                       // what comes next takes its place
void followTasks(Player&);                                 // after all that he does or meets: his client is told what has changed

}  // namespace server
