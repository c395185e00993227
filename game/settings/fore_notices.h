#pragma once
#include <string>
#include <vector>

#include "engine/json.h"

// What the game server will go through soon, with the hours in which it stops for that: a new season, or the merging of states.
struct ForeNotice {
  enum Kind { Season = 1, Merge = 2 };
  Json row{};

  Kind kind() const { return row["id"].as<Kind>(); }
  std::string stop() const;                                // when the server stops: tells a new notice from one that he has read
  bool isRead() const;
  void markRead() const;
};
std::vector<ForeNotice> foreNotices();                     // those that are to be shown
