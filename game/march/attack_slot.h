#pragma once
#include "game/core/scope.h"
#include "game/heroes/hero_types.h"
#include "game/player/hero.h"
#include "game/ui/widget.h"

HERO_STATU::Id statusOf(const Hero&);                      // what he does, or that he has too few soldiers for anything

// A place in the set-up of an attack, on a widget CROSS_MOD_ATK_ITEM. His card stands to the right when he goes.
class AttackSlot {
 public:
  struct Ears {
    Fn chosen{}, up{}, refill{};
  };
  AttackSlot(Scope& shown, const Widget& slot, Ears);
  void show(const Hero&, int place);                       // among those who go; 0: he stays. No hero: the slot is empty

 private:
  void drawButtons(const Hero&, int place) const;
  void drawSoldiers(const Hero&);
  void move(bool goes);

  Scope& shown;
  Widget slot, card;
  int hero = 0;
  int64_t soldiers = 0;
  bool isGoing = false;
};
