#pragma once
#include <string>
#include <vector>

#include "game/items/remedy.h"

// What must be met or paid before something begins: a line each, with what helps where it isn't.
struct Condition {
  std::string text{};
  bool met = true;
  const char* tip = "";                                    // in place of the mark: nothing helps but to wait
  const char* button = "";
  Fn press{};
};
inline constexpr Color kMet{255, 243, 185}, kUnmet{248, 88, 80};
// Into its cells `condition`; hides the others.
void fillConditions(const Widget& panel, const std::vector<Condition>&, Color unmet = kUnmet, Color met = kMet);

// The usual ones, as they are at this moment.
Condition needsBuilder(Fn leave);                          // leave: closes the dialog, when he goes to rent a second queue
Condition needsPalace(int64_t level, Fn visit = {});       // visit: shows what its next level takes
Condition needsPlayer(int64_t level);
Condition needsItems(const Item& cost, const Source&, bool showsHeld = true);   // with the way to more of them
