// What has to be met before something begins.
#include "game/buildings/conditions.h"

#include "engine/ui/layout.h"
#include "game/city/building_team.h"
#include "game/config/screen.h"
#include "game/player/kept.h"
#include "tests/stage.h"

namespace {

class Conditions : public Stage {
 protected:
  // busy: the buildings that the queues work on, 0 for a free one.
  void queues(const std::vector<int>& busy, int level) {
    // Teams are numbered from 1, as the size is read before the row is added. A building of 0
    // makes a free team, which differs from a busy one in isused and in the building's fields.
    Json rows = Json::array();
    for (const int building : busy)
      rows.add(Json::map({{"team_id", rows.size() + 1},
                          {"isused", building ? 1 : 0},
                          {"do_free", 1},
                          {"finish_left_ts", 500},
                          {"building_pos", building},
                          {"building_type", building},
                          {"building_level", 5}}));
    BuildingTeam::take(rows);
    changing(InfoType::PLAYER).set("ulevel", level);
  }
};

TEST_F(Conditions, ABuilderMustBeFreeOrCanBeHired) {
  enterCity();
  // One free queue is enough, wherever it stands. With all of them busy the level decides: at 14
  // one queue is the limit, at 15 a second can be opened, and with two busy the limit is reached
  // again. Tip and button exclude each other.
  const struct {
    std::vector<int> busy;
    int level;
    bool met;
    std::string tip, button;
  } cases[] = {{{0}, 1, true, "", ""},
               {{11, 0}, 1, true, "", ""},
               {{11}, 14, false, "已达上限", ""},
               {{11}, 15, false, "", "开启"},
               {{11, 12}, 15, false, "已达上限", ""}};
  for (const auto& each : cases) {
    queues(each.busy, each.level);
    // The callback does nothing, as no button is tapped here.
    const Condition line = needsBuilder([] {});
    EXPECT_TRUE(line.met == each.met && line.tip == each.tip && line.button == each.button) << each.busy.size() << " queues, level " << each.level;
  }
}

TEST_F(Conditions, AreDrawnWithWhatHelps) {
  enterCity();
  queues({11}, 20);
  // Exactly what the third condition asks for and far less than the fourth does, so one of the two
  // is met and the other isn't.
  changing(InfoType::RESOURCE).set("num_wood", 500);
  // The layout is put into the scene by itself, without the dialog that belongs to it, so the
  // lines shown are those passed in below.
  const NodePtr page = layouts::make("ModUpgrade");
  page->setOrder(ZORDER::NEW_FEATURE);                     // over the buttons beside the city, below dialogs
  running.scene()->add(page);
  const Source source{.screen = UI_TYPE::BUILDING, .building = BuildingType::WALL, .way = WAY_TYPE::BUILDING_UPDATE_RES};
  fillConditions(part("pnl_conditions"),
                 {needsPalace(1), needsPlayer(21), needsItems({WOOD, 500}, source, false), needsItems({WOOD, 20000}, source)});
  pass(0.1);
  // A condition that is met shows the need alone, one that isn't shows need and stock: 20K against
  // 500.
  EXPECT_TRUE(says("官府 等级1级") && says("主公 等级21级") && says("木材 500") && says("木材 20K/\n500\n"));
  // The line that is met offers no help, and four conditions leave no fifth line.
  EXPECT_FALSE(part("img_con_3")["btn"].shown() || part("img_con_5"));
  tap(part("img_con_4")["btn"]);
  EXPECT_TRUE(says("木材不足"));
  tap("btn_no");                                           // to the levy
  EXPECT_TRUE(isShow("Office"));
  DialogManager.closeDialogByName("Office");

  bool left = false;
  // Filling the same panel again must remove the lines of before: one condition now, so the second
  // line is gone. The callback is for leaving the page, and has run by the time the hiring dialog
  // is open.
  fillConditions(part("pnl_conditions"), {needsBuilder([&] { left = true; })});
  tap(part("img_con_1")["btn"]);
  EXPECT_TRUE(left && isShow("BuildingTeamAdd") && !part("img_con_2"));
}

}  // namespace
