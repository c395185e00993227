// The cabinet: which offices are open and where something waits, and what its heroes, its counsellor and the drill ground do.
#include "game/cabinet/cabinet.h"
#include "game/cabinet/rank_ring.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/session.h"
#include "game/heroes/duty.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/player/hero_operate.h"
#include "game/player/refetch.h"
#include "game/shell/game_ui.h"
#include "game/world/world.h"
#include "tests/stage.h"

namespace {

// The table holds the opening levels against the lord's level and the Cabinet's own level at once.
// Both count: at level 4 a lord of 119 passes the 110 of office 5 but not the 120 of office 4,
// which gives "1235". At level 3 a lord of 150 still lacks office 4, so that one asks for Cabinet
// level 4.
TEST(CabinetOffices, OpenByTheirLevelsAndCallWhereSomethingWaits) {
  constexpr const char* kLevels = R"({"need_lv_1": 50, "need_lv_2": 60, "need_lv_3": 75, "need_lv_4": 120, "need_lv_5": 110})";
  struct Case {
    const char* name;
    int64_t level, lord;
    const char *told, *open, *calls;                       // told: next rank, state of its task, when new books come
    bool rooms = false;
  };
  // The pairs of rows stand on either side of a limit. Books due at 1001 are silent while the
  // clock says 1000, and call at 1000 itself. A task of status 2 calls once need_userlv is
  // reached: 120 is too much for a lord of 119, 119 is not. Status 1 calls without regard to his
  // level, and nothing calls from an office that is closed.
  const Case cases[] = {
      {"not built", 0, 150, R"({"a": 1}, 1, 0)", "", "", true},
      {"level 2: the guards", 2, 150, R"({"a": 1}, 1, 0)", "12", "12", true},
      {"level 3: the drill ground too", 3, 150, R"({"a": 1}, 0, 0)", "1235", "3"},
      {"a young lord", 4, 74, R"({"a": 1}, 0, 0)", "12", ""},
      {"he reaches the hall of books", 4, 120, R"({}, 0, 1001)", "12345", ""},
      {"new books have come", 4, 120, R"({}, 0, 1000)", "12345", "4"},
      {"a task under way", 4, 119, R"({"a": 1}, 1, 0)", "1235", "3"},
      {"a task that waits for his level", 4, 119, R"({"need_userlv": 120}, 2, 0)", "1235", ""},
      {"he has reached it", 4, 119, R"({"need_userlv": 119}, 2, 0)", "1235", "3"},
  };
  for (const Case& each : cases) {
    // The brackets turn the three values of a row into one array, whose elements are counted from
    // one.
    const Json told = Json::parse(fmt::format("[{}]", each.told));
    Cabinet cabinet{.level = each.level, .lord = each.lord, .time = 1000, .treasuryHasRoom = each.rooms, .guardsHaveRoom = each.rooms};
    // The answer has its own order: the time of the books stands third and the status of the task
    // fourth, the reverse of the row, and the levels come last.
    cabinet.told =
        Json::array({1, told.el(1), Json::map({{"goods_reset_ts", told.el(3)}}), Json::map({{"status", told.el(2)}}), Json::parse(kLevels)});
    std::string open, calls;
    // The digits are appended in rising order, so the expected strings have to be written that way
    // too.
    for (int office = Cabinet::Treasury; office <= Cabinet::DrillGround; ++office) {
      if (cabinet.isOpen(static_cast<Cabinet::Office>(office))) open += std::to_string(office);
      if (cabinet.calls(static_cast<Cabinet::Office>(office))) calls += std::to_string(office);
    }
    EXPECT_EQ(open, each.open) << each.name;
    EXPECT_EQ(calls, each.calls) << each.name;
  }
  EXPECT_FALSE(
      (Cabinet{.level = 5, .lord = 200, .told = Json::parse("[1, {}, {}, {}, {}]")}.isOpen(Cabinet::DrillGround)));     // nobody said from when
}

class Offices : public Stage {
 protected:
  void SetUp() override { enterCity(); }
  // Half a second passes after the tap, so that what it sets off can show before the next
  // expectation.
  void press(const char* button) { tap(button), pass(0.5); }
};

TEST_F(Offices, LeadOnAndLearnWhatHasOpened) {
  pass(1);
  EXPECT_TRUE(says("任务开启"));                               // over the building
  showDialog("Cabinet");
  pass(0.5);
  EXPECT_TRUE(says("内阁4级"));
  EXPECT_TRUE(isShow("NewFocusGuide"));                    // until he has been in the hall of books
  press("root");
  EXPECT_EQ(cell("list", 3)["lbl_name"].text(), "兵书阁");
  // This raises the fourth office to a lord level of 126 and lowers the others to 1. A place in
  // the list is no fixed office: the hall of books was third before, the closed one is fourth now,
  // and after the dialog is shown anew the third opens the hall again.
  push(401, R"({"need_lv_1": 1, "need_lv_2": 1, "need_lv_3": 1, "need_lv_4": 126, "need_lv_5": 1})");
  pass(0.2);
  EXPECT_EQ(cell("list", 4)["lbl_tip"].text(), "需要内阁4级,主公126级");
  tap(cell("list", 4));
  pass(0.3);
  EXPECT_FALSE(isShow("BookClub"));
  showDialog("Cabinet");
  pass(0.5);
  press("root");
  tap(cell("list", 3));
  pass(0.5);
  EXPECT_TRUE(isShow("BookClub"));
  // The visit is reported to the server, and from then on the guide stays away when the Cabinet is
  // opened.
  EXPECT_EQ(sent("setGuide2Step"), Json::array({2, 10}));
  showDialog("Cabinet");
  pass(0.5);
  EXPECT_FALSE(isShow("NewFocusGuide"));
}

TEST_F(Offices, AreNotCalledClosedWhereNobodyHasTold) {
  // SetUp has already entered the city, so he has to leave it and come in again for the refusal to
  // be what he meets.
  doLogout();
  pass(0.1);
  answer("getMilitaryOpenInfo", refuse("忙"));
  enterCity("rich");
  showDialog("Cabinet");
  pass(0.5);
  EXPECT_TRUE(says("内阁4级") && !cell("list", 1));
}

TEST_F(Offices, SendHeroesToTheTreasury) {
  constexpr int kFree = 2000202;
  showDialog("CabinetHeroModNext", Duty::Resource);
  pass(1);
  EXPECT_TRUE(says("财赋署") && says("空闲武将位"));
  const size_t before = HeroOperate::ids(Duty::Resource).size();
  tap(part("hero_3")["pnl_empty"]);                        // a free place leads to the choice
  pass(0.5);
  ASSERT_TRUE(isShow("CabinetHeroStore"));
  EXPECT_FALSE(isShow("CabinetHeroModNext"));
  const std::vector<int> free = HeroOperate::ids(Duty::Free);
  const auto place = std::ranges::find(free, kFree) - free.begin();
  // Cells count from one while the index counts from zero. The tap finds the right hero because
  // the choice shows the free heroes in the order of ids().
  tap(cell("pnl_hero_down", static_cast<int>(place) + 1));
  pass(0.5);
  ASSERT_TRUE(isShow("HeroDetail"));
  assign(session(), kFree, Duty::Resource);
  pass(0.5);
  EXPECT_EQ(HeroOperate::ids(Duty::Resource).size(), before + 1);
  DialogManager.closeDialogByName("HeroDetail");
  pass(0.3);
  EXPECT_TRUE(says("Lv.108"));
}

TEST(CabinetOffices, TheRingOfRanksEndsWithThem) {
  RankRing ring(4);
  ring.turn(50);                                           // nothing comes before the first
  EXPECT_EQ(ring.at(), 1);
  EXPECT_FALSE(ring.has(0));
  // Rank 2 ends at 50 after a turn of -70, so a step of the ring is 120. Had the turn of 50 above
  // not been held back at the first rank, it would stand at 100 here.
  ring.turn(-70);
  EXPECT_EQ(ring.front(), 2);
  EXPECT_NEAR(ring.angle(2), 50, 0.01);
  EXPECT_EQ(ring.look(2).order, 3);
  // From the first rank to the fourth are three steps of 120, so 360 is as far as this turn can
  // go, and rank 3 then stands one step to the side.
  ring.turn(-1000);
  EXPECT_EQ(ring.at(), 4);
  EXPECT_NEAR(ring.look(3).x, -92.16, 0.01);
  EXPECT_NEAR(ring.look(3).scale, 0.8, 0.001);
}

TEST_F(Offices, TeachDrillToHisGuardsStepByStep) {
  constexpr int kGatherer = 2000307;
  const auto soldiers = [] { return HeroOperate::getHeroByHid(kGatherer).maxSoldiers(); };
  const int64_t before = soldiers();
  showDialog("Counsellor");
  pass(0.5);
  EXPECT_TRUE(says("让我们进行下一步试炼"));
  EXPECT_EQ(text("lbl_title"), "本国主公累积\n击败3名点兵教头");
  tap("btn_right");
  pass(1);
  EXPECT_EQ(text("lbl_desc"), "开启该点兵术任务\n需激活上一个阶段\n的点兵术");
  tap("btn_left");
  pass(1);
  press("btn_do");                                         // three signs arrive
  pass(2);
  EXPECT_TRUE(says("3级点兵统领") && says("点兵统领Lv.3(25/60)"));
  EXPECT_EQ(text("lbl_title"), "主公86级");
  press("btn_do");
  pass(2);
  EXPECT_TRUE(says("请开启点兵任务"));
  // Two presses lie behind this: the first fetched the signs, the second used them. The limit is
  // read anew through the lambda, as the value in before was taken at the start.
  EXPECT_GT(soldiers(), before);

  press("btn_do");                                         // the next ones have to be beaten first
  EXPECT_EQ(text("lbl_progress"), "0/3");
  press("btn_do");
  pass(2);
  EXPECT_FALSE(isShow("Counsellor"));
  EXPECT_EQ(GameUI::getCurUIName(), "MapModNext");
  const std::vector<Land> lands = World::lands();
  const auto camp = std::ranges::find(lands, LandType::COUNSELLOR, &Land::type);
  ASSERT_NE(camp, lands.end());
  // The attack is sent directly, with the id and type of the camp found on the map, and 900
  // seconds leave time for the march and the fight. One camp beaten counts as one of three.
  ask(session(), Request("doAtkCastle", camp->castleId(), "2000304,2000306", 1, camp->type()));
  passLong(900);
  showDialog("Counsellor");
  pass(0.5);
  EXPECT_EQ(text("lbl_progress"), "1/3");
}

TEST_F(Offices, TrainHeroesInTheDrillGround) {
  const int64_t gold = getItemNum(GOLD);
  showDialog("DrillGround");
  pass(0.5);
  // The part named bg_lock marks a place that is open but has no hero yet: tapping it leads to the
  // choice. A place still to be bought shows btn_expand instead, and changes to bg_lock once the
  // 500 gold are paid.
  EXPECT_TRUE(cell("list", 2)["bg_lock"].shown() && cell("list", 3)["btn_expand"].shown());
  tap(cell("list", 3)["btn_expand"]);
  pass(0.3);
  press("btn_yes");
  EXPECT_EQ(getItemNum(GOLD), gold - 500);
  EXPECT_TRUE(cell("list", 3)["bg_lock"].shown());

  tap(cell("list", 2)["bg_lock"]);
  pass(0.3);
  // The hero is read before the tap, because taking a seat may change the list. The cell tapped
  // next belongs to the choice of heroes, no longer to the seats.
  const int first = HeroOperate::ids(Duty::Army).front();
  tap(cell("list", 1));
  pass(0.5);
  EXPECT_EQ(sent("setMilitaryGroundHero"), Json::array({2, first}));
  EXPECT_FALSE(isShow("DrillGround_HeroReplace"));
  EXPECT_TRUE(cell("list", 2)["pnl_drillGround"].shown());
  tap(cell("list", 3)["bg_lock"]);
  pass(0.3);
  EXPECT_NE(cell("list", 1)["name"].text(),
            fmt::format("Lv.{} {}", HeroOperate::getHeroByHid(first).level(), ConfigData::getHeroName(first)));   // he has a seat
}

TEST_F(Offices, HaveNothingMoreToTeachAfterTheLastRank) {
  asPlayer([](server::Player& player) {
    player.set("getPlayerInfo", "ulevel", 160);
    const int64_t last = ConfigData::rows("military").size();
    // One rank before the last, with its task at status 2 and a lord of 160, a single press is
    // enough to reach the end.
    player.world.set("counsellor", Json::map({{"mid", last - 1}, {"status", 2}, {"order_sign_lv", 3}}));
  });
  // The change above was made to the player on the server, so the client has to fetch him again
  // before the dialog can show his new level.
  refetch(session(), {InfoType::PLAYER});
  pass(0.3);
  showDialog("Counsellor");
  pass(0.5);
  press("btn_do");
  pass(2);
  EXPECT_TRUE(says("点兵术已全部激活") && says("该点兵术已激活"));
}

}  // namespace
