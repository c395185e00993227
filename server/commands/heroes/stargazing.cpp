// Gazing at the stars: five places, of which the higher ones light up by luck and bring better jewels.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "server/jewels.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr int kDust = 902, kPlaces = 5, kPack = 100, kPrice = 80;

Json sky(const Player& player) {
  Json places = Json::array();
  for (int place = 1; place <= kPlaces; ++place)
    places.add(Json::map({{"activated", place == 1 || place <= player.world["litPlace"].whole() ? 1 : 0}}));
  return places;
}

// The material now and then; else the place decides about the quality.
int drawn(int place) {
  constexpr int kMaterial = 104;
  return roll(1, 4) == 1 ? kMaterial : 100 * roll(2, 9) + std::min(6, std::max(1, place - 1 + roll(0, 2)));
}

// Kinds and numbers, for the jewels themselves may have been melted down since.
void remember(Player& player, const Json& jewel) {
  constexpr int kMost = 30;
  player.change("gazed", [&](Json& all) {
    all.add(Json::map({{"hsid", jewel["hsid"]}, {"uhsid", jewel["uhsid"]}}));
    if (all.size() > kMost) all.remove(1);
  });
}
Json remembered(const Player& player) {
  Json all = Json::array();
  const Json gazed = player.world["gazed"];
  for (const Json& gain : gazed) {
    Json jewel = newJewel(gain["hsid"].whole());
    jewel.set("uhsid", gain["uhsid"]);
    complete(jewel);
    all.add(Json::map({{"value", jewel.write()}}));
  }
  return all;
}

Json gaze(Player& player, int place) {
  if (place < 1 || !sky(player).el(place)["activated"].flag()) return refuse("星位尚未点亮");
  const std::string price = itemText(kDust, ConfigData::row("hero_star_stargaze", place)["consume"].whole());
  if (!pay(player, price)) return refuse("星尘数量不足");
  const Json gains = give(player, itemText(JEWEL, drawn(place)));
  remember(player, gains.el(1)["count"]);
  player.world.set("litPlace", roll(1, 2) == 1 ? std::min(place + 1, kPlaces) : 1);
  return ok(gains, sky(player), held(player, kDust));
}

const Command replies[] = {
    {"getStargazeInfo",
     [](Player& player, const Json&) {
       return ok(Json::map({{"stargaze_stuff_quantity", held(player, kDust)},
                            {"stargaze_stuff_shop_quantity", kPack},
                            {"stargaze_stuff_shop_price", kPrice},
                            {"config", sky(player)},
                            {"historical", remembered(player)}}));
     }},
    {"doStargaze", [](Player& player, const Json& arguments) { return gaze(player, arguments.el(1).as<int>()); }},
    {"purchaseStargazeStuff",
     [](Player& player, const Json&) {
       if (!payGold(player, kPrice)) return refuse("元宝不足");
       give(player, itemText(kDust, kPack));
       return ok();
     }},
};

}  // namespace
}  // namespace server
