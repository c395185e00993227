#pragma once
#include <optional>

#include "game/player/hero.h"
#include "server/player.h"

namespace server {

Json heroRow(const Player&, int64_t id);                   // as he is kept, without what he has on; nothing when nobody of that id serves him
std::vector<int64_t> idsOn(const Player&, Duty);           // who serves there
Json heroRecord(const Player&, const Json& row);           // as clients know him; the row has h_id, h_lv and what else is his own
Json heroesOn(const Player&, std::optional<Duty> = {});    // records of those who serve there, or anywhere
Json plainHero(const Json& row, int64_t aptitude = 0);     // the same of somebody who has nothing on; aptitude: that others give him
Json heroesOf(const Json& person);                         // of a made-up player: whole records, as of heroes of his own
Json newHero(Player&, int64_t id, int64_t level = 1);      // joins him; nothing when he is there already
void fillWhoComesHome(Player&, const std::vector<int64_t>& ids);   // from the city, where the lord has ordered it
void fillWhoIsHome(Player&);                               // likewise, when there are new soldiers
int64_t fillGuards(Player&);                               // those of the guards' office get new soldiers; when the next one does, or 0
std::vector<int64_t> powerBySource(const Player&);         // the same power by what it comes from, as Strength::Source counts that
void followPower(Player&);                                 // "upower" is what those on duty are worth; his client hears of a change
Json teach(Player&, int64_t hero, int64_t exp);            // he rises, up to the lord's level; the answer is the row of a reward
std::optional<Json> feed(Player&, int64_t item, int64_t count, int64_t hero);   // the answer; nothing for what is no pill

}  // namespace server
