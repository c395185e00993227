#pragma once
#include "game/config/ids.h"
#include "game/world/land.h"
#include "server/fight.h"

namespace server {

Troops defendersOf(const Player&, const Land&);            // of a camp, a town or another player's castle
bool isTaken(const Player&, const Land&);                  // somebody else gathers there
int64_t priceToSeize(const Player&, const Land&);          // gold, when he is of the player's state
Json enemyOf(const Player&);                               // a lord of another state: about as strong as the player, and from nearby
std::string robbed(const Land&);                           // what a town or a castle loses
Json dropsOf(const Json& winner, const std::string& loot, bool robbed = false);   // rob_info of a log; robbed: from a city
std::string lootOf(const Player&, const Land&);            // what there is to be won, as luck will have it
void beatCamp(Player&, const Land&);                       // they are gone for a while

// The mail about a fight. Its parties are lords, or whoever holds a land.
Json partyOf(const Json& lord);
Json partyOf(const Land&);
struct FightReport {
  Json attacker{}, defender{};
  int64_t fight = 0;                                       // its number, under which keepFight() has it
  bool won = false;                                        // by the attacker
  BATTLE_TYPE::Id kind = BATTLE_TYPE::ATK_NORMAL;
  Json more{};                                             // what else has come of it, by the fields of reports
};
int64_t sendReport(Player&, const FightReport&);           // the number of the mail

}  // namespace server
