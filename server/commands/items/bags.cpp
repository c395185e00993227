// The bags: goods, equipment and treasures, and what heroes have on.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "server/commands/items/lock.h"
#include "server/pieces.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr int64_t kAll = -1;
Json items(const Player& player, int64_t type) {           // without those that nobody knows any more
  Json list = Json::array();
  const Json counts = player.world["items"];
  for (const std::string& id : counts.fields())
    if (const Json known = ConfigData::find("item", Json(id).whole()); known && (type == kAll || known["item_type"].whole() == type))
      list.add(Json::map({{"itemid", known["itemid"]}, {"count", counts[id]}, {"uid", player.uid}}));
  return list;
}

Json worn(const Player& player, int item) {
  Json list = Json::array();
  for (const Json& piece : pieces(player, item))
    if (piece["hero_id"].flag()) list.add(piece);
  return list;
}

// A bag, by its number: 1 equipment, 2 items, 3 treasures.
Json bagOf(const Player& player, int64_t number) {
  Json bag = player.world["bags"].el(number);
  const Json lying[] = {pieces(player, EQUIPMENT, 0), player.world["items"], pieces(player, TREASURE, 0)};
  bag.set("usedCell", lying[std::clamp<int64_t>(number, 1, 3) - 1].size());
  return bag;
}

Json addCells(Player& player, int64_t number) {            // ten, each time a little dearer
  constexpr int64_t kCells = 10, kDearer = 20, kMost = 300, kItems = 2;
  const Json before = player.world["bags"];
  const int64_t price = before.el(number)["needGold"].whole();
  if (number == kItems || before.el(number)["isBuy"].whole() != 1) return refuse("容量已达上限");
  if (!payGold(player, price)) return refuse("元宝不足");
  Json bags = Json::array();
  for (int64_t each = 1; each <= before.size(); ++each) {
    Json bag = before.el(each);
    const int64_t cells = bag["maxCell"].whole() + kCells;
    if (each == number) {
      bag.set("maxCell", cells);
      bag.set("needGold", price + kDearer);
      bag.set("isBuy", cells < kMost);
    }
    bags.add(bag);
  }
  player.world.set("bags", bags);
  return ok(price);
}

Json sellItem(Player& player, int64_t item, int64_t count, const Json& password) {
  constexpr int kPrecious = 4;
  const Json row = ConfigData::find("item", item);
  if (row["issell"].whole() != 1 || count < 1) return refuse("该道具不可出售");
  if (row["qua"].whole() >= kPrecious && locked(player, password)) return refuse(kLocked);
  if (!pay(player, itemText(item, count))) return refuse("道具数量不足");
  return ok(give(player, itemText(SILVER, count * row["sellcoin"].whole())).el(1), bagOf(player, 2));
}

const Command replies[] = {
    {"getItemsInfo", [](Player& player, const Json&) { return ok(items(player, kAll)); }},
    {"getItemsInfoByType", [](Player& player, const Json& arguments) { return ok(items(player, arguments.el(1).whole())); }},
    {"getItemCount", [](Player& player, const Json& arguments) { return ok(held(player, arguments.el(1).whole())); }},
    {"getBagInfo", [](Player& player, const Json& arguments) { return ok(bagOf(player, arguments.el(1).whole())); }},
    {"doBagLvUp", [](Player& player, const Json& arguments) { return addCells(player, arguments.el(1).whole()); }},
    {"sellItem",
     [](Player& player, const Json& arguments) { return sellItem(player, arguments.el(1).whole(), arguments.el(2).whole(), arguments.el(3)); }},
    {"getAllHeroEquipInfo", [](Player& player, const Json&) { return ok(worn(player, EQUIPMENT)); }},
    {"getHeroEquipInfo", [](Player& player, const Json& arguments) { return ok(pieces(player, EQUIPMENT, arguments.el(1).whole())); }},
    {"getUserEquip", [](Player& player, const Json&) { return ok(pieces(player, EQUIPMENT, 0)); }},
    {"getUserSeasonTalisman", [](Player& player, const Json&) { return ok(pieces(player, TREASURE, 0)); }},
    {"getHeroSeasonTalismanInfo", [](Player& player, const Json& arguments) { return ok(pieces(player, TREASURE, arguments.el(1).whole())); }},
    {"getAllHeroSeasonTalismanpInfo", [](Player& player, const Json&) { return ok(worn(player, TREASURE)); }},
};

}  // namespace
}  // namespace server
