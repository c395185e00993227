/*
 * Translates rewards and costs between the server's or configuration's form and Item. For some
 * kinds the count is no amount but the number of a configuration row, and kKinds says in which
 * table and under which field of a record that number stands. getRewardTable() reads, rewardList()
 * writes back, and row() finds the number wherever it was sent.
 */
#include "game/items/item.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/amount.h"
#include "game/core/rows.h"

namespace {

constexpr struct Kind {                                    // its count is the number of a row, or a whole record with that number in a field
  int id;
  const char *field, *table;
} kKinds[] = {{EQUIPMENT, "e_id", "equip"},
              {TREASURE, "e_id", "season_talisman"},
              {HERO_CARD, "h_id", "hero"},
              {LADY_CARD, "fhid", "female_hero"},
              {HERO_SKIN, "", "hero_skin"},
              {BOOK, "mb_id", "military_books"},
              {SEASON_FLAG, "season", "new_inner_flag"},
              {SEASON_FRAME, "season", "new_inner_frame"},
              {JEWEL, "hsid", "hero_star_jewel"}};
// Null for an item that stands for no row, so callers test it or ask with an id from the table.
const Kind* kindOf(int item) {
  const auto found = std::ranges::find(kKinds, item, &Kind::id);
  return found == std::end(kKinds) ? nullptr : found;
}

int64_t nearest(const Json& number) { return number.kind() == Json::Kind::Whole ? number.whole() : rounded(number.real()); }

Item itemOf(const Json& entry) {
  const Json count = entry["count"];
  // A structured count is the record itself. An entry with further fields, or without a count, is
  // kept whole; {itemid, count: 5} needs no record and gets an empty one.
  return {entry["itemid"].as<int>(), nearest(count), count.size() ? count : entry.size() > 2 || !count ? entry : Json()};
}

// Whether a reward text may name it.
bool known(int id, int64_t count) {
  if (id == kAnyReward) return true;
  // Here the count is looked up as a row number; the kinds below need a positive amount and an
  // entry among the items.
  if (id == EQUIPMENT || id == TREASURE || id == HERO_CARD || id == LADY_CARD || id == BOOK)
    return static_cast<bool>(ConfigData::find(kindOf(id)->table, count));
  return count > 0 && ConfigData::find("item", id);
}

}  // namespace

Item Item::of(const Json& row) { return {row["itemid"].as<int>(), row["count"].whole()}; }
bool Item::isRow() const { return kindOf(id) || id == PORTRAIT || id == CHAT_BUBBLE || id == CITY_SKIN; }

const char* Item::table() const {
  const Kind* const kind = kindOf(id);
  return kind ? kind->table : "";
}

int64_t Item::row() const {
  if (id == CITY_SKIN && record["path"].whole() > 0) return record["path"].whole();
  const Kind* const kind = kindOf(id);
  if (!kind) return count;
  // When neither the record nor its first element has the field, the count is the row number.
  const Json one = record.el(1) ? record.el(1) : record, number = one[kind->field];         // jewels come as a list
  return number ? number.whole() : count;
}

Items getRewardTable(const Json& rewards) {
  Items items;
  for (const std::string& entry : fields(rewards.text(), ',')) {
    std::vector<std::string> pair = fields(entry);
    pair.resize(2);
    const int id = asInt(nearest(pair[0]));
    const int64_t count = nearest(pair[1]);
    if (known(id, count)) items.push_back({id, count});
  }
  // A single object with an itemid is one reward, so it returns before the loop would walk through
  // its fields.
  if (rewards["itemid"]) return {itemOf(rewards)};
  for (const Json& entry : rewards)
    if (entry["itemid"]) items.push_back(itemOf(entry));
  return items;
}

// The reverse of itemOf(): a record with its own itemid goes out unchanged, another record takes
// the place of the count, and without one the plain number is written.
Json rewardList(const Items& items) {
  Json list = Json::array();
  for (const Item& item : items) {
    const Json& more = item.record;
    list.add(more["itemid"] ? more : Json::map({{"itemid", item.id}, {"count", more ? more : Json(item.count)}}));
  }
  return list;
}

Items gold(int64_t count) { return {{GOLD, count}}; }
