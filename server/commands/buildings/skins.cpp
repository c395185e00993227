// How a castle looks on the map: one of the skins that its player has, and one of his flags or none.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "server/changes.h"
#include "server/purse.h"
#include "server/worth.h"

namespace server {
namespace {

Json use(Player& player, int item, int64_t number) {
  if (!chooseLook(player, item, number)) return refuse("尚未拥有");
  player.everybody->push(kLandsChanged);
  return ok();
}

const Command replies[] = {
    {"setCitySkin",
     [](Player& player, const Json& arguments) {
       const int64_t skin = arguments.el(1).whole();
       return skin > 0 ? use(player, CITY_SKIN, skin) : refuse("尚未拥有");
     }},
    {"setNewInnerFlag", [](Player& player, const Json& arguments) { return use(player, SEASON_FLAG, arguments.el(1).whole()); }},
};

const Strength ofTheCastle{[](const Player& player, const Json&, Worth& worth) {     // the one that it has
  const int64_t skin = rows::find(player.data("getAllSkin"), "state", 1)["city_skin"].whole();
  for (const Json& gain : ConfigData::rows("city_skin_ability", skin)) worth.add(gain["ability_type"].whole(), gain["value"].whole());
}};

}  // namespace
}  // namespace server
