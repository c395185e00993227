#pragma once
#include <string>
#include <vector>

#include "game/items/item.h"

// A mission of the campaign that is fought.
constexpr int kMissionsOfAChapter = 6;
std::string chapterName(int chapter);                      // "" for one that this client doesn't know
struct Mission {
  enum Kind { Main, Artifact, Plans };
  Json row{};

  static Mission of(int id);
  static Mission read(const Json& given);                  // its number, or the record of one on the side, as the server sent it
  explicit operator bool() const { return static_cast<bool>(row); }
  int id() const;
  Kind kind() const;
  std::string name() const;
  int chapter() const { return row["chapter"].as<int>(); }
  int troop() const { return row["h_military"].as<int>(); }    // of the enemy
  int need() const { return row["need_mid"].as<int>(); }   // of those on the side: the mission that opens it
  int shownAfter() const { return row["mid_need"].as<int>(); }   // the mission that shows it
  bool isLast() const { return kind() == Main && id() % kMissionsOfAChapter == 0; }
  int place() const { return (id() - 1) % kMissionsOfAChapter + 1; }
  int64_t stamina() const;
  std::vector<int> monsters() const;
  Items reward(bool first) const;
  int64_t sweepStamina() const { return kind() == Plans ? 5 : 10; }
  int64_t sweeps(int64_t stamina) const;                   // at once
  bool canFight(int next) const;                           // next: the mission that he has still to win
};
