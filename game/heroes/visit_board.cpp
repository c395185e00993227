/*
 * Turns the configured board of one kind of visit into two maps from cell to content, and answers
 * questions about it. The constructor reads everything once; the other methods only look it up.
 * heroOf decides in cellOf whether a prize is sought among the heroes or the items.
 */
#include "game/heroes/visit_board.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "game/player/hero_growth.h"

VisitBoard::VisitBoard(int kind) {
  const Json row = ConfigData::row("hero_chest", kind);
  // An entry is cell|item|count|quality: "3|500|2|4" puts two of item 500 with quality 4 into cell
  // 3. Shorter entries are skipped, and a repeated cell keeps the last.
  for (const std::string& entry : fields(row["show_item"].text(), ';'))
    if (const std::vector<int64_t> cell = numbers(entry, '|'); cell.size() >= 4) items_[asInt(cell[0])] = {{asInt(cell[1]), cell[2]}, asInt(cell[3])};
  for (const std::string& entry : fields(row["show_hero"].text(), ';'))
    if (const std::vector<int64_t> cell = numbers(entry, '|'); cell.size() >= 2) heroes_[asInt(cell[0])] = asInt(cell[1]);
  first = row["fix_base"].whole();
  step = row["fix_inc"].whole();
}

int VisitBoard::best() const {
  const auto aptitude = [](const auto& place) { return ConfigData::getHeroInitInc(place.second).base; };
  return heroes_.empty() ? 0 : std::ranges::max_element(heroes_, {}, aptitude)->second;
}

int VisitBoard::cellOf(const Item& prize) const {
  if (const int hero = heroOf(prize)) {
    const auto place = std::ranges::find(heroes_, hero, &std::pair<const int, int>::second);
    return place == heroes_.end() ? 1 : place->first;
  }
  std::vector<int> same, alike;                            // alike: as many of something else
  for (const auto& [cell, item] : items_) {
    if (item.count != prize.count) continue;
    alike.push_back(cell);
    if (item.id == prize.id) same.push_back(cell);
  }
  const std::vector<int>& cells = same.empty() ? alike : same;
  return cells.empty() ? 1 : cells[static_cast<size_t>(roll(1, static_cast<int>(cells.size())) - 1)];
}

// With first 5 and step 10, 7 visits leave 8 to go, up to 15. At exactly 15 nothing is left, so a
// whole step is given instead of 0.
int64_t VisitBoard::untilSure(int64_t visits) const {
  constexpr double kRound = 10;                            // whatever the step is
  const auto rounds = static_cast<int64_t>(std::ceil(static_cast<double>(visits - first - step) / kRound));
  const int64_t left = first + step * (rounds + 1) - visits;
  return left ? left : step;
}

int heroOf(const Item& prize) { return prize.id == HERO_CARD ? static_cast<int>(prize.row()) : prize.record["hid"].as<int>(); }
