#pragma once
#include "game/player/player_ids.h"
#include "game/ui/runs.h"

// What technologies, buffs, books and VIP add, as screens foretell it: the server decides. Rates are fractions, 0.15 for fifteen percent.
namespace Uinfo {
int getMaxTidByTtype(int type);                            // his highest technology of that kind, or 0
int64_t getMaxValueByTtype(int type);                      // the best value among them

int64_t getBuffSumByType(int type);                        // buffs of the server
int64_t getUserBuff(int type);                             // his own: USER_BUFF_TYPE
int64_t getUserBuffEndTime(int type);                      // when the first of them ends or has ended, 0 without one
Json getUserBuffById(int buff);                            // those that ran when the server told

bool hasThisAbility(int hero, int skill, int quality = 5); // BookSkill, by the two books that he wears

int64_t getReducePerComb(int quality);                     // seconds less to forge equipment
double getReducePerBuild(), getReducePerTech();            // of the time
double getReducePerWorkShop();                             // more output
double getIncreasePerCollect(int landType, int hero = 0);
double getIncreasePerSoldier(int troop);                   // faster hiring

void setMilitarySoldierBuff(Json list);                    // faster hiring
void setMunitionSoldierBuff(Json list);
Runs getMillitarySoldierBuffAdd();                         // how much faster and how long
}  // namespace Uinfo
