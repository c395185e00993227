#pragma once
#include "game/config/ids.h"
#include "game/items/items.h"
#include "game/net/ask.h"

// Where the wish for something arose, and what for: shops go on from there, and the makers learn what is wanted.
struct Source {
  int screen = 0, building = 0;                            // UI_TYPE, and for BUILDING which one
  int item = GOLD, way = WAY_TYPE::DEFAULT;
  std::string more{};                                      // the ids that the way is about: "125?2000001"
};
std::string getResourceDetailInfo(const Source&);          // as the makers read it

// The player has too little of it: shows him the ways to more.
void remedy(const Item& missing, const Source& = {});
OnReply remedyOf(int element);                             // for Request::on(100, ...), which names what a building costs
bool checkRes(const Items& cost, const Source& = {});      // whether he has it all; else with the remedy
bool checkSoldierNum(int troop, int64_t count, const Source& = {});       // too few will do, none won't

namespace Uinfo {
int getTaxCount();                                         // levies left today
void setTaxCount(int count);
}  // namespace Uinfo
