#pragma once
#include <string>
#include <vector>

#include "game/ui/widget.h"

inline constexpr int kSlips = 7001, kGoldPaper = 7002;     // items: what makes books stronger, and what buys them

// A military book, as the server sent it. An empty place of a hero is a record without a kind.
struct Book {
  static constexpr std::string_view kUid = "umb_id";
  static constexpr int kLegendary = 6;                     // such books have a place of their own
  Json row{};

  explicit operator bool() const { return static_cast<bool>(row["mb_id"]); }
  int64_t uid() const { return row[kUid].whole(); }
  int make() const { return row["mb_id"].as<int>(); }
  int hero() const { return row["hid"].as<int>(); }        // who reads it, or 0
  int level() const { return row["lv"].as<int>(); }
  bool locked() const { return row["lock_military"].whole() != 0; }
  int quality() const;
  bool precious() const { return quality() >= 5 && row["extra"].size() >= 5; }   // the item lock guards it
  int slot() const { return quality() >= kLegendary ? 2 : 1; }
  std::string name() const;
  int64_t slips() const;                                   // what its level adds when it is recast
};
void drawBook(const Widget& cell, const Book&);            // book_item; without a book an empty one
Json sampleBook();                                         // for the pictures of screens

std::vector<Book> looseBooks();                            // that nobody reads, the best first
Book wornBook(int hero, int slot);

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
std::string textOf(const std::vector<Lesson>&);            // what they do, a line each

// Some of them serve only one hero or one troop, need another ability, or a lady who is good enough.
bool wakes(const Lesson&, int hero, const Json& lady);     // the lady at his side is, where one is needed
bool works(const Lesson&, int hero, const Json& books, const Json& lady);   // for the hero with these books; hero 0: for whoever will read it
bool works(const Lesson&, int hero);                       // for one of the player's
