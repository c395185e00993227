#pragma once
#include <map>

#include "game/items/item.h"

struct BoardItem : Item {
  int quality = 0;                                         // its worth there, whatever it is elsewhere
};

// Two kinds of heroes who can be visited. The numbers are those of their boards in the configuration.
constexpr int kGoodHeroes = 214, kDivineHeroes = 213;
struct VisitPrice {
  int pill;                                                // an item for each visit, or
  int64_t one, ten;                                        // gold for so many
};
constexpr VisitPrice visitPrice(int kind) { return kind == kDivineHeroes ? VisitPrice{11019, 800, 6800} : VisitPrice{11018, 200, 1800}; }

// What a kind of visit may bring, by the cells of its board, and when a hero is sure to come.
class VisitBoard {
 public:
  explicit VisitBoard(int kind);
  const std::map<int, BoardItem>& items() const { return items_; }
  const std::map<int, int>& heroes() const { return heroes_; }
  int best() const;                                        // the hero of the greatest aptitude
  int cellOf(const Item& prize) const;                     // where the light stops; the first cell for what the board doesn't show
  int64_t untilSure(int64_t visits) const;
  int64_t round() const { return step; }                   // visits from one sure hero to the next

 private:
  std::map<int, BoardItem> items_;
  std::map<int, int> heroes_;
  int64_t first = 0, step = 0;
};
int heroOf(const Item& prize);                             // who came, perhaps once more; 0 for a mere item
