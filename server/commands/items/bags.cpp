// The bags: goods, equipment and treasures, and what heroes have on.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "server/pieces.h"
#include "server/purse.h"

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

const Command replies[] = {
    {"getItemsInfo", [](Player& player, const Json&) { return ok(items(player, kAll)); }},
    {"getItemsInfoByType", [](Player& player, const Json& arguments) { return ok(items(player, arguments.el(1).whole())); }},
    {"getItemCount", [](Player& player, const Json& arguments) { return ok(held(player, arguments.el(1).whole())); }},
    {"getBagInfo",
     [](Player& player, const Json& arguments) {
       Json bag = player.world["bags"].el(arguments.el(1).whole());
       const Json held[] = {pieces(player, EQUIPMENT, 0), player.world["items"], pieces(player, TREASURE, 0)};
       bag.set("usedCell", held[std::clamp<int64_t>(arguments.el(1).whole(), 1, 3) - 1].size());
       return ok(bag);
     }},
    {"getAllHeroEquipInfo", [](Player& player, const Json&) { return ok(worn(player, EQUIPMENT)); }},
    {"getHeroEquipInfo", [](Player& player, const Json& arguments) { return ok(pieces(player, EQUIPMENT, arguments.el(1).whole())); }},
    {"getUserEquip", [](Player& player, const Json&) { return ok(pieces(player, EQUIPMENT, 0)); }},
    {"getUserSeasonTalisman", [](Player& player, const Json&) { return ok(pieces(player, TREASURE, 0)); }},
    {"getHeroSeasonTalismanInfo", [](Player& player, const Json& arguments) { return ok(pieces(player, TREASURE, arguments.el(1).whole())); }},
    {"getAllHeroSeasonTalismanpInfo", [](Player& player, const Json&) { return ok(worn(player, TREASURE)); }},
};

}  // namespace
