// What a player finds when he enters: how far the tutorial has led him, gifts that wait for him.
#include "server/commands/tasks/progress.h"
#include "server/purse.h"

namespace server {
namespace {

Json takeGifts(Player& player) {
  const Json gifts = player.world["gifts"];
  for (const Json& gift : gifts) present(player, gift["reward"]);
  player.world.set("gifts", Json::array());
  return ok(gifts);
}

const Command replies[] = {
    {"checkGuideFinished", [](Player& player, const Json& arguments) { return ok(isGuidedTo(player, arguments.el(1).whole()) ? 1 : 0); }},
    {"checkWildArroundCastle", [](Player& player, const Json&) { return ok(Json::map({{"ts", player.now() + 600}})); }},
    {"getSysStagingData", [](Player& player, const Json&) { return takeGifts(player); }}};

}  // namespace
}  // namespace server
