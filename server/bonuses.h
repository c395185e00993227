#pragma once
#include "game/world/land.h"
#include "server/player.h"

namespace server {

// What a player is promised, whatever promises it, as his client foretells it: who needs a rate asks here. Rates are fractions: 0.15 for fifteen
// percent.
double gatheringRate(const Player&, const Land&, int64_t hero);   // more than what a hero of his quality gathers there
// Of a march to what stands there; with the house of the town near him and spells of the south, or not.
double secondsAField(const Player&, int landType, bool withTown = true);
double southernLoot(const Player&);                        // pieces of the map and tokens, 1 without a spell
double southernEscapes(const Player&);                     // of the southerners' bands, before his army is there
int64_t safeInStore(const Player&, int64_t resource);      // what robbers can't carry off
double hiringRate(const Player&, int64_t troop);           // more soldiers a minute
int64_t buildingSeconds(const Player&, const Json& plan);  // a row of lv_building
int64_t researchSeconds(const Player&, const Json& tech);  // a stage of it
int64_t forgingSeconds(const Player&, int64_t quality, int64_t kind);      // of equipment
double workshopRate(const Player&);                        // more materials in the same time
int64_t supplyOf(const Player&, int64_t resource);         // what the shop and the daily wheel bring at a time: the more the higher his palace

// What others add to one of these rates: const Bonus house{Bonus::March, [](const Player& player, int64_t) { return 0.1; }};
struct Bonus {
  enum Of { Gathering, March };
  using Rate = std::function<double(const Player&, int64_t resource)>;     // resource: that is gathered, 0 on a march
  Bonus(Of, Rate);
};

// Their sources, beside technologies.
double vipRate(const Player&, const char* column);         // while his VIP lasts
double talentRate(const Player&, int64_t talent, const char* column);   // of a VIP talent, while that lasts
Json buffsOfAll(const Player&);                            // the server's, by kind: how much, and until when; also those that activities bring
double buffRate(const Player&, int64_t type);              // of these
Json ownBuffs(const Player&);                              // his own, those that still last
double ownBuffRate(const Player&, int64_t type);           // of these: USER_BUFF_TYPE

}  // namespace server
