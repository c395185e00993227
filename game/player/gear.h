#pragma once
#include <string>
#include <vector>

#include "engine/json.h"

// What was washed into a piece: one of its four places. Type 0 is an empty one.
struct GearSkill {
  int type = 0, level = 0;
  bool full = false;                                       // it can't rise on this piece
};

// Equipment or a season treasure, as the server sent it. One with utid is a treasure.
struct Gear {
  static constexpr const char *kUid = "ue_id", *kMake = "e_id", *kQuality = "e_qua", *kSlot = "e_type";   // to look rows up and sort them
  Json row{};

  explicit operator bool() const { return static_cast<bool>(row); }
  bool treasure() const { return static_cast<bool>(row["utid"]); }
  int64_t uid() const { return row[kUid].whole(); }
  int make() const { return row[kMake].as<int>(); }
  int quality() const { return row[kQuality].as<int>(); }
  int slot() const { return row[kSlot].as<int>(); }        // 1 to 6, of treasures 7 and 8
  static constexpr int kFirstTreasure = 7, kSkills = 4;
  int hero() const { return row["hero_id"].as<int>(); }    // who wears it, 0 in the bag
  int recast() const { return row["e_recast"].as<int>(); }
  bool secret() const { return row["e_star"].whole() > row["e_max_star"].whole(); }   // it has the hidden skill
  std::string name() const;                                // "破军戟 +3"
  std::vector<GearSkill> skills() const;                   // all four places
};
