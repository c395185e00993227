#pragma once
#include <optional>
#include <string>

#include "game/city/plot.h"
#include "game/items/remedy.h"
#include "game/items/spend.h"
#include "game/ui/managers.h"

// What a player waits for at one place, whichever queue it is in: building work, or soldiers under training.
struct Job {
  int pos = 0;
  BuildingState work{};                                    // PRODUCING: soldiers
  int building = 0, level = 0;                             // as it stands there until the job is done
  int64_t end = 0, total = 0;                              // in the time of the server; seconds
  bool free = false;                                       // it may be ended at once for nothing
  int64_t price = 0;                                       // else for so much gold
};
std::optional<Job> jobAt(int pos);
std::optional<Job> soldiersJobAt(int pos);                 // the soldiers, also while the barracks are being raised
// At once, free or for its price. then: after the answer.
void finishJob(Scope&, const std::optional<Job>&, Deal, std::function<void(bool ok)> then = {});
void refetchJobs(Scope&, BuildingState work, Fn then = {});   // then: after success
void shortenJob(Scope&, const std::optional<Job>&, int item, Fn then = {});   // by one of his. then: after success, with the new rows

// Shows him what makes the work at a place shorter. place: its row. kind: what the field becomes, when it changes its kind.
inline void openSpeedUp(const Json& place, WAY_TYPE::Id job, int kind = 0) { openDialog("bd_speed_up", place, job, kind); }
