#pragma once
#include <string>

#include "game/items/items.h"

// A place in a ranking, whoever it is of.
struct RankRow {
  int rank = 0;                                            // 0: he has none, whatever the server calls that
  int64_t uid = 0;
  std::string name{};
  int state = 0;
  int64_t score = 0;
  bool own = false;
  Items reward{};
};
RankRow readRank(const Json& row);                         // rank, uid, uname, ustate, score, reward
Color drawRank(const Widget& cell, const RankRow&);        // in a "rank_row"; what it is written in, for further columns
