// What a state sends to a member whose castle enemies have broken.
#include "server/commands/state/relief.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/net/pushes.h"
#include "server/commands/draws/treasures.h"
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

constexpr const char* kRebuilt = "rebuilt";                // how often he has had the better ones

// As much as the next level of his palace takes, or three times that: to be robbed shall be no way to riches.
std::string goodsFor(const Player& player, bool isBetter) {
  const int64_t palace = player.levelOf(BuildingType::PALACE), share = isBetter ? 3 : 1;
  const Json plan = ConfigData::find("lv_building", BuildingType::PALACE, palace + 1);
  const auto upTo = [&](int64_t most, const char* price) { return plan ? std::min(most, share * plan[price].whole()) : most; };
  const int64_t silver = upTo(isBetter ? 500'000 : 20'000, "need_coin"), wood = upTo(isBetter ? 300'000 : 20'000, "need_wood");
  return fmt::format("1|{},2|{},3|{}{}", silver, wood, wood, isBetter ? ",10|100" : "");
}

}  // namespace

int64_t rebuildsLeft(const Player& player) { return std::max<int64_t>(0, player.levelOf(BuildingType::WAREHOUSE) - player.world[kRebuilt].whole()); }

bool awaitsRelief(const Player& player) { return static_cast<bool>(player.data(kRelief)["reward"]); }

void offerRelief(Player& player) {
  constexpr int64_t kUsual = 1, kBetter = 2;
  loseTreasures(player);
  const bool isBetter = rebuildsLeft(player) > 0;
  if (isBetter) player.world.set(kRebuilt, player.world[kRebuilt].whole() + 1);
  const Json before = player.data(kRelief);                // he may not have taken it yet
  std::string goods = goodsFor(player, isBetter);
  if (const std::string waits = before["reward"].text(); !waits.empty()) goods = waits + "," + goods;
  const Json relief = Json::map({{"reward", goods}, {"max_type", std::max(before["max_type"].whole(), isBetter ? kBetter : kUsual)}});
  player.setData(kRelief, relief);
  player.push(EventName::REBUILD_HELP, relief.write());
}

}  // namespace server
