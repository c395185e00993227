#pragma once
#include "game/config/spot.h"
#include "game/unrest/unrest.h"
#include "server/player.h"

namespace server {

// What unsettles the land in the local game. The plan of each stands in server/world/unrest.json. What is planned runs to its end, however often the
// player leaves and comes back; then it begins anew on another day. There is one tyrant for all: whoever comes first plans him.
void followUnrest(Player&);
Unrest unrestNow(const Player&, Unrest::Id);               // nothing when it is over
int64_t stepBegan(const Player&, Unrest::Id);
int64_t stepEnds(const Player&, Unrest::Id);               // 0 when all are over
int64_t foughtFor(const Player&, Unrest::Id);              // seconds, up to now or until the fights were over
int campAt(const Player&, Spot);                           // who camps there, where there are bandits at quiet times: a land type
bool tyrantHolds(const Player&, Spot);                     // the capital, while he has not been beaten

// What the player has done in it, since it has begun.
Json deed(const Player&, Unrest::Id, std::string_view what);
void keepDeed(Player&, Unrest::Id, std::string_view what, const Json& value);
int64_t scoreOf(const Player&, Unrest::Id);
void score(Player&, Unrest::Id, int64_t more);
inline constexpr int64_t kTyrantsPause = 1200;             // seconds between two waves of the tyrant's generals
void awaitWaves(Player&);                                  // that march against his castle
Json nextWave(const Player&, Unrest::Id);                  // the heroes of the next one, of bandits or the tyrant
void hasBeaten(Player&, int landType);                     // on the map
Json traitorsNews(Player&, Spot camp);                     // of their hostage, as the report tells it: who has beaten a camp learns where he is
void hasKilled(Player&, int64_t soldiers);                 // of the tyrant
void rewardVictors(Player&, int64_t state, int step);      // all who serve the state that has beaten the tyrant or his vanguard
bool hasFled(const Player&, int landType, Spot camp);      // before his army was there
bool bewitch(Player&);                                     // whose castle has fallen, while the south is here
int southernSpell(const Player&);                          // 1 helps him against the south, 2 hinders; 0 without one

}  // namespace server
