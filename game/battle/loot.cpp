#include "game/battle/loot.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/amount.h"
#include "game/core/texts.h"
#include "game/heroes/hero_level.h"

namespace {

constexpr int kPerDay = 62, kOwned = 1000001;              // a drop that has an end each day; one that belongs to who found it

bool sameRow(const Drop& one, const Drop& other) {
  const int item = one.item();
  const bool counted = one.row["count"].kind() != Json::Kind::Map && item != EQUIPMENT && item != BOOK;
  return counted && other.item() == item && (item != kOwned || one.owner() == other.owner());
}

}  // namespace

bool manyFought(const Json& log) {
  constexpr int64_t kKinds[] = {97, 99, 103, 179};
  return std::ranges::count(kKinds, log["btype"].whole()) > 0 || log["fight_type"].text() == "nation";
}

Items lootRows(const Json& log, int64_t watcher) {
  std::vector<Drop> rows;
  for (const Json& row : log["rob_info"]) {
    Drop each{row};
    if (each.item() == 0 || each.item() == HERO_EXP) continue;           // the heroes' own rows show that
    if (manyFought(log) && each.winner() != watcher && each.owner() != watcher) continue;
    if (each.robbed()) each.row.set("count", each.robbed().whole());
    const auto same = std::ranges::find_if(rows, [&](const Drop& other) { return sameRow(each, other); });
    if (same == rows.end())
      rows.push_back(each);
    else
      same->row.set("count", plus(same->count(), each.count()));
  }
  std::ranges::stable_partition(rows, [](const Drop& drop) { return drop.item() == LORD_EXP; });
  Json list = Json::array();
  for (const Drop& drop : rows) list.add(drop.row);
  Items items = getRewardTable(list);
  std::erase_if(items, [](const Item& item) { return !item.isRow() && !ConfigData::find("item", item.id); });   // a newer server may know more
  return items;
}

std::string lootText(const Item& item) {
  const ItemView view = getItemInfo(item);
  if (item.id == BOOK) return tr("兵书:{1}", {view.name});
  if (item.id == kPerDay && item.count == 0) return tr("{1} 今日已领完", {view.name});
  return tr("{1} *{2}", {view.name, item.id == kPerDay ? "1" : numberFormat(view.count)});   // of those the count is today's
}

PlanFights planFights(const Json& log) {
  PlanFights all;
  for (const Json& fight : log["respieceinfo"]) {
    const Items brought = getRewardTable(fight);
    all.each.push_back(brought.empty() ? std::nullopt : std::optional(brought.front()));
    for (const Item& item : brought) {
      const auto same = std::ranges::find(all.sum, item.id, &Item::id);
      if (same == all.sum.end() || item.isRow())
        all.sum.push_back(item);
      else
        same->count = plus(same->count, item.count);
    }
  }
  return all;
}

std::vector<BarRun> barRuns(const Training& experience, int quality) {
  constexpr int kMost = 20;                                // levels; what lies before is not shown
  const int before = experience.before(), after = std::max(before, experience.after());
  std::vector<BarRun> runs;
  for (int level = std::max(before, after - kMost + 1); level <= after; ++level) {
    const int64_t need = HeroLevel{quality, level}.need();
    const auto percent = [need](int64_t reached) {
      return need > 0 ? std::clamp(100 * static_cast<double>(reached) / static_cast<double>(need), 0.0, 100.0) : 100;
    };
    runs.push_back({level, level == before ? percent(experience.pointsBefore()) : 0, level == after ? percent(experience.pointsAfter()) : 100});
  }
  return runs;
}
