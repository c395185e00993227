#pragma once
#include <map>

#include "game/core/scope.h"
#include "game/items/remedy.h"

// Up to four items that serve the same end: the player uses one that he has, or buys it and uses it at once.
struct ItemChoice {
  struct Free {
    int64_t left = 0;
    int type = 0;
  };
  std::vector<int> items{};
  std::string title{};
  std::function<void(int slot, int item, int freeType)> use{};   // freeType: 0 when it costs the item
  std::function<void(int slot)> buy{};                     // without it the chooser buys, and then uses
  std::map<int, std::string> texts{};                      // by item, in place of its own
  std::map<int, Free> free{};                              // uses without an item
  std::map<int, int64_t> costs{};                          // how many one use takes, where it is not one
  Source source{};                                         // of the wish, for a purchase without enough gold; the item is the chooser's
};

namespace ItemSelect {
void show(Scope&, ItemChoice);
void close();
}  // namespace ItemSelect
