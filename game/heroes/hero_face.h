#pragma once
#include <string>

#include "game/player/hero.h"
#include "game/ui/widget.h"

// What is seen of a hero wherever his head is shown.
struct HeroFace {
  int id = 0, level = 0, quality = 0, troop = 0;
  std::string name{}, portrait{};
};
HeroFace faceOf(const Hero&);                              // one of the player's, in the robe that he wears
HeroFace faceOfMonster(int id);                            // as the configuration has him
std::string lookOfShared(const Hero&);                     // of another player's, for getHeroHeadPath(): in his robe, if he has one on
std::string nameWithLevel(const HeroFace&);                // for a label with room for two lines, which long names need

// Paints the parts face, qua, seal, lbl_lv and lbl_name, as far as the cell has them.
struct HeroLook {
  bool grey = false;                                       // the face alone
};
void drawHero(const Widget& cell, const HeroFace&, HeroLook = {});

// What burns behind the best heroes, or with "moon" shines behind ladies, where one stands alone. The place is as large as the figure;
// that of a hero, the part "figure" beside it, breathes as it flares up.
void drawGlory(const Widget& place, int quality, std::string_view kind = "glory");

void drawAbove(const Widget& above, const Hero&);           // of the player, alone above the window that is about him: the layout hero_above

void drawRoundFace(const Widget& holder, const std::string& portrait);   // cut to a round that fills it; "" for none
