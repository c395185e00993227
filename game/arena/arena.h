#pragma once
#include "game/heroes/line_up.h"
#include "game/net/ask.h"
#include "game/player/hero.h"
#include "game/ui/widget.h"

// Where the player stands in the arena, as the server said last. His line-ups are HeroOperate::ids(Duty::ArenaAttack) and (Duty::ArenaDefence).
struct Standing {
  int64_t rank = 0, left = 0, aDay = 0;                    // left: challenges, of so many a day
  int64_t rested = 0;                                      // when he may challenge again
  int64_t attack = 0, defence = 0;                         // how strong his line-ups are
};
const Standing& standing();
namespace EventName {
inline constexpr Event STANDING_CHANGED{"standing_changed"};
}

// Another lord of the arena whom he may challenge. The record tells of him, too.
struct Rival {
  Json row{};
  Json uid() const { return row["target_uid"]; }
  int64_t rank() const { return row["rank"].whole(); }
  int64_t defence() const { return row["def_score"].whole(); }   // how strong his line-up is
};

void fetchStanding(Scope&, std::function<void(const Json& rivals)> then = {});
void fetchPower(Scope&);                                   // of both line-ups
Request saving(Duty, const LineUp&);                       // ask() it: then that is his line-up

// A place in a line-up, on the layout arena_hero: one of the player's heroes, or one of a rival's as the server has him. Nobody: an empty place.
void drawArenaHero(const Widget& cell, const Hero&, bool open = false);   // open: somebody can join there
void drawArenaHero(const Widget& cell, const Json& rivals);
