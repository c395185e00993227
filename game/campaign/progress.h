#pragma once
#include "game/campaign/rules.h"
#include "game/core/scope.h"

// How far the player is in the campaign. It is fetched once in a session; what he wins is added here.
namespace campaign {
int next();                                                // the mission that he has still to win
int starsOf(const Mission&);                               // of the last mission of a chapter, or of one for plans
bool canSweep(const Mission&);
int vipThatSweeps();                                       // from that level on three stars aren't needed

void fetch(Scope&, Fn then);                               // also after a failure: what the player's record says will do
void fetchAgain(Scope&, Fn then);                          // only after a success
void fetchSideMissions(Scope&, int chapter, std::function<void(const Json& byKind)> then);
void won(const Mission&, int stars);
}  // namespace campaign
