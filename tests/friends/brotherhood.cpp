// Swearing brotherhood, and telling friends outside of the game.
#include "engine/host/system.h"
#include "game/chat/chat.h"
#include "game/chat/chat_types.h"
#include "game/chat/links.h"
#include "game/config/ids.h"
#include "game/items/items.h"
#include "tests/stage.h"

namespace {

constexpr int kOath = 15009;

TEST_F(Stage, AHostInvitesHisBrothersAndSwears) {
  enterCity();
  const int64_t oaths = getItemNum(kOath), gold = getItemNum(GOLD);
  showDialog("BeBrothers");
  pass(0.2);
  EXPECT_TRUE(says("3人结义每人均可获得元宝x300,银币x500K,"));
  EXPECT_EQ(part("place_3")["lbl_name"].text(), "山河主人");
  tap("btn_oath");
  pass(0.1);
  EXPECT_TRUE(says("当前只能获得部分奖励，是否继续"));
  tap("btn_no");
  tap("place_1");
  pass(0.3);
  tap("btn_invite");
  EXPECT_TRUE(says("您还没有选择任何一名玩家"));
  tap(cell("list_invite", 1)["btn_choose"]);
  tap(cell("list_invite", 2)["btn_choose"]);
  tap("btn_invite");
  pass(0.2);
  EXPECT_TRUE(says("邀请已发出"));
  EXPECT_FALSE(isShow("BeBrother_invite"));
  pass(10);
  EXPECT_TRUE(part("place_1")["pnl_player"].shown() && part("place_2")["pnl_player"].shown());
  tap("btn_oath");
  pass(0.2);
  EXPECT_TRUE(isShow("RewardWindow") && !isShow("BeBrothers"));
  EXPECT_EQ(getItemNum(kOath), oaths - 1);
  EXPECT_EQ(getItemNum(GOLD), gold + 300);
}

TEST_F(Stage, AGuestWaitsForTheOathOfHisHost) {
  enterCity();
  const int64_t gold = getItemNum(GOLD);
  const auto& said = Chat::lines(ChannelType::COUNTRY);
  const Message call = std::ranges::find_if(said, [](const Chat::Line& line) { return line.message.type() == LinkType::BROTHERS; })->message;
  openLink(call, part("btn_chat"));
  pass(0.3);
  EXPECT_EQ(times("heldSwearBrotherhood"), 0);
  EXPECT_TRUE(part("place_3")["pnl_player"].shown());
  EXPECT_EQ(part("place_1")["lbl_name"].text(), "山河主人");
  for (const char* part : {"btn_oath", "place_2"}) {
    tap(part);
    EXPECT_TRUE(says("您不是发起桃园结义的人"));
    pass(2);
  }
  pass(10);                                                // another one comes, and the host swears
  EXPECT_TRUE(isShow("RewardWindow") && !isShow("BeBrothers"));
  EXPECT_EQ(getItemNum(GOLD), gold + 300);
  EXPECT_EQ(times("leaveSwearBrotherhood"), 0);
  DialogManager.closeAllDialog();
  openLink(call, part("btn_chat"));                        // that brotherhood has sworn
  pass(0.3);
  EXPECT_FALSE(isShow("BeBrothers"));
  EXPECT_TRUE(says("桃园结义已被解散"));

  showDialog("BeBrothers", Json::array({Json::map({{"uid", 2008}, {"uname", "阿福"}})}));
  push(1651, R"([{"uname": "阿福"}])");
  EXPECT_FALSE(isShow("BeBrothers"));
  EXPECT_TRUE(says("桃园结义被解散"));
  answer("heldSwearBrotherhood", Json::array({0, "忙"}));
  showDialog("BeBrothers");
  pass(0.1);
  EXPECT_FALSE(part("place_3")["pnl_player"].shown());     // refused: he founds nothing
  answer("leaveSwearBrotherhood", Json::array({0, "忙"}));
  tap("btn_close");
  pass(0.1);
  EXPECT_EQ(times("leaveSwearBrotherhood"), 1);
  EXPECT_FALSE(isShow("BeBrothers"));
}

TEST_F(Stage, SharingAndInvitingBringRewards) {
  enterCity();
  const int64_t silver = getItemNum(SILVER);
  showDialog("SocialNetwork");
  pass(0.2);
  tap(cell("list", 1)["btn_call_0"]);                      // nothing has been shared yet
  pass(0.2);
  EXPECT_TRUE(says("尚未达成"));
  tap("btn1");
  tap(cell("list", 1)["btn_call"]);
  pass(0.2);
  EXPECT_TRUE(says("分享成功"));
  tap(cell("list", 1)["btn_call_0"]);
  pass(0.2);
  EXPECT_EQ(getItemNum(SILVER), silver + 2000);
  pass(2);
  EXPECT_TRUE(cell("list", 1)["btn_call_0"].text().starts_with("23:59:5"));
  tap(cell("list", 1)["btn_call_0"]);
  EXPECT_EQ(times("getFBAct1001Reward"), 2);
}

TEST_F(Stage, TheCardOfInvitationLeavesTheGameOnAPhone) {
  enterCity();
  showDialog("InviteFriendShare");
  EXPECT_TRUE(says("Lv.125"));
  tap("btn_share");
  EXPECT_TRUE(says("local类型无法分享"));
  machine().kind = "android";
  tap("btn_share");
  pass(0.1);
  EXPECT_TRUE(says("图片保存失败"));                             // there is no graphics card here
  EXPECT_TRUE(isShow("InviteFriendShare"));
}

}  // namespace
