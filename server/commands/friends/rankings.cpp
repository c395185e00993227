// The rankings of players by their power.
#include "game/config/spot.h"
#include "server/people.h"

namespace server {
namespace {

// Passes the wanted page to ranking, for the area and the state together with a test of who
// belongs. Both tests compare with the asking player's own place, read once before the ranking is
// made.
const Command replies[] = {
    {"getServerRankByPage", [](Player& player, const Json& arguments) { return ranking(player, arguments.el(1).whole()); }},
    {"getWorldPosRankByPage",
     [](Player& player, const Json& arguments) {
       const int area = player.home().area();
       return ranking(player, arguments.el(1).whole(), [area](const Json& person) { return Spot::of(person["castle_id"]).area() == area; });
     }},
    {"getStateRankByPage",
     [](Player& player, const Json& arguments) {
       const Json state = player.profile().state();
       return ranking(player, arguments.el(1).whole(), [state](const Json& person) { return person["ustate"] == state; });
     }},
};

}  // namespace
}  // namespace server
