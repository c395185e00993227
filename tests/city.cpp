// The city as its player sees it.
#include "engine/ui/image.h"
#include "game/config/ids.h"
#include "game/player/Uinfo.h"
#include "game/ui/GameUI.h"
#include "tests/stage.h"

namespace {

class CityTest : public Stage {
 protected:
  void show(std::initializer_list<std::pair<int, int>> buildings) { // types and levels
    Json list = Json::array();
    for (const auto& [type, level] : buildings) list.add(Json::map({{"building_type", type}, {"building_pos", type}, {"building_level", level}}));
    Uinfo::kept(InfoType::BUILDING) = list;
    GameUI::switchUI("MapModNext");
    GameUI::switchUI("City");
    pass(0.1);
  }
  std::string plate(int building) const {                  // its digits, by their pictures
    const Widget name = part(fmt::format("name_{}", building));
    std::string digits = name ? "" : "hidden";
    for (const char* digit : {"Image_lv_2", "Image_lv_1"})
      if (name && name["level"].shown() && name[digit].shown()) digits += name[digit].as<Image>()->picture()->name().substr(18, 2);
    return digits;
  }
  bool stands(int building) const {
    const Widget item = part(fmt::format("building_{}", building));
    return item && item["img_building"].shown();
  }
};

TEST_F(CityTest, ShowsWhatStandsThereAndHowHighItIs) {
  using namespace BuildingType;
  show({{PALACE, 10}, {LIBRARY, 7}, {TAVERN, 5}, {SHOP, 0}, {HELP, 1}, {4711, 3}});
  EXPECT_EQ(plate(PALACE) + "|" + plate(LIBRARY) + "|" + plate(TAVERN) + "|" + plate(HELP), "0100|07||");
  EXPECT_TRUE(stands(PALACE) && stands(HELP) && part("default_wall"));
  EXPECT_FALSE(stands(SHOP) || part("building_4711"));

  show({{PALACE, 11}, {LIBRARY, 0}, {SHOP, 1}, {HELP, 1}, {MARKET, 0}, {WALL, 12}});
  EXPECT_EQ(plate(PALACE) + "|" + plate(LIBRARY) + "|" + plate(WALL) + "|" + plate(HELP), "0101||1112|hidden");
  EXPECT_TRUE(stands(SHOP));
  EXPECT_FALSE(stands(LIBRARY) || stands(HELP) || part("default_wall"));
}

}  // namespace
