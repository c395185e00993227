// What has to be met before something begins.
#include "game/buildings/conditions.h"

#include "engine/ui/layout.h"
#include "game/city/building_team.h"
#include "game/player/kept.h"
#include "game/player/uinfo.h"
#include "tests/stage.h"

namespace {

class Conditions : public Stage {
 protected:
  void queues(const char* rows, int level) {
    BuildingTeam::take(Json::parse(rows));
    changing(InfoType::PLAYER).set("ulevel", level);
  }
};

TEST_F(Conditions, ABuilderMustBeFreeOrCanBeHired) {
  enterCity();
  constexpr const char *kFirst = R"([{"team_id": 1, "isused": 1, "building_pos": 11, "finish_left_ts": 500}])",
                       *kBoth = R"([{"team_id": 1, "isused": 1, "building_pos": 11, "do_free": 1, "finish_left_ts": 500},
                                    {"team_id": 2, "isused": 1, "building_pos": 12, "finish_left_ts": 500}])",
                       *kSecond = R"([{"team_id": 1, "isused": 1, "building_pos": 11, "finish_left_ts": 500}, {"team_id": 2, "isused": 0}])";
  const struct {
    const char* rows;
    int level;
    bool met;
    std::string tip, button;
  } cases[] = {{R"([{"team_id": 1, "isused": 0}])", 1, true, "", ""},
               {kSecond, 1, true, "", ""},
               {kFirst, 14, false, "已达上限", ""},
               {kFirst, 15, false, "", "开启"},
               {kBoth, 15, false, "已达上限", ""}};
  for (const auto& each : cases) {
    queues(each.rows, each.level);
    const Condition line = needsBuilder([] {});
    EXPECT_TRUE(line.met == each.met && line.tip == each.tip && line.button == each.button) << each.rows << " " << each.level;
  }
}

TEST_F(Conditions, AreDrawnWithWhatHelps) {
  enterCity();
  queues(R"([{"team_id": 1, "isused": 1, "building_pos": 11, "finish_left_ts": 500}])", 20);
  changing(InfoType::RESOURCE).set("num_wood", 500);
  running.scene()->add(layouts::make("ModUpgrade"));
  const Source source{.screen = UI_TYPE::BUILDING, .building = BuildingType::WALL, .way = WAY_TYPE::BUILDING_UPDATE_RES};
  fillConditions(part("pnl_conditions"),
                 {needsPalace(1), needsPlayer(21), needsItems({WOOD, 500}, source, false), needsItems({WOOD, 20000}, source)});
  pass(0.1);
  EXPECT_TRUE(says("官府 等级1级") && says("主公 等级21级") && says("木材 500") && says("木材 20K/500"));
  EXPECT_FALSE(part("img_con_3")["btn"].shown() || part("img_con_5"));
  tap("btn");
  EXPECT_TRUE(says("木材不足"));
  tap("btn_no");

  bool left = false;
  fillConditions(part("pnl_conditions"), {needsBuilder([&] { left = true; })});
  tap("btn");
  EXPECT_TRUE(left && isShow("BuildingTeamAdd") && !part("img_con_2"));
}

}  // namespace
