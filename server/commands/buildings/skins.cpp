// How a castle looks on the map: one of the skins that its player has, and one of his flags or none.
#include "server/commands/world/changes.h"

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
  player.push(kLandsChanged);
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

}  // namespace
}  // namespace server
