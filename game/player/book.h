#pragma once
#include <string>
#include <string_view>

#include "engine/json.h"

// A military book, as the server sent it. An empty place of a hero is a record without a kind.
struct Book {
  static constexpr std::string_view kUid = "umb_id", kMake = "mb_id";
  static constexpr int kLegendary = 6;                     // such books have a place of their own
  Json row{};

  explicit operator bool() const { return static_cast<bool>(row[kMake]); }
  int64_t uid() const { return row[kUid].whole(); }
  int make() const { return row[kMake].as<int>(); }
  int hero() const { return row["hid"].as<int>(); }        // who reads it, or 0
  int level() const { return row["lv"].as<int>(); }
  bool isNew() const { return row["new"].flag(); }
  bool locked() const { return row["lock_military"].whole() != 0; }
  int quality() const;
  bool precious() const { return quality() >= 5 && row["extra"].size() >= 5; }   // the item lock guards it
  int slot() const { return quality() >= kLegendary ? 2 : 1; }
  std::string name() const;
  int64_t slips() const;                                   // what its level adds when it is recast
};
