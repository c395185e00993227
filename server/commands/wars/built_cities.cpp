#include "server/commands/wars/built_cities.h"

#include "game/world/terrain.h"
#include "server/states.h"

namespace server {

Json innerCastles(const Player& player) { return player.everybody->world["innerCastles"]; }

int64_t capitalOf(const Player& player, Spot site) {
  for (const Json& state : player.everybody->world["states"])
    if (isImperial(state["id"].whole()) && state["castle_id"].whole() == site.castleId()) return state["id"].whole();
  return 0;
}

Json innerCastle(const Player& player, Spot site) {
  constexpr int kRough = 4;                                // levels of those that nobody has described
  if (const Json known = innerCastles(player)[std::to_string(site.castleId())]) return known;
  const bool isCapital = capitalOf(player, site) > 0;
  return Json::map({{"castle_lv", isCapital ? kCapitalCity : 1 + static_cast<int64_t>(lotOf(site, 10) * kRough)},
                    {"capital_lv", isCapital ? CityStage::Capital : CityStage::City}});
}

void changeInnerCastle(Player& player, Spot site, const Player::Change& how) {
  const Json before = innerCastle(player, site);
  player.everybody->change(fmt::format("innerCastles/{}", site.castleId()), [&](Json& castle) {
    castle = before;
    how(castle);
  });
}

Json housesOf(const Player& player, Spot site) {
  const Json castle = innerCastle(player, site);
  Json all = Json::map({{kInner, Json::array()}, {kOuter, Json::array()}});
  for (const char* const kind : {kInner, kOuter}) {
    Json row = Json::array();
    for (Json house : castle["houses"][kind]) {
      if (house["alter_end_ts"].whole() <= player.now()) {   // it is built
        if (house["alter"].whole() > 0) house.set("building_type", house["alter"]);
        house.set("alter", 0);
      }
      if (const Json until = house["until"])
        house.set("value", fmt::format("{},{},{}", until.el(1).whole(), until.el(2).whole(), house["resource"].whole()));
      house.set("building_lv", castle["castle_lv"]);       // they grow with the city
      row.add(house);
    }
    all.set(kind, row);
  }
  return all;
}

}  // namespace server
