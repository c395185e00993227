#pragma once
#include <string>
#include <vector>

#include "game/items/remedy.h"
#include "game/ui/colors.h"

// What must be met or paid before something begins: a line each, with what helps where it isn't.
struct Condition {
  std::string text{};
  std::string held{};                                      // how much of it he has, behind the text
  bool met = true;
  const char* tip = "";                                    // in place of the mark: nothing helps but to wait
  const char* button = "";
  Fn press{};
};
struct ConditionInk {                                      // for dark grounds
  Color text{255, 243, 185}, unmet{248, 88, 80}, enough = DarkWindowTxtColor::GREEN;
};
// Into its cells `condition`; hides the others.
void fillConditions(const Widget& panel, const std::vector<Condition>&, const ConditionInk& = {});

// The usual ones, as they are at this moment.
Condition needsBuilder(Fn leave);                          // leave: closes the dialog, when he goes to rent a second queue
Condition needsPalace(int64_t level, Fn visit = {});       // visit: shows what its next level takes
Condition needsPlayer(int64_t level);
Condition needsItems(const Item& cost, const Source&, bool showsHeld = true);   // with the way to more of them
