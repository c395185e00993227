// What a state sends to a member whose castle enemies have broken.
#include "server/commands/state/relief.h"

#include "server/purse.h"

namespace server {
namespace {

constexpr const char* kRelief = "getRobBackRewardInfo";

Json take(Player& player) {
  const Json reward = player.data(kRelief)["reward"];
  if (!reward) return refuse("救援物资已领取");
  player.setData(kRelief, Json::map());
  return ok(give(player, reward));
}
const Command reply{"gainRobBackReward", [](Player& player, const Json&) { return take(player); }};

}  // namespace

void offerRelief(Player& player) {
  constexpr int kRelieved = 48;                            // push
  constexpr int64_t kGrown = 60;                           // from this level on he gets more
  const bool isGrown = player.data("getPlayerInfo")["ulevel"].whole() >= kGrown;
  const Json relief =
      Json::map({{"reward", isGrown ? "1|500000,2|300000,3|300000,10|100" : "1|20000,2|20000,3|20000"}, {"max_type", isGrown ? 2 : 1}});
  player.setData(kRelief, relief);
  player.push(kRelieved, relief.write());
}

}  // namespace server
