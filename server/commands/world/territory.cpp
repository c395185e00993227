// Fields of the centre that states hold in an imperial season.
#include "game/core/rows.h"
#include "game/world/land.h"
#include "server/commands/world/lands.h"

namespace {

Json counts(Player& player) {
  const Realm realm{player};
  std::map<int64_t, int64_t> held{{1, 0}, {2, 0}, {3, 0}};
  for (const std::string& id : player.world["lands"].fields())
    if (const Json owner = realm.at(Spot::of(Json(id)))["state_owner"]; owner.whole() > 0) ++held[owner.whole()];
  Json all = Json::array();
  for (const auto& [state, count] : held) all.add(Json::map({{"state", state}, {"count", count}}));
  return all;
}

Json giveUp(Player& player, const Json& castleId) {
  const Land land{Realm{player}.at(Spot::of(castleId))};
  if (land.owner().value_or(0) != player.data("getPlayerInfo")["ustate"].whole()) return refuse("该土地不属于本国");
  if (land.isAttacked()) return refuse("该土地正在争夺中");
  changeLand(player, land.spot(), land.type() == LandType::OPEN ? Json::map({{"land_type", LandType::NOTHING}}) : Json::map({{"state_owner", 0}}));
  return ok(Json::map({{"state_area_count", counts(player)}}));
}

const Command replies[] = {{"returnArea", [](Player& player, const Json& given) { return giveUp(player, given.el(1)); }}};

}  // namespace
