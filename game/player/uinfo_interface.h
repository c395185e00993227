#pragma once
#include "game/core/scope.h"
#include "game/player/player_ids.h"

// What the player's state does by itself: pushes and the clock keep it current.
namespace UinfoInterface {
void initEvents();                                         // with each login, before anything is loaded
void checkWall();                                          // asks whether the city's wall is broken: WALL_UPDATE
void tellWall(const Json& reply);                          // the same for what another command of the wall has answered
void getSysStagingData();

// His tasks and activities.
Json hasTaskByType(int type);                              // his unfinished task of that kind, or nothing
Json hasTaskById(int step);

// Heroes in a team.
constexpr int REAL_MAX_HERO_NUM = 4;                       // places that a team shows
int MAX_HERO_NUM();                                        // how many of them the player may fill
void getMaxHeroNum(Scope&, std::function<void(int most)> then = {});   // asks for it; then: also after a failure

// What his VIP level and its purchases bring.
bool isVipFuncOpen(int func);                              // VIPFUNC
double getVipTalentRate(int talent);                       // 0.1 for ten percent
void setVipTalentTs(int talent, int64_t end);
bool checkVipTalentActive(int talent);
bool checkVipSwapMission();                                // he may sweep missions of the campaign
}  // namespace UinfoInterface
