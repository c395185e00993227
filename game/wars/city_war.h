#pragma once
#include "game/core/scope.h"
#include "game/ui/widget.h"
#include "game/world/land.h"

// A war between players: for a castle, or in an imperial season for a field of the centre.
struct CityWar {
  Json row{};
  Land attacker{}, defender{};                             // as the set-up of an attack takes them

  bool attacks(int state) const { return attacker.state() == state; }   // else he is on the side of the defender
  bool isBlitz() const { return row["add_type"].whole() != 0; }
  Json group() const { return row["gtid"]; }               // of those who attack, or defend
  int64_t end() const { return row["end_ts"].whole(); }
};
CityWar readCityWar(const Json&, bool imperial);

// What a player of that state can do, whose castle stands there.
struct CityWarWays {
  bool join = false, call = false;                         // call: for help
  bool operator==(const CityWarWays&) const = default;
};
bool isOfOthers(const CityWar&, int state);
CityWarWays waysIn(const CityWar&, int state, const Json& castle, bool imperial);

void drawCityWar(Scope&, const Widget& cell, const CityWar&, const char* time, Fn joined);   // in a cst_cw_item; time: "倒计时 {1}"
