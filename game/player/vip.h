#pragma once
#include "engine/json.h"
#include "game/player/player_ids.h"

// What the player's VIP level and its purchases bring.
namespace Uinfo {
int getUserVip();
Json activeVip();                                          // the row of his level, or nothing when his time is over
void setVip(const Json& record);                           // level and experience; a rise is VIP_UP
void setVipInfo(const Json& record);                       // his time as well; he is told of a rise
}  // namespace Uinfo
namespace UinfoInterface {
bool isVipFuncOpen(int func);                              // VIPFUNC
void setVipFuncOpen(int func, bool open);
double getVipTalentRate(int talent);                       // 0.1 for ten percent
void setVipTalentTs(int talent, int64_t end);
bool checkVipTalentActive(int talent);
bool checkVipSwapMission();                                // he may sweep missions of the campaign
}  // namespace UinfoInterface
