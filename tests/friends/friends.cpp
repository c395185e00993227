// Friends and invitations, masters and apprentices, and the rankings.
#include "engine/time.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/items/items.h"
#include "game/ui/lists.h"
#include "tests/stage.h"

namespace {

struct FriendsTest : Stage {
  void open(const char* account) {
    logIn(account);
    enterCity();
    showDialog("ModFriend");
    pass(0.3);
  }
  size_t count(const char* list) const {
    size_t rows = 0;
    while (cellAt(part(list), static_cast<int>(rows) + 1)) ++rows;
    return rows;
  }
};

TEST_F(FriendsTest, InvitationsAreAnsweredAndFriendsGo) {
  open("rich");
  EXPECT_EQ(count("list_friend"), 10u);
  EXPECT_TRUE(part("btn_apprentice").shown() && !part("btn_master").shown());
  scrollTo(part("list_friend"), 10, 10);
  drag("list_friend", {0, 100});
  pass(0.5);
  EXPECT_EQ(count("list_friend"), 16u);                    // the next page below the first
  scrollTo(part("list_friend"), 1, 10);
  pass(0.1);
  tap(cell("list_friend", 1)["btn_accept"]);
  pass(0.3);
  tap(cell("list_friend", 1)["btn_refuse"]);
  pass(0.3);
  EXPECT_TRUE(says("铁马冰河"));
  tap(cell("list_friend", 2));
  pass(0.2);
  EXPECT_FALSE(part("btn_master").shown());                // he is too old for one
  tap("btn_delete");
  pass(0.3);
  EXPECT_EQ(times("delFriend"), 1);

  tap("btn_add");
  part("edit_name").text("山河主人");
  tap("btn_add_ok");
  EXPECT_TRUE(says("不能给自己发送好友请求"));
  EXPECT_EQ(times("sendFriendInviteByUname"), 0);
}

TEST_F(FriendsTest, WhoHasAskedHearsOfHisNewFriend) {
  open("rich");
  tap("btn_add");
  part("edit_name").text("长乐王");
  tap("btn_add_ok");
  pass(3);
  Time::advance(46);
  pass(0.5);
  EXPECT_TRUE(says("长乐王已成为您的好友"));
}

TEST_F(FriendsTest, AnEmptyListIsPulledToLookAgain) {
  answer("getFriendInfoByPage", Json::array({1, Json::array()}));
  open("rich");
  drag("list_friend", {0, 100});
  pass(0.5);
  EXPECT_EQ(times("getFriendInfoByPage"), 2);
}

TEST_F(FriendsTest, AYoungLordFindsAMasterAndHisGift) {
  open("beginner");
  tap(cell("list_friend", 1)["btn_accept"]);
  pass(0.3);
  tap("btn_master");
  pass(0.2);
  tap("btn_choose_master");
  pass(0.3);
  answer("bindMaster", Json::array({0, "忙"}));
  tap(cell("list_choose", 1)["btn_bind"]);
  pass(0.3);
  EXPECT_FALSE(part("btn_gift").shown());                  // a refusal changes nothing
  server.answer("bindMaster", *server::Command::find("bindMaster"));
  tap(cell("list_choose", 1)["btn_bind"]);
  pass(0.3);
  const int64_t items = getItemNum(13001);
  tap("btn_gift");
  pass(0.3);
  EXPECT_EQ(getItemNum(13001), items + 5);
}

TEST_F(FriendsTest, ApprenticesBringTheirMasterRewards) {
  open("rich");
  tap("btn_apprentice");
  pass(0.3);
  const int64_t gold = getItemNum(GOLD);
  tap(cell("list_apprentice", 1)["btn_get"]);
  pass(0.3);
  EXPECT_EQ(getItemNum(GOLD), gold + 20);
  DialogManager.closeDialogByName("RewardWindow");
  tap("btn_list");
  pass(0.3);
  EXPECT_TRUE(says("当前拥有徒弟数3/30"));
}

TEST_F(FriendsTest, RankingsHavePagesAndHisOwnPlace) {
  enterCity();
  showDialog("Rank");
  pass(0.2);
  EXPECT_EQ(text("lbl_my_rank"), "2");
  EXPECT_TRUE(says("江上客"));
  tap("btn_last");
  EXPECT_EQ(times("getServerRankByPage"), 1);
  for (int page = 2; page <= 6; ++page) tap("btn_next"), pass(0.2);
  EXPECT_EQ(sent("getServerRankByPage"), Json::array({5}));   // 41 players
  tap("btn_my");
  pass(0.2);
  EXPECT_EQ(sent("getServerRankByPage"), Json::array({1}));
  tap(cell("list_rank", 1));
  pass(0.2);
  EXPECT_TRUE(isShow("other_player_info"));
  DialogManager.closeDialogByName("other_player_info");
  answer("getWorldPosRankByPage", Json::array({0, "忙"}));
  tap("btn_switch_2");
  pass(0.2);
  tap("btn1");
  for (const char* button : {"btn_next", "btn_my"}) tap(button), pass(0.1);
  EXPECT_EQ(times("getWorldPosRankByPage"), 1);            // nothing is known of that ranking
  DialogManager.closeAllDialog();
  showDialog("Rank", 4);
  EXPECT_EQ(text("lbl_caption"), "竞技场排行");
  EXPECT_FALSE(part("btn_switch_2").shown());
}

}  // namespace
