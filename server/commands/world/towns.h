#pragma once
#include "game/world/land.h"
#include "server/player.h"

namespace server {

bool takesLord(const Land& town);                          // else it belongs to a state alone
inline constexpr int64_t kLordsTerm = 240 * 3600;          // seconds
int64_t termOf(const Json& kept);                          // its end, by what is kept of a town; 0 where lords come by the map's rule
struct Term {
  int64_t end = 0;
  bool isFree = false;                                     // nobody is lord there
};
Term usualTerm(Spot town, int64_t now);                    // by that rule: after each lord the town is free for as long
bool hasLord(const Land& town);
bool isHis(const Player&, const Land& town);               // his state holds it
int64_t townLevel(const Land& town);
int64_t townSoldiers(const Land& town);                    // who belong there
int64_t townSoldiersNow(const Player&, const Land& town);  // raids cost some each hour, until somebody repairs the walls
bool lacksSoldiers(const Player&, const Land& town);
void reinforce(Player&, const Land& town);                 // by what it loses in an hour
int64_t reinforcement(const Land& town);                   // so many
std::string yieldOf(const Land& town);                     // the items that its people make: "30001,11004"

}  // namespace server
