#pragma once
#include <string>

#include "game/core/scope.h"
#include "game/player/hero.h"
#include "game/ui/widget.h"

// A place in a line-up, on a widget hero_item_n: a hero with his soldiers, or one that is open or locked.
class HeroCard {
 public:
  HeroCard(Scope& shown, const Widget& card, Duty duty, Fn leave);   // leave: closes the line-up's screen, as he goes to choose a hero
  void show(const Hero&);
  void showOpen() const;
  void showLocked(const std::string& why) const;

 private:
  void drawSoldiers(const Hero&);
  void drawMark(const Hero&) const;
  void showAsEmpty(const std::string& text, bool isOpen) const;

  Scope& shown;
  Widget card;
  Duty duty;
  Fn leave;
  Scope arrival;                                           // of new soldiers, until the next drawing
};
