#pragma once
#include "game/battle/log.h"
#include "game/items/items.h"
#include "game/ui/widget.h"

// A place of the line-up after a fight: who fought and what he learned, or that there is room for another.
struct HeroGain {
  enum Place { Fought, Waited, Open, Locked };             // Waited: he serves in the army, but was not sent
  Place place = Fought;
  HeroFace face{};
  int64_t lost = 0;                                        // soldiers
  Training experience{};                                   // nothing for who gained none
};
std::vector<HeroGain> heroGains(const BattleLog&, bool attacking, int64_t watcher);
std::vector<HeroGain> heroGains(const Json& experience);   // of a sweep, which nobody watches
void fillHeroGains(Scope&, const Widget& row, const std::vector<HeroGain>&);   // their bars run
