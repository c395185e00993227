// The bar above the city, and what the server does by itself for the player.
#include "game/bars/info_bar.h"

#include "engine/time.h"
#include "engine/ui/loading_bar.h"
#include "game/bars/main_btn_bar.h"
#include "game/city/auto_helpers.h"
#include "game/city/building_team.h"
#include "game/config/lookups.h"
#include "game/core/rows.h"
#include "game/items/gain.h"
#include "game/player/building.h"
#include "game/player/kept.h"
#include "game/player/lord.h"
#include "game/player/soldier_operate.h"
#include "game/player/stamina.h"
#include "game/ui/side_column.h"
#include "tests/stage.h"

namespace {

using namespace EventName;

class InfoBar : public Stage {
 protected:
  void SetUp() override { enterCity(); }
  static void update(const char* field, const Json& value, bool isShown = true) {
    changing(InfoType::PLAYER).set(field, value);
    Uinfo::updatePlayerInfo({.showGoldChange = false, .showExpAndLvChange = isShown});
  }
  std::vector<std::string> toasts() const {
    std::vector<std::string> all;
    for (const std::string& line : fields(shownTexts(), '\n'))
      if (line.starts_with("主公经验") || line.starts_with("恭喜主公")) all.push_back(line);
    return all;
  }
};

TEST_F(InfoBar, TellsOnceHowThePlayerHasGrown) {
  std::string heard;
  session().on(PLAYER_LV_UP, [&](const Json& change) { heard += change["oldLv"].text() + ">" + change["lv"].text() + " "; });
  changing(InfoType::PLAYER).set("uexp", 2080007);
  update("ulevel", 128);
  pass(0.2);
  EXPECT_EQ(heard, "125>128 ");
  EXPECT_EQ(text("lbl_lv"), "Lv.128");
  const int64_t gained = ConfigData::getFullExpOfPlayerLvUp(128) - ConfigData::getFullExpOfPlayerLvUp(125) + 7;
  EXPECT_EQ(toasts(), (std::vector{fmt::format("主公经验+{}！", gained), std::string("恭喜主公升到128级！")}));
  pass(5);
  update("ulevel", 129, false);
  pass(0.2);
  EXPECT_EQ(heard, "125>128 128>129 ");
  EXPECT_TRUE(toasts().empty());
  update("ulevel", UserConfig::MAX_LEVEL);
  EXPECT_EQ(part("pb_exp").as<LoadingBar>()->percent(), 100);
  update("lv_step", 1);
  EXPECT_FALSE(part("pb_exp"));
}

TEST_F(InfoBar, KeepsUpWithWhatThePlayerHas) {
  push(49, "12000,900,30,4");
  Uinfo::setGold(1500, Uinfo::Cost);
  SoldierOperate::setSoldierNum(SoldierType::RIDER, 7);
  EXPECT_EQ(text("lbl_num_1") + text("lbl_num_2") + text("lbl_num_3") + text("lbl_num_4"), "12K900304");
  EXPECT_EQ(text("lbl_gold"), "86500");
  EXPECT_EQ(text("mlt_num_2"), "7");
  PropertyInfo::setBuildingLvByType(BuildingType::PALACE, 9);
  EventCenter::dispatchEvent(RESOURCE_INFO_UPDATED);
  EXPECT_FALSE(part("lbl_num_4"));
}

TEST_F(InfoBar, ShowsStaminaOnceItIsOfUseAndFetchesItAsItGrows) {
  PlayerInfoBar::showTili(false);
  EventCenter::dispatchEvent(FEATURE_UNLOCK, Json::map({{"type", FeatureType::ZONE}}));
  PlayerInfo::addTili(-90);
  EXPECT_EQ(text("tili_num"), "50/100");
  answer("getUserTili", Json::parse(R"([1, {"u_tili": 51, "u_tili_left_ts": 300}, 0, 0])"));
  const int before = times("getUserTili");
  Time::advance(static_cast<double>(PlayerInfo::getTiliLeftTime()));
  pass(5);
  EXPECT_EQ(text("tili_num"), "51/100");
  EXPECT_EQ(times("getUserTili"), before + 1);
  answer("getUserTili", refuse(""));
  Time::advance(300);
  pass(5);
  EXPECT_GT(times("getUserTili"), before + 2);             // tries again
}

TEST_F(InfoBar, LeadsToWhatItShows) {
  takeLog();
  for (const auto& [part, dialog] : {std::pair("pnl_headClick", "PlayerDetail "), {"img_vip", "VIP "}, {"res_touch_4", "GetResource "}}) {
    tap(part);
    EXPECT_EQ(opened(), dialog);
  }
  tap("tili_touch");
  pass(0.5);
  EXPECT_TRUE(says("体力？"));
}

TEST_F(InfoBar, BuildsByItselfWhileThereIsSomethingToBuild) {
  asPlayer([](server::Player& player) { player.world.set("tasks", Json::array()); });   // else they would begin with the palace
  const int64_t wood = getItemNum(ResType::WOOD);
  const auto now = [this] { return part("auto_build")["lbl_state"].text() + part("auto_build")["lbl_num"].text(); };
  EXPECT_EQ(now(), "自动建造30");
  const int before = times("getBuildingTeamInfo");
  const auto press = [this] { tap("auto_build"), pass(0.5); };
  AutoBuild.addGuideHand();
  press();
  EXPECT_FALSE(part("guide_hand"));
  EXPECT_EQ(now(), "建造中29");
  EXPECT_EQ(BuildingTeam::listState(2), BuildingTeam::State::FreeBuild);   // they begin with what is small
  EXPECT_LT(getItemNum(ResType::WOOD), wood);
  EXPECT_EQ(times("getBuildingTeamInfo"), before + 1);
  const int first = BuildingTeam::list(2)["building_pos"].as<int>();
  BuildingTeam::quickBuild(first);
  pass(2);
  EXPECT_EQ(now(), "建造中28");                               // the next one
  EXPECT_EQ(BuildingTeam::listState(2), BuildingTeam::State::FreeBuild);
  press();
  EXPECT_EQ(now(), "自动建造28");

  answer("enableAutoBuildingLvUp", Json::parse(R"([1, {"status": 0, "left_count": 28}])"));
  press();
  EXPECT_TRUE(says("暂无建筑满足升级条件"));
  answer("getAutoBuildingLvUpInfo", Json::parse(R"([1, {"status": 1, "left_count": 0}])"));
  constexpr int kMoreOfIt = 23;
  addItems({{kMoreOfIt, 1}});
  pass(0.3);
  EXPECT_FALSE(part("auto_build"));
}

TEST_F(InfoBar, SaysWhyTheWallIsNotRefilled) {
  ASSERT_TRUE(AutoDefense.isOn());
  tap("auto_defense");
  pass(0.3);
  EXPECT_FALSE(AutoDefense.isOn());
  answer("enableAutoEmployWallHero", refuse("城墙已破"));
  tap("auto_defense");
  pass(0.3);
  EXPECT_TRUE(says("城墙已破"));
  answer("getAutoDefenseingInfo", Json::parse(R"([1, {"open": 1, "auto_num": 3}])"));
  push(47, 1);
  EXPECT_EQ(part("auto_defense")["lbl_num"].text(), "3");
  bool answered = false;
  answer("getAutoDefenseingInfo", refuse(""));
  AutoDefense.refreshWishServer([&] { answered = true; });
  pass(0.3);
  EXPECT_TRUE(answered && !AutoDefense.isOn());
}

TEST_F(Stage, WaysBesideTheCityCloseTheirGaps) {
  enterCity();
  bool runs = true, entered = false;
  citySide().add(session(), {.place = -1, .picture = "look/plus.png", .text = [] { return "周年庆"; }, .tap = [&] { entered = true; }});
  citySide().add(session(),
                 {.place = -2, .picture = "look/plus.png", .text = [&] { return runs ? std::optional<std::string>("昙花一现") : std::nullopt; }});
  pass(0.1);
  EXPECT_EQ(cell("city_side", 1)["lbl"].text(), "昙花一现");
  runs = false;
  pass(1.1);
  EXPECT_EQ(cell("city_side", 1)["lbl"].text(), "周年庆");
  tap(cell("city_side", 1)["btn"]);
  EXPECT_TRUE(entered && !says("昙花一现"));
}

}  // namespace
