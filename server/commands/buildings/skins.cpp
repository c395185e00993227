// How a castle looks on the map: one of the skins that its player has, and one of his flags or none.
#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "server/commands/world/changes.h"
#include "server/worth.h"

namespace server {
namespace {

// element: of the reply that lists what he has.
Json use(Player& player, const char* command, const char* element, const char* field, int64_t number) {
  Json reply = player.world[command], owned = Json::array();
  const Json before = reply[element];
  bool found = number == 0;
  for (Json look : before) {
    const bool isIt = look[field].whole() == number;
    look.set("state", isIt ? 1 : 0);
    owned.add(look);
    found = found || isIt;
  }
  if (!found) return refuse("尚未拥有");
  reply.set(element, owned);
  player.world.set(command, reply);
  player.everybody->push(kLandsChanged);
  return ok();
}

const Command replies[] = {
    {"setCitySkin",
     [](Player& player, const Json& arguments) {
       const int64_t skin = arguments.el(1).whole();
       return skin > 0 ? use(player, "getAllSkin", "2", "city_skin", skin) : refuse("尚未拥有");
     }},
    {"setNewInnerFlag", [](Player& player, const Json& arguments) { return use(player, "getShowFlag", "3", "flag", arguments.el(1).whole()); }},
};

const Strength ofTheCastle{[](const Player& player, const Json&, Worth& worth) {     // the one that it has
  const int64_t skin = rows::find(player.data("getAllSkin"), "state", 1)["city_skin"].whole();
  for (const Json& gain : ConfigData::rows("city_skin_ability", skin)) worth.add(gain["ability_type"].whole(), gain["value"].whole());
}};

}  // namespace
}  // namespace server
