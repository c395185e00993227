#pragma once
#include "server/player.h"

namespace server {

// A lady's record is what clients know of her; "skills" holds how far she has come in each of the three, "days" counts their meetings.
Json ladyRecord(const Player&, int64_t lady);              // nothing for one whom he doesn't have
Json changeLady(Player&, int64_t lady, const Player::Change&);      // the answer is what she has become
void keepLady(Player&, const Json& lady);                  // likewise, where all of it is known
void befriend(Json& lady, int64_t points);                 // she grows fonder of her hero
void part(Player&, const Json& lady);                             // from her hero
void befriendFighters(Player&, const Json& fought);        // so do those whose heroes have fought for cities
Json ladySkills(const Json& lady);                         // as the client reads them

Json childrenOf(const Player&, int64_t hero);              // those at home too
bool isAtHome(const Player&, const Json& child);           // it can't help its father yet

}  // namespace server
