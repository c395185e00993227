#pragma once
#include <vector>

#include "engine/json.h"

// A thing and how many: a reward, a cost, a drop, goods on a shelf.
struct Item {
  int id = 0;
  int64_t count = 0;                                       // of the kinds that isRow() names the number of a row: which hero, which robe
  Json record{};                                           // what the server sent with it: the whole hero, who gains the experience, the season

  static Item of(const Json& row);                         // {itemid, count} of a shelf, a price or a token
  bool isRow() const;
  int64_t row() const;                                     // the number of that row, also out of the record
  const char* table() const;                               // of the configuration, where it stands; "" for a mere item
};
using Items = std::vector<Item>;
constexpr int kAnyReward = 999999;                         // in the place of a number: something that has no row of its own
Items getRewardTable(const Json&);                         // "id|n,id|n" or [{itemid, count}, ...]; what nobody knows is left out
Json rewardList(const Items&);                             // the other way round, for the arguments of a dialog
Items gold(int64_t count);

// What a hero has learnt: the record of a HERO_EXP.
struct Training {
  Json row{};
  explicit operator bool() const { return static_cast<bool>(row); }
  int hero() const { return row["h_id"].as<int>(); }
  int64_t points() const { return row["exp"].whole(); }
  int before() const { return row["blv"].as<int>(); }      // his level, with so many points on the way to the next
  int after() const { return row["alv"].as<int>(); }
  int64_t pointsBefore() const { return row["bexp"].whole(); }
  int64_t pointsAfter() const { return row["aexp"].whole(); }
};
