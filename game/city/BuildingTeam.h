#pragma once
#include "game/net/ask.h"

// The two building queues: what they work on, and what begins or ends that. What changes is told by the events BUILDING_, DELETE_ and
// TRANSFORM_ START, TIME_UPDATE and FINISH. Positions are those of buildings and fields; without work there, all answers are 0, false or nothing.
namespace BuildingTeam {
void create();                                             // once the player has been loaded
void take(const Json& rows);                               // from the server
void call_refreshWithSvc(Scope&, Fn then = {});            // then: after success

void startBuilding(Scope&, int pos, Fn then = {}, int type = 0);     // type: of the field, or of the soldiers that the militia will train
void startTransform(Scope&, int pos, Fn then, int type);
void quickBuild(int pos);                                  // ends it now, free or for gold, which it asks about
void quickBuildByMonster(int kind, int pos);               // with a free speed-up won from monsters
int64_t getQuickBuildGold(int pos);
void unlockBuildingTeam(int way, OnReply then);            // rents the second queue: 1 and 2 for gold, 3 on trial, 4 and 5 with an order

enum class State { Unknown, Free, FreeBuild, Lock, Used }; // FreeBuild: at work, and may be ended free
inline constexpr int kSecondQueueLevel = 20;               // of the player to whom it is offered
State listState(int team);                                 // 1, or 2 for the rented one
Json list(int team);                                       // its row; nothing while it is locked

bool isBuilingExist(int pos);                              // a queue names it, at work or not
bool isUnderBuilt(int pos), isUnderDelete(int pos), isUnderTransform(int pos);
bool canBuildFree(int pos);
int64_t getLeftTime(int pos);                              // in seconds; below 0 while the server is being asked for the end
bool getDoFree(int pos), getDropAccFree(int pos);
}  // namespace BuildingTeam
