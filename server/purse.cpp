#include "server/purse.h"

#include "game/config/ids.h"
#include "game/core/rows.h"

namespace {

constexpr const char* kStores[] = {"num_coin", "num_wood", "num_food", "num_metal"};     // by ResType
bool isResource(int64_t item) { return item >= ResType::COIN && item <= ResType::METAL; }

int64_t held(const Player& player, int64_t item) {
  if (item == GOLD) return player.data("getPlayerInfo")["ugold"].whole();
  return isResource(item) ? player.data("getUserResource")[kStores[item - 1]].whole() : player.world["items"][std::to_string(item)].whole();
}

void add(Player& player, int64_t item, int64_t count) {
  const int64_t now = held(player, item) + count;
  if (item == GOLD) return player.set("getPlayerInfo", "ugold", now);
  if (isResource(item)) return player.set("getUserResource", kStores[item - 1], now);
  Json items = player.world["items"];
  items.set(std::to_string(item), now);
  player.world.set("items", items);
}

template <class Act> void each(std::string_view list, Act act) {
  for (const std::string& one : fields(list, ',')) {
    const std::vector<int64_t> item = numbers(one, '|');
    act(item.at(0), item.at(1));
  }
}

}  // namespace

bool pay(Player& player, std::string_view price) {
  bool enough = true;
  each(price, [&](int64_t item, int64_t count) { enough = enough && held(player, item) >= count; });
  if (enough) each(price, [&](int64_t item, int64_t count) { add(player, item, -count); });
  return enough;
}
void give(Player& player, std::string_view reward) {
  each(reward, [&](int64_t item, int64_t count) { add(player, item, count); });
}
Json tooPoor(std::string_view price) { return Json::array({100, "资源不足", price}); }

int64_t goldFor(int64_t seconds, int64_t aMinute) { return (seconds + 59) / 60 * aMinute; }
bool payGold(Player& player, int64_t price) { return pay(player, fmt::format("{}|{}", static_cast<int>(GOLD), price)); }
