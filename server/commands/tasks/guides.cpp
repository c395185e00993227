// Which buildings and screens a player has been led to.
#include "server/player.h"

namespace server {
namespace {

const Command replies[] = {{"setGuide2Step", [](Player& player, const Json& arguments) {
                              Json seen = player.data("getGuide2Step");
                              seen.add(Json::map({{"gtype", arguments.el(1)}, {"step", arguments.el(2)}}));
                              player.setData("getGuide2Step", seen);
                              return ok();
                            }}};

}  // namespace
}  // namespace server
