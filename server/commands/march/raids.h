#pragma once
#include "server/fight.h"
#include "server/marches.h"

namespace server {

Json enemyOf(const Player&);                               // a lord of another state: about as strong as the player, and from nearby
Json preyOf(const Player&);                                // one whom he surely beats, for his first war
Troops garrison(const Player&);                            // who defends his castle, in the order in which they fight
struct Help {
  Player* lord;
  Army army{};
};
std::vector<Help> helpFor(const Player&);                  // armies of other accounts that keep watch in his castle
void sendHelpHome(Player&);                                // before his castle moves
Json withstand(Player&, Json& log);                        // takeHome() for them all
void tellAllies(const Player&, const Json& attacker, const Json& log);     // who stood in his castle; attacker: partyOf() him
std::string unsafeOf(const Player&, const std::string& loot);              // what of it his storehouse doesn't protect
void expectAttack(Player&, int64_t id, const Json& enemy, int64_t arrives);
void endAttack(Player&, int64_t id);
void endure(Player&, const Json& enemy, Json log, const std::string& loot);   // what a fight for his castle has cost him, and the report
void keepAttacks(Player&, const char* source, const Json& attacks);   // all that come now. source: "group", "act139" or "act179"

}  // namespace server
