// What the small maps show of an area: its towns, or the castles in it.
#include "game/core/rows.h"
#include "game/world/land.h"
#include "server/commands/world/lands.h"

namespace server {
namespace {

Json landsOf(const Realm& realm, int area, const std::function<bool(const Land&)>& belongs) {
  Json all = Json::array();
  for (const Json& row : realm.places())
    if (const Land land{row}; land.spot().area() == area && belongs(land)) all.add(row);
  return all;
}

Json areaMap(Player& player, const Json& arguments) {
  const int area = arguments.el(1).as<int>(), type = arguments.el(2).as<int>();
  const Realm realm{player};
  Json lands = Json::array(), record = rows::find(areasOf(player), "world_pos", area);
  for (Json row : landsOf(realm, area, [type](const Land& land) { return land.type() == type; })) {
    row.set("mainlv", row["land_lv"]);
    lands.add(row);
  }
  record.set("ustate", realm.at({record["pos_x"].as<int>(), record["pos_y"].as<int>()})["state"]);
  const Spot home = player.home();
  return ok(lands, record, home.area() == area ? Json::map({{"pos_x", home.x}, {"pos_y", home.y}}) : Json());
}

Json centre(Player& player, const Json&) {
  constexpr int kRange = 10;                               // fields around each town that are its own
  Json towns = Json::array(), capital;
  for (Json row : landsOf(Realm{player}, Spot::kCentre, [](const Land& land) { return land.kind().group == LandKind::Group::Town; })) {
    row.set("range", kRange);
    if (Land{row}.kind().tap == LandKind::Tap::Capital)
      capital = row;
    else
      towns.add(row);
  }
  const Json gates = Json::array({Json::map({{"castle_id", capital["castle_id"]}, {"unlock_ts", player.world["capitalOpens"]}})});
  return ok(towns, capital, Json::array(), gates);
}

const Command replies[] = {{"getAreaMap", areaMap}, {"getCenterAreaMap", centre}};

}  // namespace
}  // namespace server
