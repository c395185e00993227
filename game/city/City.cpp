// The player's city: a map with his buildings on it, each with its name and level.
#include "engine/animation.h"
#include "engine/log.h"
#include "engine/ui/layout.h"
#include "game/city/BuildingConfig.h"
#include "game/city/CityTouchHandler.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/rows.h"
#include "game/player/Uinfo.h"
#include "game/ui/GameUI.h"

namespace {

bool hasLevels(int type) {
  using namespace BuildingType;
  return !std::ranges::count(std::initializer_list<int>{TAVERN, WASH, BLACKSMITH, HELP, SHOP, MARKET}, type);
}

class City : public Dialog {
 public:
  City() {
    ui["MapModNext"].onTap([] { GameUI::switchUI("MapModNext"); });
    ui["btn_logout"].onTap(GameUI::logout);
    show(Uinfo::getInfoFromLocal(InfoType::BUILDING));
  }

 private:
  struct Building {
    Widget item, plate;
    AnimationPtr plot;                                     // marks where he may build
  };
  CityTouchHandler camera{ui["map"]};
  std::map<int, Building> buildings;                       // by position

  void open(const Args& arguments) override {              // with buildings for its picture, else with those of the player
    camera.onShow(BuildingConfig::kInitPosition);
    show(arguments.size() ? arguments.el(1) : Uinfo::getInfoFromLocal(InfoType::BUILDING));
  }

  void show(const Json& list) {
    for (const Json& row : list)
      if (ConfigData::find("building", row["building_type"].whole())) Errors::guarded("City", [&] { draw(row); });
    ui["default_wall"].show(!buildings.contains(BuildingType::WALL));
    // The market takes the place of the help.
    if (const auto help = buildings.find(BuildingType::HELP); help != buildings.end() && rows::find(list, "building_type", BuildingType::MARKET)) {
      help->second.item.hide();
      help->second.plate.hide();
    }
  }

  void draw(const Json& row) {
    const int type = row["building_type"].as<int>(), pos = row["building_pos"].as<int>(), level = row["building_level"].as<int>();
    if (!buildings.contains(pos)) buildings[pos] = place(type, pos);
    const Building& building = buildings[pos];
    building.item["img_building"].show(level > 0 || type == BuildingType::WALL);
    building.plot->setVisible(level == 0);
    showBuildingLv(building.plate, type, hasLevels(type) ? level : 0);
  }

  Building place(int type, int pos) {
    constexpr float kPlateBelow = 6;
    const Point at = BuildingConfig::getBuildingPosition(type);
    const Size map = ui["map"].size();
    const Json look = ConfigData::getDrawInfo(type);
    const int depth = std::max(0, static_cast<int>(map.width * map.height - at.x * at.y));
    const auto put = [&](const char* layer, std::string_view layout, Point where) {
      const NodePtr node = layouts::make(layout);
      node->setName(fmt::format("{}_{}", layer, pos));
      node->setPosition(where);
      node->setOrder(depth);
      ui[layer].add(node);
      return Widget(node);
    };
    Building building;
    building.item = put("building", "BuildingItem", at);
    building.item["img_building"].picture(look["desc2"].text());
    const float below = building.item["img_building"].size().height / 2 + kPlateBelow;
    building.plate = put("name", type == BuildingType::WALL ? "BuildingName_wall" : "BuildingName", at - Point{0, below});
    building.plate["Image_title"].picture(look["desc3"].text());
    building.plot = Animation::of(type == BuildingType::WALL ? "New_building2" : "New_building");
    building.plot->setSlot({Side::Middle, Side::Middle});
    building.plot->play();
    building.item["plot"].add(building.plot);
    return building;
  }

  // Two digits; the wall has larger ones.
  static void showBuildingLv(const Widget& plate, int type, int level) {
    const auto digit = [&](int value) { return fmt::format("ui/city_raw2/bnub_{:02}.png", value + (type == BuildingType::WALL ? 10 : 0)); };
    plate["level"].show(level > 0);
    plate["Image_lv_1"].picture(digit(level % 10));
    plate["Image_lv_2"].picture(digit(level / 10 % 10)).show(level >= 10);
  }
};

Json sample() {
  Json list = Json::array();
  for (const std::string& one : fields("10|25,11|18,12|16,13|21,14|24,15|11,16|8,17|10,18|9,19|6,20|9,21|20,22|17,23|15,26|14,27|0,28|4", ',')) {
    const std::vector<int64_t> building = numbers(one, '|');
    list.add(Json::map({{"building_type", building[0]}, {"building_pos", building[0]}, {"building_level", building[1]}}));
  }
  return list;
}
const DialogEntry<City> entry{"City", {.layout = "City", .host = Host::Main, .sample = {sample()}}};

}  // namespace
