#pragma once
// clang-format off

// What a hero is doing, what his screen was opened for, and what can be done about a march of his.
namespace HERO_STATU { enum Id : int { LOW_BLOOD = -2, NULL_ = -1, FREE = 0, IN_ATK = 1, IN_NW = 2, IN_CLT = 3, IN_DEF = 4, IN_BATK = 5 }; }
namespace HERO_OPEN_TYPE {
enum Id : int {
  HERO_FREE = 0, HERO_PANEL = 1, RES_HERO_PANEL = 11, RES_HERO_STORE = 12, DEFEND_HERO_PANEL = 21, DEFEND_HERO_STORE = 22, HERO_STORE = 31,
  DEFEND_WALL = 41, BATTLE_HERO = 100, BATTLE_HERO_ATTACK = 101, BATTLE_HERO_DEFENSE = 102, BATTLE_HERO_ATTACK_DOWN = 103,
  BATTLE_HERO_DEFENSE_DOWN = 104, HERO_SHARE = 200
};
}
namespace HeroItemType { enum Id : int { HERO_SPEED_UP = 1, HERO_RECALL = 2 }; }
inline constexpr int hero_clt_time[] = {1, 2, 3, 4, 6, 9}; // hours of gathering, by quality from 1
inline constexpr int kLoyal = 100;                         // a general of the states can't become more so
