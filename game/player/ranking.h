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
  std::string server{};                                    // only where players of several meet
};
RankRow readRank(const Json& row);                         // rank, uid, uname, ustate, score, reward
RankRow ownRank(int rank, int64_t score);                  // the player's, where the server tells no more of him
Color drawRank(const Widget& cell, const RankRow&);        // in a "rank_row"; what it is written in, for further columns
void drawMedal(const Widget& cell, int rank);              // in place of the number of the first three
std::vector<RankRow> mergeOwn(std::vector<RankRow>, const RankRow& own);   // in order, his own row among them; who has no place comes last

// What places bring, step by step.
struct RankStep {
  Json row{};
  int64_t first() const { return row[row["rank_min"] ? "rank_min" : "min_rank"].whole(); }
  int64_t last() const { return row[row["rank_max"] ? "rank_max" : "max_rank"].whole(); }
  Items reward() const { return getRewardTable(row["reward"]); }
};
int stepOf(int rank, const Json& steps);                   // from 1; 0: it brings nothing
void drawRanked(const Widget& cell, const RankRow&, int step, const char* none = "未上榜");   // in a "rank_row", with the step whose reward he gets
void drawStep(const Widget& cell, const Json& step, int number);   // in a "rank_reward": for whom it is, and what it brings
