#pragma once
#include "game/config/ids.h"
#include "game/world/land.h"
#include "server/player.h"

namespace server {

// The mail about a fight. Its parties are lords, or whoever holds a land.
Json partyOf(const Json& lord);
Json partyOf(const Player&, const Land&);
struct FightReport {
  Json attacker{}, defender{};
  int64_t fight = 0;                                       // its number, under which keepFight() has it
  bool won = false;                                        // by the attacker
  BATTLE_TYPE::Id kind = BATTLE_TYPE::ATK_NORMAL;
  Json more{};                                             // what else has come of it, by the fields of reports
};
int64_t sendReport(Player&, const FightReport&);           // the number of the mail

void tellGone(Player&, const Json& aim);                   // his army has found nobody there
void tellLate(Player&, const Json& aim);                   // a battle was over before it came
void tellUnfought(Player&, const Json& aim);               // nobody has come to the war that he has declared; once an hour
void tellFled(Player&, Spot camp);                         // the southerners who were there

// What has been won.
std::string robbed(const Land&);                           // what a town or a castle loses
Json dropsOf(const Json& winner, const std::string& loot, bool robbed = false);   // rob_info of a log; robbed: from a city

}  // namespace server
