#include "game/heroes/hero_modes.h"

#include "game/player/hero_operate.h"

const HeroMode& heroMode(int id) {
  using namespace HERO_OPEN_TYPE;
  using enum Duty;
  static const std::vector<HeroMode> kModes = {{HERO_PANEL, Army, {Army}},
                                               {HERO_STORE, Army, {Army, Resource, Wall, Free}},
                                               {RES_HERO_PANEL, Resource, {Resource}},
                                               {RES_HERO_STORE, Resource, {Resource, Free}},
                                               {DEFEND_HERO_PANEL, Wall, {Wall}},
                                               {DEFEND_HERO_STORE, Wall, {Wall, Free}},
                                               {DEFEND_WALL, Wall, {Wall}},
                                               {BATTLE_HERO_ATTACK, ArenaAttack, {ArenaAttack}},
                                               {BATTLE_HERO_DEFENSE, ArenaDefence, {ArenaDefence}},
                                               {BATTLE_HERO_ATTACK_DOWN, ArenaAttack},
                                               {BATTLE_HERO_DEFENSE_DOWN, ArenaDefence},
                                               {HERO_SHARE, Free}};
  const auto found = std::ranges::find(kModes, id, &HeroMode::id);
  return found == kModes.end() ? kModes.front() : *found;
}

std::vector<int> heroesOf(const HeroMode& mode) {
  if (mode.isShare()) return {};
  if (mode.joinsArena()) return HeroOperate::getExtraHeros(mode.duty);
  std::vector<int> all;
  for (const Duty duty : mode.strip)
    for (const int hero : HeroOperate::ids(duty)) all.push_back(hero);
  return all;
}

int washListOf(const HeroMode& mode, Duty serves) {
  if (mode.joinsArena()) return mode.id;
  const bool isStore = mode.strip.size() > 1;
  if (isStore && serves == Duty::Free) return 0;
  return static_cast<int>(mode.id == HERO_OPEN_TYPE::HERO_STORE ? serves : mode.duty);
}
