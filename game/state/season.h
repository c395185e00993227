#pragma once
#include "game/core/scope.h"
#include "game/items/reward_ladder.h"

namespace EventName {
inline constexpr Event SEASON_KNOWN{"season_known"};       // from when to when it runs
}  // namespace EventName

// The battle season: in the new imperial city the states fight over famous towns, and score for it. Pure rules get it as an argument.
struct Season {
  int number = 1;
  bool imperial = false;                                   // the server plays the new imperial city, also between two seasons
  bool on = false, inBattle = false, inBalance = false;    // a season runs: first they fight, then they count
  int awake() const { return imperial ? number : 0; }      // whose treasures show all that is in them; 0 for none
};
Season currentSeason();

enum class ImperialCityType { NONE, OLD, NEW };

namespace BattleSeasonOperate {
void setImperialCityType(const Json& type, const Json& names = {});   // as the step of the map says, with the names of the states
void setImperialCityTypeByStatus(int status);              // of the imperial city on the map
bool isImperialCity();

int64_t getStartTime(), getEndTime(), getBalanceTime();    // -1 until the server has told
std::string getSeasonName(int season), getSeasonTreasure(int season);
std::string getSeasonFlagName(int season), getSeasonFrameName(int season);

// The towns of the player's state, and what he did himself this week. Each step can be claimed once.
void requestSeasonConfig(Scope&, std::function<void(bool ok)> then = {});   // silent without then; nothing but in the new imperial city
void requestWeekReward(Scope&, std::function<void(bool ok)> then = {});   // the same, and only while a season runs
void setCptAndTotalScore(const Json& record);
int64_t getCptValue(), getTotalScore(), getWeekTotalScore();
Tiers getCptRewardList(), getWeekRewardList();             // the ready ones first
bool hasCptRewardToClaim(), hasWeekRewardToClaim();
void claimCptReward(Scope&, int step, Fn done = {});
void claimWeekReward(Scope&, int step, Fn done = {});

// How far the state is on the way to the next step.
struct Progress {
  int next = 0;                                            // 0 when all are reached
  int64_t need = 0;                                        // towns for it, or for the last one
  int64_t score = 0, nextScore = 0;                        // what the steps are worth; the same when all are reached
};
Progress getCptProgress();

// Jade and maps for goods; nothing but while a season runs.
void requestExchangeConfig(Scope&, Fn then);
void requestExchangeJade(Scope&, int row, std::function<void(const Item& gained)> then);
void requestExchangePaper(Scope&, int row, std::function<void(const Item& gained)> then);
int64_t getExchangeTime(int row);                          // how often he has had it
int64_t getPaperNum();

bool isEntryRedSpotShow();                                 // until he has looked into this season
void markRedSpot();
void checkEnterBattleSeason();                             // the notice of a new season, once
}  // namespace BattleSeasonOperate
