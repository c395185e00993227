#pragma once
#include <optional>

#include "game/player/hero.h"
#include "server/player.h"

namespace server {

// Heroes as clients know them: short rows of a player's world, completed from the configuration, and what they are worth together.
Json heroRow(const Player&, int64_t id);                   // as he is kept, without what he has on; nothing when nobody of that id serves him
std::vector<int64_t> idsOn(const Player&, Duty);           // who serves there
Json heroRecord(const Player&, const Json& row);           // as clients know him; the row has h_id, h_lv and what else is his own
Json heroesOn(const Player&, std::optional<Duty> = {});    // records of those who serve there, or anywhere
Json plainHero(const Json& row, int64_t aptitude = 0);     // the same of somebody who has nothing on; aptitude: that others give him
Json heroesOf(const Json& person);                         // of a made-up player: whole records, as of heroes of his own
Json newHero(Player&, int64_t id, int64_t level = 1);      // joins him; nothing when he is there already
Json robesOf(const Player&, int64_t hero);                 // that he has: skid, and status 1 for the one he wears
int64_t drillRows(const Player&, Duty);                    // of soldiers, more for each hero who serves there
constexpr int64_t kFewestRows = 2;
int64_t soldierRows(const Player&, Duty);                  // all that he leads, with what the academy has taught
std::vector<int64_t> powerBySource(const Player&);         // the same power by what it comes from, as Strength::Source counts that
void followPower(Player&);                                 // "upower" is what those on duty are worth; his client hears of a change

}  // namespace server
