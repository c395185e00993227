#pragma once
#include "game/core/scope.h"
#include "game/items/reward_ladder.h"

// The buttons of the state's hub.
namespace StateBtnType {
enum Id : int { TASK = 1, CITY = 2, WAR = 3, WEEK_REWARD = 4, HERO = 5, HONOUR = 6, OFFICER = 7, LOG = 8, BUILD = 9 };
}

// The red points of that hub: STATE_RED_POINT tells {type, hasRed}.
namespace RED_POINT_TYPE {
enum Id : int { RED_STATE_BUILD = 1, RED_STATE_OFFICE = 2, RED_STATE_TASK = 3, RED_STATE_VOTE = 4, RED_STATE_WEEK_REWARD = 5 };
}

// What one lacks of the two levels that open something; 0 where it is enough.
struct StateOpening {
  int stateLevel = 0, playerLevel = 0;
  bool isOpen() const { return stateLevel == 0 && playerLevel == 0; }
};

// A task of the whole state, with the player's own progress. The season's come anew each day.
struct StateTask : Tier {
  int64_t type = 0;                                        // of its kind, one at a time is worth showing
  bool isDaily() const { return type / 10000 == 1; }
  Runs line(std::initializer_list<Color>, float size = 25) const;   // "剿灭流寇(|12|/50)"
};

// The player's state: its record, elections, tasks, and the red points of its button.
namespace StateInfo {
int getStateLv(), getMaxStateLv(), getUStateRank();
int64_t getStateExp(), getStateBless(), getStateProgress();
std::string getStateNotice(), getStateName(), getStateAuthName();
void setStateName(std::string_view name);                  // as the server writes it
Json getStateCptInfo(), getStateCastleId();                // its capital
bool isStateAscendShow();
bool isIndependent();                                      // its king has won the throne, and appoints the officials
int getGuideStep();                                        // to which a new king has been led, from 1 to 6
StateOpening checkOpen(StateBtnType::Id);
int getOpenUserLv(StateBtnType::Id);

// The three packs of honour, for what the state has reached together.
void initStateRankInfo(const Json& rankInfo);              // as the server sent it, or with a pack more that he has taken
bool canClaimHonourReward(int pack, const Json& rankInfo);
bool showHonourRedPoint();

void requestStateVote();
struct VoteNews {
  bool withOfficerVoting = false;
};
void dealVoteInfo(const Json& elections, VoteNews = {});
void setOfficerVoteRedPointShow(bool voting);
bool isOfficerVoteRedPointShow();
bool isInNewImperialVote(), hasNewImperialVoteFinish(), isRevoteIndependent();
int64_t getNextVoteTs();
void setNextVoteTs(int64_t ts);

void requestTaskInfo();                                    // nothing as long as tasks are closed to him
std::vector<StateTask> getStateBaseTaskInfo();             // the ready ones first
std::vector<StateTask> getStateDailyTaskInfo();            // in their order; none while the season counts
std::vector<StateTask> getTaskByStatus(Claim);             // one of each type
std::optional<StateTask> getTask(int task);                // ON_STATE_TASK_UPDATED names the one to show
int64_t getDailyProgress();
int64_t getBaseTaskLeftTime();                             // seconds until there are new ones
void requestClaimTask(Scope&, int task, std::function<void(bool ok)> then = {});
void checkTaskRedPoint();

bool hasBuildStateRedPoint(), canOfficeUp();
Items officeCost();                                        // of the next rank of nobility, as the server will count
void initBtnNationRedPoint();                              // all of them, for a new button
void tellOwnRedPoints();                                   // of building and his rank, after he has built or risen
}  // namespace StateInfo
