#pragma once
#include "game/player/gear.h"

// What a divine breakthrough takes: for each place of a hero's equipment a piece with four times the art of that place, at level 5.
struct SecretArt {
  const char *title, *washed;
};
inline const SecretArt& artOf(int slot) {
  static constexpr SecretArt kArts[] = {{"攻击秘技", "1|5,1|5,1|5,1|5"}, {"防御秘技", "2|5,2|5,2|5,2|5"}, {"兵力秘技", "3|5,3|5,3|5,3|5"}};
  return kArts[(slot - 1) / 2];
}
inline bool fitsBreak(const Gear& gear, int slot) { return gear.slot() == slot && gear.row["wash_info"].text() == artOf(slot).washed; }
