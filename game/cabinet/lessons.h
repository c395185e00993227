#pragma once
#include <string>
#include <vector>

#include "game/player/book.h"

inline constexpr int kSlips = 7001, kGoldPaper = 7002;     // items: what makes books stronger, and what buys them

// Something that a book teaches: an entry of its "extra".
struct Lesson {
  int id = 0, quality = 0;
  bool operator==(const Lesson&) const = default;
  Json row() const;                                        // of the configuration
  std::string name() const, picture() const;
  std::string title() const, detail() const;               // "【攻城】" and "攻打城池时攻击提升"
};
std::vector<Lesson> lessonsOf(const Book&);
std::vector<Lesson> loreOf(int make);                      // all that such a book can teach, in its least quality
std::vector<std::string> mainLoreOf(int make);             // and what its main ability can be
Lesson boundLesson(int make);                              // what a good book surely teaches, for one troop: the store names it; or nothing
std::string textOf(const std::vector<Lesson>&);            // what they do, a line each

// Some of them serve only one hero or one troop, need another ability, or a lady who is good enough.
bool wakes(const Lesson&, int hero, const Json& lady);     // the lady at his side is, where one is needed
bool works(const Lesson&, int hero, const Json& books, const Json& lady);   // for the hero with these books; hero 0: for whoever will read it
