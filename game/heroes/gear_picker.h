#pragma once
#include "game/heroes/hero_strip.h"
#include "game/items/gear.h"
#include "game/items/gear_types.h"

// Whose piece: his gear or the bag's in a row, and the heroes at the thumb, on a widget gear_picker.
class GearPicker {
 public:
  static constexpr int kBag = 0, kFirst = -1;              // in place of a hero; kFirst also for a piece

  GearPicker(const Widget& ui, Fn chosen);                 // chosen: the player wants another piece, or another place to look for one
  void open(EQUIPTYPE::Id, int hero = kFirst, int64_t uid = kFirst);
  void refresh();                                          // what he has may have changed
  int hero() const { return hero_; }                       // or kBag
  Gear gear() const;                                       // as it is now; nothing where there is none

 private:
  Json pieces() const;
  void lookAt(int hero, int64_t uid);
  void scrollToChosen() const;

  Widget ui;
  Fn chosen;
  HeroStrip strip;
  EQUIPTYPE::Id kind{};
  int hero_ = kFirst;
  int64_t uid = kFirst;
  int place = 0, count = 0;                                // of the chosen one in the row
};
