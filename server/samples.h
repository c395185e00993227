#pragma once
#include "engine/json.h"

namespace server {

// The sample worlds that server/world describes, and what players make of them.
//
// Each file maps commands to whole replies, and names of the local game's own to records: as they are, or as {"rich": .., "beginner": ..};
// "new" follows where it differs from the beginner, "season" and "war" from the rich one; "everybody" has what all players share. Times read
// "now", "now+3600" and "now-60", counted from the player's first day, or "today+3600", counted from when he comes back.
Json sampleWorld(std::string_view kind, int64_t firstDay);
Json settled(const Json&, int64_t now);                    // with numbers for these times

// What a player has changed in his world, and the sample with that: so he finds what is new there. Records are followed field by field,
// replies also element by element; a list of rows is his as a whole once he has changed it.
Json changesOf(const Json& now, const Json& before, int depth = 0);
Json withChanges(Json before, const Json& changes, int depth = 0);
Json bounded(const Json& changes);                         // of a saved game that somebody may have edited: the game can still reckon with it

std::vector<std::string> commandNames();                   // of all that code answers

}  // namespace server
