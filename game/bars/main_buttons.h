#pragma once
#include <set>
#include <string_view>
#include <vector>

#include "engine/basics.h"

// A function of the main bar: what brings it, and what it opens.
struct MainButton {
  const char* name;
  double rank;                                             // the highest stands at the left, and above
  int level = 0;                                           // of the player, that brings it
  bool (*ready)() = nullptr;                               // what else must be so
  int news = 0;                                            // how its coming is told: a FeatureType, or one of these
  static constexpr int kSilent = 0, kGlow = -1;
  void (*tap)() = nullptr;
  bool keepsFrame = false;                                 // which else closes
  bool staysInFrame = false;
  bool seen = false;                                       // its red point leaves with a tap
  const char* once = nullptr;                              // a memo: it comes with a red point until he has tapped it once

  bool comes(int before, int now) const { return (level == 0 || (before < level && level <= now)) && (!ready || ready()); }
};
const std::vector<MainButton>& mainButtons();              // the first five that the player has stand in the row

enum class Guide { Heroes = 40, World = 135, Campaign = 250 };   // missions that open something
bool guideDone(Guide);

struct ButtonPlace {
  std::string_view button;
  bool inRow;
  Point at;
};
std::vector<ButtonPlace> placeButtons(const std::set<std::string_view>& owned);   // in the row and in the frame, each from its left
int frameLines(size_t buttons);                            // a hundred points high each
