#pragma once
#include <string>
#include <vector>

#include "game/items/item.h"
#include "game/player/mission.h"

// The rules of the campaign; the local game plays by the same ones. Its missions are numbered through, six to a chapter. The last one of a chapter
// has stars, and can be fought again and swept. Others hang on them: for pieces of an artifact, for plans of fields, and some without a fight.
constexpr int kMostStars = 3;

int openChapters(int next);                                // the last one that he may see
int chapterToShow(int next);                               // first: the one that he has just won, for what that has opened

// How a hero fares against an enemy: 1 when his troop beats the other, -1 when it is beaten.
int advantage(int ownTroop, int otherTroop);

// Two heroes of whom one joins for nothing, then the other for gold.
struct HeroOffer {
  Json row{};
  int mission() const { return row["mid"].as<int>(); }
  std::vector<int> waiting() const;                        // who has not joined
  bool isNew() const;                                      // none of them has
  void join(int hero);
};

// An armoury that is opened for gold: one blueprint with each visit, in their order, then it has to be opened again.
struct Armoury {
  Json row{};
  bool isShut() const;
  int64_t left() const { return row["max_atk_cell"].whole() - row["atk_count"].whole(); }
  Item blueprint() const;                                  // the next one
};
