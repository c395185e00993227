#pragma once
#include "game/config/spot.h"
#include "game/net/pushes.h"
#include "server/player.h"

namespace server {

// What has changed on the map since it was made, and whom to tell.
bool isInSeason(const Player&);                            // the imperial one
void changeLand(Player&, Spot, const Json& fields, int64_t until = 0);   // until: then all is as before, as a camp comes back; 0: for good
Json changesAt(const Player&, Spot);                       // "fields", and "until"
void changeFields(Json& land, const Json& fields);
void burn(Player&, Spot city);                             // for a while, after a lost defence
bool burns(const Player&, Spot city);

// Pushes: the map has to be asked for anew; the same of the small map, where towns and castles are dots in the colour of their state.
inline constexpr Event kLandsChanged = EventName::POS_MAP, kAreaChanged = EventName::AREA_MAP;
inline constexpr Event kWallChanged = EventName::ON_WALL_CHANGE;          // of his own city
inline constexpr Event kRegionsChanged = EventName::CPT_CITY_AREA;        // the ground around a town of the centre has another master

// Towns are the same for all who play, but the season has a world of its own. By castle id: what is no longer as configured.
Json keptTowns(const Player&);
void keepTown(Player&, Spot, const Json& fields);
void forgetTown(Player&, Spot, const Json& but);           // it is as configured again, but for these fields
void freeFields(Player&);                                  // no state has won any of those that are open to all

}  // namespace server
