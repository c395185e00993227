/*
 * Lists what monsters of a land and level may drop. Rows from the server go first, and the
 * built-in table answers only when none of them fits.
 */
#include "game/player/monster_loot.h"

#include <set>

#include "game/core/rows.h"
#include "game/player/getters.h"
#include "game/player/kept.h"

namespace {
const Getters entry{{.type = InfoType::MONST_LOOT, .question = asks("getAllWildDropInfo")}};
}

std::vector<Uinfo::Loot> Uinfo::getMonstLoot(int landType, int level) {
  // clang-format off
  struct Known { int landType, from, to; std::vector<int> items; };
  static const Known all[] = {
      {201, 1, 5, {1, 2}}, {201, 6, 6, {1, 2, 2001, 2002}}, {201, 7, 7, {1, 2, 2001, 2005}}, {201, 8, 8, {1, 2, 2002, 2003}},
      {201, 9, 9, {1, 2, 2005, 2006}}, {201, 10, 10, {1, 2, 2003, 2004}}, {201, 11, 11, {1, 2, 2007, 2008}}, {201, 12, 12, {1, 2, 2007, 2011}},
      {201, 13, 13, {1, 2, 2008, 2009}}, {201, 14, 14, {1, 2, 2011, 2012}}, {201, 15, 15, {1, 2, 2009, 2010}}, {201, 16, 18, {1, 2, 15003}},
      {221, 1, 4, {12001, 12002, 55, 17021}}, {211, 1, 1, {1, 2, 43}}, {212, 1, 1, {1, 2, 43}}, {231, 1, 1, {1, 2, 72}}, {232, 1, 1, {1, 2, 72}}};
  // clang-format on
  std::vector<Loot> loot;
  // Kept apart from whether loot is empty: a fitting row without drops gives an empty list and
  // must not fall through to the table.
  bool isTold = false;                                     // maybe that there is none
  for (const Json& row : kept(InfoType::MONST_LOOT)) {     // the latest row counts
    if (row["w_type"].whole() != landType || row["w_lv"].whole() != level) continue;
    isTold = true;
    loot.clear();
    const std::vector<int64_t> listed = numbers(row["certain_drop"].text());
    const std::set<int64_t> certain(listed.begin(), listed.end());
    // Only items in drop are listed; certain_drop merely marks which of them are sure.
    for (const int64_t item : numbers(row["drop"].text())) loot.push_back({static_cast<int>(item), certain.contains(item)});
    std::ranges::stable_sort(loot, {}, &Loot::item);
  }
  if (isTold) return loot;
  // isCertain stays unset here. Level 17 of land 201 falls into 16 to 18 and gives 1, 2 and 15003;
  // a level outside the ranges gives nothing.
  for (const Known& known : all)
    if (known.landType == landType && level >= known.from && level <= known.to)
      for (const int item : known.items) loot.push_back({item});
  return loot;
}
