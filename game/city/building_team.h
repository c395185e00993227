#pragma once
#include "game/city/plot.h"
#include "game/items/spend.h"
#include "game/player/player_events.h"

// The two building queues: what they work on, and what begins or ends that. Positions are those of buildings and fields; without work there,
// all answers are 0, false or nothing.
namespace BuildingTeam {
// What changes is told by events. start and finish carry the row of the queue, tick {buildingPos, buildingType, leftTime}.
struct Work {
  BuildingState state;
  Event start, tick, finish;
};
inline constexpr Work kWorks[] = {
    {BuildingState::UNDER_BUILT, EventName::BUILDING_START, EventName::BUILDING_TIME_UPDATE, EventName::BUILDING_FINISH},
    {BuildingState::UNDER_DELETE, EventName::DELETE_START, EventName::DELETE_TIME_UPDATE, EventName::DELETE_FINISH},
    {BuildingState::TRANSFORM, EventName::TRANSFORM_START, EventName::TRANSFORM_TIME_UPDATE, EventName::TRANSFORM_FINISH}};

void take(const Json& rows);                               // from the server
void call_refreshWithSvc(Scope&, Fn then = {});            // then: after success

void startBuilding(Scope&, int pos, Fn then = {}, int type = 0);   // type: of the field, or of the soldiers that the militia will train
void startTransform(Scope&, int pos, Fn then, int type);
void quickBuild(int pos);                                  // ends it now, free or for gold, which it asks about
// The same with a question of one's own. then: after the answer.
void quickBuild(Scope&, int pos, Deal, std::function<void(bool ok)> then = {});
void quickBuildByMonster(int kind, int pos);               // with a free speed-up won from monsters
int64_t getQuickBuildGold(int pos);
void unlockBuildingTeam(int way, OnReply then);            // rents the second queue: 1 and 2 for gold, 3 on trial, 4 and 5 with an order

enum class State { Free, FreeBuild, Lock, Used };          // FreeBuild: at work, and may be ended free
inline constexpr int kSecondQueueLevel = 20;               // of the player to whom it is offered
State listState(int team);                                 // 1, or 2 for the rented one
Json list(int team);                                       // its row; nothing while it is locked

Json rowAt(int pos);                                       // of the queue that works there
BuildingState workAt(int pos);                             // one of kWorks, or NONE
bool canBuildFree(int pos), getDropAccFree(int pos);
int64_t getLeftTime(int pos);                              // in seconds; below 0 while the server is being asked for the end
int64_t getNeedTime(BuildingState work, int building, int level);   // from its start; level: that stands there until it is done

// The rows at the edge of the city, one a queue: what it builds and how long it takes, and the way there.
void createPanel();
void drawPanel();                                          // each second, and whenever the queues have changed
void gotoRandomBuilding_public();                          // to the next building worth upgrading; after the last to the first
Widget listUI(int team);                                   // the row of a queue, for the guides
}  // namespace BuildingTeam
