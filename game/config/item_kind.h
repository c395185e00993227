#pragma once
#include <string>

#include "game/config/config_data.h"
#include "game/config/ids.h"

// A kind of thing that the player can have: a row of the table.
struct ItemKind {
  static constexpr int64_t kNoUse = 4;                     // of usage: neither a button nor a count
  Json row{};

  static ItemKind of(int item) { return {ConfigData::find("item", item)}; }
  bool isLadyToken() const { return row["item_type"].whole() == ITEM_TYPE::FEMALE_HERO_ITEM; }   // a piece that helps to win her
  int64_t usage() const { return row["usage"].whole(); }   // 0: it isn't for use
  std::string effect() const { return row["desc2"].text(); }
};
