// The player looks at himself, and changes what is his own.
#include "game/config/ids.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/platform/profile.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/player/stamina.h"
#include "tests/stage.h"

namespace {

const char* const kNames = "不能包含@\\/?!&<>^$'\",|空格等特殊字符";

TEST_F(Stage, TheProfileTellsHowSoonHeIsRested) {
  enterCity();
  showDialog("PlayerDetail");
  pass(0.5);
  EXPECT_TRUE(says("山河主人") && says("Lv.125") && says("140/100") && says("已满"));
  answer("getUserTili", Json::array({1, Json::map({{"u_tili", 40}, {"u_tili_buy_count", 1}, {"u_tili_left_ts", 3659}})}));
  PlayerInfo::refreshTili(session());
  pass(0.2);
  EXPECT_EQ(text("lbl_tili"), "40/100");
  EXPECT_EQ(text("lbl_time"), "60:59");
  pass(1);
  EXPECT_EQ(text("lbl_time"), "60:58");
  tap(part("btn_card")["btn"]);
  EXPECT_TRUE(isShow("other_player_info"));
}

TEST_F(Stage, ALevelReachedByFriendshipShowsThat) {
  enterCity();
  showDialog("PlayerDetail");
  Json player = Uinfo::getInfoFromLocal(InfoType::PLAYER);
  player.set("lv_step", 1), player.set("lv_point", 11);
  answer("getPlayerInfo", ok(player));
  refetch(session(), {InfoType::PLAYER});
  pass(0.5);
  EXPECT_FALSE(part("pnl_exp").shown());
  EXPECT_EQ(text("lbl_friend"), "11/22");
}

TEST_F(Stage, ANewNameCostsACardOrGold) {
  enterCity();
  showDialog("PlayerDetail");
  pass(0.5);
  tap(part("btn_rename")["btn"]);
  pass(0.5);
  const auto rename = [this](const char* name) {
    part("edit_name").text(name);
    tap("btn_use");
    pass(0.3);
  };
  rename("山 河");
  EXPECT_TRUE(says(kNames));
  tap("btn1");
  rename("山河主人");
  EXPECT_TRUE(says("报告主公，您没有做任何改动"));
  EXPECT_EQ(times("changeUserNameOnly"), 0);
  rename("听雨");                                            // somebody else's
  EXPECT_TRUE(says("该名字已被使用"));
  tap("btn1");
  EXPECT_EQ(getItemNum(14005), 2);
  rename("林深见鹿");
  EXPECT_EQ(getItemNum(14005), 1);
  EXPECT_FALSE(isShow("ChangeName"));
  pass(0.5);
  EXPECT_TRUE(says("林深见鹿"));
  reduceItems({{14005, 1}});
  showDialog("ChangeName");
  const int64_t gold = getItemNum(GOLD);
  answer("changeUserNameOnly", ok("", 250));               // as much as the server says
  rename("海阔天空");
  EXPECT_TRUE(says("是否用300元宝购买1个[改名卡]并使用?"));
  tap("btn_yes");
  pass(0.3);
  EXPECT_EQ(sent("changeUserNameOnly"), Json::array({"海阔天空", 2}));
  EXPECT_EQ(getItemNum(GOLD), gold - 250);
}

TEST_F(Stage, OnlyHeadsThatHeHasAreWorn) {
  enterCity();
  answer("getUserPhotoEx", ok(Json::parse(R"([{"uphoto": 15}])"), Json::parse(R"([{"photo": 15, "quality": 4}, {"photo": 16, "quality": 5}])")));
  refetch(session(), {InfoType::USER_PHOTO});
  pass(0.2);
  showDialog("ChangeName");
  tap(cell("scv_head", 8));
  EXPECT_TRUE(says("圣诞狂欢活动获得"));
  tap("btn_confirm");
  EXPECT_TRUE(says("未获得该头像"));
  tap(cell("scv_head", 3));
  tap("btn_confirm");
  pass(0.3);
  EXPECT_EQ(sent("changeUserPhoto"), Json::array({2}));
  EXPECT_EQ(Profile{Uinfo::getInfoFromLocal(InfoType::PLAYER)}.head(), 2);
  EXPECT_FALSE(isShow("ChangeName"));
}

}  // namespace
