#pragma once
#include "game/battle/log.h"
#include "game/items/items.h"

// What a fight brought, as its page shows it. watcher: where many fight together, each sees his own.
bool manyFought(const Json& log);                          // together: then each sees his own
Items lootRows(const Json& log, int64_t watcher);          // a row for each thing, the lord's experience first
std::string lootText(const Item&);                         // "银币 *12K", "兵书:火攻篇"

// The fights of a sweep for plans, one by one, and all that they brought together.
struct PlanFights {
  std::vector<std::optional<Item>> each{};                 // nothing where a fight brought nothing
  Items sum{};
};
PlanFights planFights(const Json& log);

// A hero's bar, level by level.
struct BarRun {
  int level = 0;
  double from = 0, to = 100;                               // percent
  bool operator==(const BarRun&) const = default;
};
std::vector<BarRun> barRuns(const Json& experience, int quality);   // {blv, bexp, alv, aexp}
