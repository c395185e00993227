// The window about a town, a castle or a field.
#include "game/config/ids.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/world/castle_buttons.h"
#include "game/world/land_question.h"
#include "tests/stage.h"

namespace {

class LandDetails : public Stage {
 protected:
  void show(Spot spot) {                                   // as the local game knows it
    askLands(session(), {.fields = {spot}}, [](const std::vector<Land>& all) { openDialog("CheckCstInfo", all.at(0).row); });
    pass(0.4);
  }
  void agree() {
    tap("btn_yes");
    pass(0.4);
  }
};

TEST(DetailButtons, TellWhatATownsWarsAllow) {
  const Asker usual{.state = 1}, wanted{.state = 1, .isWarTarget = true}, season{.state = 1, .imperial = true, .isFirstWar = true};
  const struct {
    const char* land;
    Asker asker;
    std::set<std::string_view> buttons;
  } kCases[] = {
      {R"({"land_type": 1201, "state": 2})", usual, {}},
      {R"({"land_type": 5201, "state_owner": 0})", season, {"btn_nw_atk"}},
      {R"({"land_type": 5201, "state_owner": 2, "atk_state": "3,1"})", season, {"btn_nw_info"}},
      {R"({"land_type": 5201, "state_owner": 1, "atk_state": "3"})", season, {"btn_nw_info"}},
      {R"({"land_type": 5201, "state_owner": 1})", season, {}},
      {R"({"land_type": 1101, "state": 1, "cqr_uid": 1})", usual, {"btn_rebuild_city"}},
      {R"({"land_type": 1101, "state": 1})", usual, {"btn_rebuild_city"}},
      {R"({"land_type": 1101, "state": 1, "cqr_uid": 2001})", wanted, {"btn_nw_info"}},
      {R"({"land_type": 1101, "state": 1, "cqr_uid": 1, "atk_state": "2"})", usual, {"btn_nw_info", "btn_rebuild_city"}},
      {R"({"land_type": 5101, "state": 1, "cqr_uid": 1, "pos_x": 250, "pos_y": 270})", season, {}},
      {R"({"land_type": 1101, "state": 2, "land_lv": 0})", usual, {}},
      {R"({"land_type": 1101, "state": 2, "land_lv": 3})", usual, {"btn_nw_atk"}},
      {R"({"land_type": 1101, "state": 2, "land_lv": 3, "atk_state": "3"})", wanted, {"btn_nw_atk", "btn_nw_info"}},
      {R"({"land_type": 1101, "state": 2, "land_lv": 3, "atk_state": "1"})", usual, {"btn_nw_info"}},
      {R"({"land_type": 1301, "state": 0, "land_lv": 1})", usual, {"btn_nw_atk"}},
  };
  for (const auto& [land, asker, buttons] : kCases) EXPECT_EQ(detailButtons({Json::parse(land)}, asker), buttons) << land;
}

TEST_F(LandDetails, ALordKeepsHisCityInRepair) {
  enterCity();
  show({250, 270});
  EXPECT_TRUE(says("所属:山河主人") && says("城防兵力:6000/10000"));
  const int64_t wood = getItemNum(WOOD);
  tap("btn_repair_city");
  agree();
  EXPECT_TRUE(says("城防兵力:10000/10000"));
  EXPECT_FALSE(part("btn_repair_city"));
  EXPECT_EQ(getItemNum(WOOD), wood - 10000);
  tap("btn_abandon_city");
  agree();
  EXPECT_FALSE(isShow("CheckCstInfo"));
  show({250, 270});
  EXPECT_TRUE(says("所属:魏国") && part("btn_rebuild_city") && !part("btn_abandon_city"));
  tap("btn_rebuild_city");
  EXPECT_EQ(opened(), "RebuildCity ");
}

TEST_F(LandDetails, ATownOfOthersTellsHowStrongItIsBeforeAWar) {
  enterCity();
  show({250, 230});
  EXPECT_TRUE(says("所属:吴国") && says("人口:") && says("城防兵力:"));
  show({230, 290});
  EXPECT_TRUE(says("所属:魏国") && says("人口:") && !says("城防兵力:"));
}

TEST_F(LandDetails, HisHeroesHelpToDefendACityOfHisState) {
  enterCity();
  show({250, 270});
  tap("btn_set_ally_def");
  pass(0.3);
  EXPECT_TRUE(isShow("ShowCityAllyDef") && !isShow("CheckCstInfo"));
  tap("btn_help");
  pass(0.5);
  tap("btn_cfm");
  pass(0.8);
  if (part("btn_yes")) agree();                            // they have lost some soldiers
  EXPECT_EQ(sent("heroHelpDefend").el(1), Json(1250270));
  EXPECT_TRUE(says("武将已出击"));
}

TEST_F(LandDetails, AStateDevelopsItsCapital) {
  enterCity();
  show({250, 290});
  EXPECT_TRUE(says("19200/32000") && says("顾长风"));
  const int64_t silver = getItemNum(SILVER), gold = getItemNum(GOLD);
  tap("btn_fundcity");
  agree();
  EXPECT_TRUE(says("21600/32000"));
  EXPECT_EQ(getItemNum(SILVER), silver - 50000);
  passLong(1725);                                          // 75 seconds are left, or a little less
  tap("btn_fundcity_2");
  pass(0.1);
  EXPECT_TRUE(says("是否花费7元宝清空开发CD"));
  agree();
  EXPECT_EQ(getItemNum(GOLD), gold - 7);
  EXPECT_FALSE(part("btn_fundcity_2"));
  show({210, 230});                                        // of another state
  EXPECT_TRUE(says("无法攻打") && !part("btn_fundcity") && !part("btn_chg_cityname"));
}

TEST_F(LandDetails, ScoutsCostMoreForAGreaterCastle) {
  enterCity();
  show({261, 264});
  EXPECT_EQ(part("img_ivt2")["price"].text(), "73450");
  const int64_t silver = getItemNum(SILVER);
  tap("img_ivt2");
  agree();
  EXPECT_EQ(sent("getTargetInfo"), Json::array({261, 264, 2}));
  EXPECT_EQ(getItemNum(SILVER), silver - 73450);
  EXPECT_EQ(opened(), "Mail MailDetail_ivt ");             // with their report
  show({261, 264});
  tap("btn_send_mail");
  EXPECT_EQ(opened(), "CheckCstInfo personal_mail ");
}

TEST_F(LandDetails, AHeroWhoGathersIsCalledHome) {
  enterCity();
  show({256, 257});
  EXPECT_TRUE(says("玩家:[魏] Lv.125 山河主人"));
  tap("btn_clt");
  agree();
  EXPECT_TRUE(says("武将已撤离资源点"));
  EXPECT_FALSE(isShow("CheckCstInfo"));
  show({256, 257});
  EXPECT_TRUE(says("该资源点未被采集"));
  tap("btn_clt");
  EXPECT_EQ(opened(), "ModAtkRes ");
}

}  // namespace
