#pragma once
#include <string>
#include <vector>

#include "engine/json.h"

// What the game server will go through soon, with the hours in which it stops for that: a new season, or the merging of states.
struct ForeNotice {
  enum Kind : int { Season = 1, Merge = 2 };
  Json row{};

  struct NewState {
    std::string name, members;                             // those that it is made of
  };

  Kind kind() const { return row["id"].as<Kind>(); }
  int64_t start() const { return row["start_ts"].whole(); }
  int64_t end() const { return row["end_ts"].whole(); }
  std::string pause() const;                               // "停服维护时间：3月5日 2:00-6:30"
  std::vector<NewState> states() const;
  std::string stop() const;                                // when the server stops: tells a new notice from one that he has read
  bool isRead() const;
  void markRead() const;
};
std::vector<ForeNotice> foreNotices();                     // those that are to be shown
