#pragma once
#include <string>
#include <vector>

#include "game/items/spend.h"

// Something that a building makes, or has made.
struct Product {
  Json row{};

  std::string type() const { return row["type"].text(); }  // a ProduceType
  int building() const { return row["buildingPos"].as<int>(); }
  int64_t left() const { return row["leftTime"].whole(); } // seconds
  double exactLeft() const { return row["leftTime"].real(); }
  int64_t total() const;                                   // that it takes
  bool isDone() const { return row["get"].whole() == 1; }  // it can be collected
  bool isOld() const { return row["waited"].flag(); }      // as PRODUCE_FINISH has told before
  bool hasLoot() const { return row["drop_acc_free"].whole() == 1; }   // a speed-up won from monsters may be used
  bool jumps() const { return row["is_jump"].flag(); }     // its time has just got shorter
  Json order() const { return row["data"]; }               // what exactly is made
};

// What the buildings of the city make: soldiers, research, equipment, materials; one thing at a time of each ProduceType. It is told by the
// events PRODUCE_UPDATE each second, PRODUCE_FINISH when it can be collected, and PRODUCE_FINAL_END. PRODUCE_FINISH comes again with each
// answer of the server, then marked as "waited". What isn't made takes 0 and costs 0.
namespace ProduceTeam {
void take(const Json& rows);                               // from the server
void call_refreshWithServer(Scope&, Fn then = {});         // then: after success
void refreshLocal();                                       // tells once more what can be collected
void update(std::string_view type, int64_t seconds);       // a screen has heard from the server how long it still takes

// Soldiers for so many minutes. then: the batches that the barracks have at work {soldier_count, left_ts}, and those that wait {id, soldier_count,
// ...}.
using Batches = std::function<void(const Json& working, const Json& waiting)>;
void produceSoldier(Scope&, std::string_view type, int pos, int troop, int minutes, Batches then);
// Has the soldiers of that barracks now. then: after the answer.
void quickBuild(Scope&, int pos, Deal, std::function<void(bool ok)> then = {});
void getSoldiers(int pos);                                 // collects them
void produceTech(int tech, std::function<void(bool ok)> then = {});   // then: after the answer; PRODUCE_START comes with the new rows
// Research, forging and recasting end at once for gold, or a hired talent shortens them for nothing. then: when the new rows have come.
enum class SpeedUp { Gold, Talent };
void quickProduce(std::string_view type, SpeedUp = SpeedUp::Gold, OnReply then = {});
// Forges what {model_id} names, or recasts {equip} with {stuff}. then: items, bag and resources are as they are now.
void produceEquip(std::string_view type, const Json& job, Fn then = {});
void getCombEquip(std::string_view type);                  // collects it
void gainMaterial(int slot);                               // collects what the workshop has made there
void getTech(int queue);                                   // collects what has been researched
void quickBuildByMonster(int kind, int pos, Fn then = {}); // with a free speed-up won from monsters: 2 for soldiers, 3 for research

const std::vector<Json>& listData();                       // all rows
std::vector<Json> equipProduceList();                      // those of the smithy: forging, then recasting
Json getProduceInfo(std::string_view type);                // nothing when there is none
bool isProducing(std::string_view type);                   // or waits to be collected
bool isProducingExist(std::string_view type);              // still at work
std::string jobIn(int building);                           // what is still at work there; "" for nothing
bool isReady(int building);                                // something waits there to be collected
int64_t getLeftTime(std::string_view type), getMaxProduceTime(std::string_view type);   // in seconds
int64_t getAccTime(std::string_view type);                 // above 0: a hired talent may speed it up
std::string talentJob(int building);                       // what he may speed up there; "" when there is nothing
bool getDropAccFree(int pos);                              // a speed-up won from monsters may be used in that building
int64_t getquickProduceGold(std::string_view type);        // to have it now
}  // namespace ProduceTeam
