#pragma once
#include "game/battle/log.h"
#include "game/items/items.h"

// Something that a fight brought to somebody.
struct Drop {
  Json row{};

  int item() const { return row["itemid"].as<int>(); }
  int64_t count() const { return row["count"].whole(); }
  int64_t winner() const { return row["uid"].whole(); }
  int64_t owner() const { return row["wuid"].whole(); }    // of what belongs to who found it
  std::string winnerName() const { return row["uname"].text(); }
  bool byHelp() const { return row["isHelp"].whole() == 1; }   // he has won it in somebody else's fight
  Json robbed() const { return row["realRob"]; }           // so much of a store, of which the city has lost
  int64_t lost() const { return row["cityLost"].whole(); } // more
  int givenTo() const { return row["add_tip"].whole() == 11 ? row["add_state"].as<int>() : 0; }   // the state that has taken it, or 0
};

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
std::vector<BarRun> barRuns(const Training&, int quality);
