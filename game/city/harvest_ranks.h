#pragma once
#include <map>
#include <vector>

#include "engine/json.h"
#include "game/config/ids.h"

namespace HARVEST_TYPE {
enum Id : int { NONE = 0, GREEN = 1, GOLD = 2 };
}

// Which fields a player's free levies would take: the ranked ones of a kind in their order, a first time (green) and a second (gold).
class HarvestRanks {
 public:
  explicit HarvestRanks(const Json& rows = {});            // the highest fields first
  void put(int pos, int type);                             // behind all others of that kind, unless it has its rank there
  void remove(int pos);
  HARVEST_TYPE::Id kindOf(int pos, int type, int levies) const;

 private:
  std::map<int, std::vector<int>> ranked;                  // positions by kind
};
