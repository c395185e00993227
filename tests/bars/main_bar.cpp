// The bar below the city: its buttons, what it says of the chat and of armies, and how the player is greeted.
#include "game/bars/main_btn_bar.h"
#include "game/bars/main_buttons.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/net/pushes.h"
#include "game/player/kept.h"
#include "game/player/player_events.h"
#include "game/player/switches.h"
#include "game/shell/game_ui.h"
#include "game/ui/side_column.h"
#include "tests/stage.h"

namespace {

using namespace EventName;

TEST(MainBar, SharesOutItsButtons) {
  const struct {
    std::set<std::string_view> owned;
    const char* places;
  } cases[] = {
      {{"btn_mission", "btn_ser_notice", "btn_settings", "btn_invitefriend", "btn_askforhelp", "btn_logout"},
       "mission 50 ser_notice 157 settings 265 invitefriend 488 askforhelp 595 / logout 60,55 "},
      {{"btn_mail", "btn_friend", "btn_battle"}, "mail 157 friend 265 / battle 60,55 "},
      {{"btn_hero", "btn_bag", "btn_nation", "btn_topve", "btn_mail", "btn_mission", "btn_board", "btn_friend", "btn_battle", "btn_weapon",
        "btn_navercafe", "btn_logout"},
       "hero 50 bag 157 nation 265 topve 488 mail 595 / mission 60,155 battle 186,155 friend 312,155 weapon 438,155 board 564,155 navercafe 690,155 "
       "logout 60,55 "}};
  for (const auto& [owned, expected] : cases) {
    std::string row, frame;
    for (const auto& [name, inRow, at] : placeButtons(owned)) {
      const std::string_view shortName = name.substr(4);
      inRow ? row += fmt::format("{} {} ", shortName, static_cast<int>(at.x)) : frame += fmt::format("{} {},{} ", shortName, at.x, at.y);
    }
    EXPECT_EQ(row + "/ " + frame, expected);
  }
}

class Bar : public Stage {
 protected:
  std::string point(std::string_view button) const {       // what its red point says
    const Widget there = part(button);
    return there && there.has("red_point") && there["red_point"].shown() ? there["red_point"]["lbl_count"].text() : "";
  }
};

TEST_F(Bar, HoldsAllButtonsOnASlowLine) {
  server.answerLate(3);
  load();
  pass(25);
  MainBtnBar::showFuncs();
  EXPECT_TRUE(part("btn_female").shown());
  EXPECT_EQ(point("btn_more"), "");                        // they are no news
}

TEST_F(Bar, GrowsWithThePlayer) {
  answer("checkGuideFinished", Json::array({1, 0}));
  enterCity("beginner");
  std::string news;
  session().on(FEATURE_UNLOCK, [&](const Json& feature) { news += feature["type"].text() + " "; });
  const auto levelUp = [&](int level) {
    EventCenter::dispatchEvent(PLAYER_LV_UP, Json::map({{"oldLv", level - 1}, {"lv", level}}));
    pass(4);
    return std::exchange(news, "");
  };
  EXPECT_FALSE(part("btn_bag") || part("btn_nation") || MainBtnBar::checkFuncOpen("nation"));
  EventCenter::dispatchEvent(FRIEND_APPLY);
  EXPECT_EQ(point("btn_friend") + point("btn_more"), "!"); // he stands in the row
  Uinfo::FUNCTION_ENABLE().BOARD = false;
  EXPECT_EQ(levelUp(60), fmt::format("{} {} ", FeatureType::BAG + 0, FeatureType::BATTLE + 0));
  EXPECT_TRUE(part("btn_bag") && part("btn_nation") && MainBtnBar::checkFuncOpen("nation"));
  EXPECT_EQ(point("btn_more"), "!");
  Uinfo::FUNCTION_ENABLE().BOARD = true;
  EXPECT_EQ(levelUp(61), "");
  EXPECT_FALSE(part("btn_toworld") || MainBtnBar::checkFuncOpen("world"));
  for (int time = 0; time < 2; ++time) MainBtnBar::openWorld(), MainBtnBar::openPve();
  EXPECT_EQ(news, fmt::format("{} {} ", FeatureType::WORLD + 0, FeatureType::ZONE + 0));
  EXPECT_TRUE(part("btn_toworld") && part("btn_topve"));
  pass(2);                                                 // they fly to their places

  tap("btn_more");
  EXPECT_EQ(point("btn_more") + point("btn_battle"), "!");
  EXPECT_FALSE(part("btn_board") || part("btn_chat"));
  pass(2);
  tap("btn_battle");
  EXPECT_EQ(opened(), "BattleArenaMain ");
  EXPECT_FALSE(part("btn_battle"));
  EXPECT_TRUE(part("btn_chat"));
}

TEST_F(Bar, LeadsToTheWorldAndBack) {
  enterCity();
  MainBtnBar::addGuideHand(MainBtnBar::button("btn_toworld"));
  for (int time = 0; time < 2; ++time) {
    tap("btn_toworld"), pass(1);
    EXPECT_EQ(GameUI::getCurUIName(), "MapModNext");
    EXPECT_FALSE(part("btn_toworld"));
    tap("btn_tocity"), pass(1);
    EXPECT_EQ(GameUI::getCurUIName(), "City");
  }
  EXPECT_FALSE(part("guide_hand"));
  EXPECT_EQ(times("checkWildArroundCastle"), 1);           // the first answer still holds
}

TEST_F(Bar, OpensMoreOverTheWaysBesideTheCity) {
  constexpr int kDownToTheBar = 12;
  enterCity();
  bool strayed = false;
  for (int way = 0; way < kDownToTheBar; ++way)
    citySide().add(session(), {.place = -1, .picture = "look/plus.png", .text = [] { return "周年庆"; }, .tap = [&] { strayed = true; }});
  tap("btn_more"), pass(2);
  tap("btn_friend"), pass(0.3);                            // at the right edge
  EXPECT_EQ(opened(), "ModFriend ");
  EXPECT_FALSE(strayed);
  tap("btn_more"), pass(0.3);
  EXPECT_FALSE(part("pnl_task_info"));
  tap("building_10"), pass(0.3);                           // the tasks come back at a touch of the city
  EXPECT_TRUE(part("pnl_task_info") && !part("pnl_funcs"));
}

TEST_F(Bar, OpensTheRankingWhenThereIsOne) {
  enterCity();
  tap("btn_more"), pass(2);
  answer("getServerRankByPage", Json::array({0, "排行榜正在结算"}));
  tap("btn_board"), pass(0.3);
  EXPECT_TRUE(says("排行榜正在结算"));
  EXPECT_TRUE(part("pnl_funcs"));
  EXPECT_EQ(opened(), "");
}

TEST_F(Bar, CallsWhereSomethingWaits) {
  answer("friendApplications", Json::array({1, 0}));
  enterCity();
  EXPECT_EQ(point("btn_bag"), "!");
  changing(InfoType::MAIL) = Json::parse(R"([1, [], {"1": 2, "4": 1}])");
  EventCenter::dispatchEvent(MAIL_REFRESH);
  EXPECT_EQ(point("btn_mail"), "3");
  const auto call = [](int type, bool on) { EventCenter::dispatchEvent(STATE_RED_POINT, Json::map({{"type", type}, {"hasRed", on}})); };
  for (int type = 1; type <= 5; ++type) call(type, false);
  EXPECT_EQ(point("btn_nation"), "");
  call(2, true), call(3, true), call(2, false);
  EXPECT_EQ(point("btn_nation"), "!");
  tap("btn_nation");
  EXPECT_EQ(point("btn_nation"), "");
}

Json attack(int id, int type, const char* more = "") {
  return Json::map({{"bid", id},
                    {"gtid", 1},
                    {"atk_type", type},
                    {"atk_info_ex", more},
                    {"atk_castle_id", 1012034},
                    {"atk_uname", "张三"},
                    {"end_ts", getSvcTime() + 3605}});
}

TEST_F(Bar, TellsOfNoArmyThatHasTurnedBack) {
  enterCity();
  MainBtnBar::updDefInfo(Json::array({attack(1, 5)}), "group");
  MainBtnBar::updDefInfo(Json::array({attack(2, 211)}), "act139");
  pass(10.5);                                              // its turn has come, and the text before it leaves
  MainBtnBar::updDefInfo({}, "act139");
  pass(3);
  EXPECT_TRUE(text("lbl_def_info").starts_with("军情：张三")) << text("lbl_def_info");
  MainBtnBar::updDefInfo(Json::array({attack(2, 211)}), "act139");
  pass(7.5);
  MainBtnBar::updDefInfo(Json::array({attack(3, 212)}), "act139");
  pass(3);
  EXPECT_TRUE(text("lbl_def_info").starts_with("军情：张三")) << text("lbl_def_info");
}

TEST_F(Bar, TellsOfOneArmyAfterTheOther) {
  enterCity();
  const auto tells = [this](std::string_view words) { return text("lbl_def_info").find(words) != std::string::npos; };
  MainBtnBar::updDefInfo(Json::array({attack(1, 5)}), "group");
  pass(3);
  EXPECT_TRUE(tells("军情：张三[12.34]进攻我的城池  01:00:0")) << text("lbl_def_info");
  MainBtnBar::updDefInfo(Json::array({attack(2, 212, "0,3"), attack(3, 213, "0,2"), attack(4, 211)}), "act139");
  for (const char* army : {"军情：第3轮西凉军进攻我的城池  ", "军情：董卓军郭汜进攻我的城池  ", "军情：黄巾军进攻我的城池  ", "张三"}) {
    EXPECT_FALSE(tells(army));                             // it waits for its turn
    pass(10);
    EXPECT_TRUE(tells(army)) << army << text("lbl_def_info");
  }
  GameUI::switchUI("MapModNext");
  tap("pnl_def_info");
  EXPECT_EQ(opened(), "cst_cw_info ");
  for (const char* source : {"group", "act139"}) MainBtnBar::updDefInfo({}, source);
  pass(2.5);
  EXPECT_FALSE(part("pnl_def_info"));
}

TEST_F(Bar, GreetsWithWhatWaits) {
  answer("getNextLvTask", Json::parse(R"([1, {"nextStep": 126, "reward": "10|100"}])"));
  enterCity();                                             // at level 125
  EXPECT_EQ(times("doAct150Reward"), 1);
  push(9);
  EXPECT_EQ(opened(), "player_lv_up ");
  GameUI::switchUI("Battle");
  push(9);
  EXPECT_EQ(opened(), "");
  GameUI::switchUI("City");
  changing(InfoType::PLAYER).set("ulevel", 126);
  for (int time = 0; time < 2; ++time) {
    EventCenter::dispatchEvent(PLAYER_LV_UP, Json::map({{"oldLv", 125}, {"lv", 126}}));
    pass(0.2);
    EXPECT_EQ(opened(), time == 0 ? "player_lv_up " : "");
  }
  push(48, R"({"reward": ""})");
  EXPECT_EQ(opened(), "");
  push(48, R"({"reward": "1|500", "max_type": 2})");
  EXPECT_EQ(opened(), "RebuildHelp ");
  push(63, "粮草已到");
  pass(0.5);                                               // once nobody is told of a new level any more
  EXPECT_TRUE(says("粮草已到"));

  answer("getRobBackRewardInfo", Json::parse(R"([1, {"reward": "1|500", "max_type": 1}])"));
  doLogout();
  pass(0.1);
  enterCity("rich");
  EXPECT_EQ(times("doAct150Reward"), 1);                   // only after the relief
}

}  // namespace
