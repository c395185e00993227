#pragma once
#include "server/player.h"

namespace server {

// The made-up players: friends and rivals, officials, castles of the map. Their rows have the fields of a player's record, and castle_id,
// heroes and voice. What becomes of one of them is the same for all.
Json people(const Player&);                                // the strongest first
Json person(const Player&, int64_t uid);
void keepPerson(Player&, const Json& person);
bool isOnline(const Player&, int64_t uid);                 // some come, some go, hour by hour
std::string words(const Player&, const Json& person, const char* occasion);   // "says": by himself; "answers": to somebody

// A page of a ranking by power, the player among the others: of those that belong there, or of all.
Json ranking(const Player&, int64_t page, const std::function<bool(const Json& person)>& belongs = {});
Json rankingOf(const Player&, int64_t page, const Json& inOrder);   // the same of those whom another order puts there, by their records

}  // namespace server
