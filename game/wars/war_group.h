#pragma once
#include <optional>
#include <string>

#include "game/core/scope.h"
#include "game/ui/widget.h"
#include "game/world/land.h"

class Request;

// A war of states over a town, out of each of the forms in which the server sends it.
struct WarSide {
  int state = 0;                                           // 1 to 3; 0 is nobody's
  std::optional<int64_t> soldiers{};                       // not every form tells
};
struct WarGroup {
  Json row{};
  WarSide attacker{}, defender{};
  int64_t end = 0;                                         // then they fight
  Land target{};                                           // as far as the war tells of it; the map knows more

  int64_t id() const { return row["gtid"].whole(); }
};
WarGroup readWarGroup(const Json&);
inline constexpr double kWarNews = 5;                      // seconds until an open list or city asks again: others join and build all the time
Request warsAround();                                      // asks for all that concern the player, by where his castle stands

// How it is shown: his side on the left.
struct WarView {
  struct Side {
    int state = 0;
    const char* role = "";
    std::string forces{};                                  // what their number means
    std::optional<int64_t> soldiers{};
  };
  Side own{}, other{};
  bool attacks = false;                                    // the own side
};
enum class WarList { OfState, OfTown };                    // they call some forces by other names
WarView warView(const WarGroup&, int state, WarList);

void drawFightTime(Scope&, const Widget& label, int64_t end, const char* pattern);   // from then on they fight
void drawWar(Scope&, const Widget& cell, const WarGroup&, WarList, Fn joined);   // in a state_battle_item
