// Lands and marches that nobody has sent, to try the map of the world with.
#include "game/core/events.h"
#include "game/core/rows.h"
#include "game/net/pushes.h"
#include "game/shell/console_order.h"
#include "game/world/land.h"
#include "game/world/land_question.h"
#include "game/world/world.h"

namespace {

Json getOne(Spot spot, int landType) {
  return Json::map({{"land_lv", 1}, {"state", 1}, {"pos_x", spot.x}, {"pos_y", spot.y}, {"castle_id", spot.castleId()}, {"land_type", landType}});
}

Json getData(std::string_view positions, int landType) {   // as the server answers
  Json lands = Json::array();
  for (const std::string& position : fields(positions, ',')) {
    const auto [x, y] = numbers<2>(position, '|');
    lands.add(getOne({asInt(x), asInt(y)}, landType));
  }
  return Json::array({1, lands});
}

Json getBattleData() {
  Json battles = Json::array();
  for (const auto& [aim, finished] : {std::pair{1227296, 1}, {1225265, 0}, {1289287, 0}})
    battles.add(Json::map({{"bid", 2709},
                           {"hero_ids", "2000304"},
                           {"ori_pos", 1228262},
                           {"march_point", "1228262,1227266"},
                           {"stu", 3},
                           {"ts_start", 1459235898},
                           {"ts_battle", 1459235925},
                           {"ts_end", 0},
                           {"aim_pos", aim},
                           {"finished", finished}}));
  Json all = Json::map({{"battle", battles}});
  for (const char* none : {"center", "go_help_defend", "group", "group_player", "in_help_defend", "wild_res"}) all.set(none, Json::array());
  return all;
}

void showLands(const std::string& positions, const std::string& type, const Print&) {
  const int landType = asInt(Json(type).whole());
  if (landKind(landType).group == LandKind::Group::Unknown) refuseOrder("没有这种土地: {1}", type);
  World::cover(readLands(getData(positions, landType).el(2)));
}

void showMarches(const std::string&, const std::string&, const Print&) {    // until the server tells of the true ones
  EventCenter::dispatchEvent(EventName::CASTLE_ATK_DEF_INFO, Json::array({0, Json(), 1, Json::array({getBattleData()})}));
}

const ConsoleOrder entries[] = {{"lands", "X|Y,X|Y TYPE", showLands}, {"marches", "", showMarches}};

}  // namespace
