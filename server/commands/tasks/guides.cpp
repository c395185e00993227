// Which buildings and screens a player has been led to.
#include "server/player.h"

namespace server {
namespace {

const Command replies[] = {{"setGuide2Step", [](Player& player, const Json& arguments) {
                              constexpr int64_t kMost = 200;   // more than clients know
                              const Json seen = player.data("getGuide2Step");
                              const Json step = Json::map({{"gtype", arguments.el(1).whole()}, {"step", arguments.el(2).whole()}});
                              if (std::ranges::count(seen, step) || seen.size() >= kMost) return ok();
                              player.change("getGuide2Step", [&](Json& all) { all.add(step); });
                              return ok();
                            }}};

}  // namespace
}  // namespace server
