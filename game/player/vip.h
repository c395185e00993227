#pragma once
#include "engine/json.h"

namespace VIP_TALENT_TYPE {
enum Id : int { ARMY_SPEED = 37, EMPLY_SPEED = 38 };
}

// What the player's VIP level and its purchases bring him.
namespace UinfoInterface {
bool isVipFuncOpen(int func);                              // VIPFUNC
void setVipFuncOpen(int func, bool enable);
double getVipTalentRate(int talent);                       // 0.1 for ten percent
void setVipTalentTs(int talent, int64_t end);
bool checkVipTalentActive(int talent);
bool checkVipSwapMission();                                // he may sweep missions of the campaign
}  // namespace UinfoInterface

namespace Uinfo {
Json activeVip();                                          // the row of his level, or nothing when his time is over
void setVip(const Json& record);                           // level and experience; a rise is VIP_UP
void setVipInfo(const Json& record);                       // level, experience and time, as a purchase changed them
}  // namespace Uinfo
