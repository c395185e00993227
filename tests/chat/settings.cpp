// What can be done with those who speak, how the player shows, and a word to the world.
#include "game/chat/muted.h"
#include "game/chat/player_menu.h"
#include "game/config/ids.h"
#include "game/items/gain.h"
#include "game/player/chat_look.h"
#include "game/player/ignored.h"
#include "game/ui/lists.h"
#include "tests/stage.h"

namespace {

const Json kSpeaker = Json::map({{"uid", 2033}, {"uname", "阿福"}, {"ulevel", 20}, {"uphoto", 3}, {"ustate", 1}});

TEST_F(Stage, SpeakersCanBeIgnoredInvitedAndHeardAgain) {
  enterCity();
  openPlayerMenu(part("btn_chat"), {kSpeaker});
  pass(0.3);
  EXPECT_FALSE(part("btn_ban").shown());                   // no season
  tap("btn_friend");
  pass(0.2);
  EXPECT_TRUE(says("已发送好友请求"));
  openPlayerMenu(part("btn_chat"), {kSpeaker});
  tap("btn_block");
  pass(0.2);
  EXPECT_TRUE(Ignored::has(2033));
  showDialog("BlackList");
  EXPECT_TRUE(says("瓜田李下"));                               // silenced, and named first
  tap(cell("list_black", 4)["btn_remove"]);
  pass(0.2);
  EXPECT_FALSE(Ignored::has(2033));
  DialogManager.closeAllDialog();
  for (const int uid : {1001, 2009}) {                     // he himself, and a friend whom he ignores
    answer("getFriendStatus", Json::array({0, ""}));
    openPlayerMenu(part("btn_chat"), {Json::map({{"uid", uid}})});
    pass(0.2);
    EXPECT_TRUE(isShow("other_player_info"));
    DialogManager.closeAllDialog();
  }
}

TEST_F(Stage, TheKingOfASeasonSilencesPlayers) {
  logIn("season");
  enterCity();
  openPlayerMenu(part("btn_chat"), {kSpeaker});
  pass(0.2);
  tap("btn_ban");
  pass(0.2);
  tap("btn_ban4");
  pass(0.2);
  EXPECT_TRUE(says("确定要禁止阿福发言30分钟吗?"));
  tap("btn_yes");
  pass(0.2);
  EXPECT_EQ(sent("bannedPlayer"), Json::array({2033, 1800}));
  EXPECT_EQ(Muted::now().size(), 2);
  passLong(1801);
  EXPECT_EQ(Muted::now().size(), 1);
}

TEST_F(Stage, BubblesAndCrownsAreWornAsTheServerAgrees) {
  enterCity();
  showDialog("ChatBubbleChoose");
  pass(0.2);
  tap(cell("lst_bubble", 5)["btn_choose"]);                // he hasn't got it
  EXPECT_EQ(times("changeChatBubble"), 0);
  tap(cell("lst_bubble", 4)["btn_choose"]);
  pass(0.2);
  EXPECT_EQ(ChatLook::bubble(), 3);
  answer("changeChatBubble", Json::array({0, "忙"}));
  tap(cell("lst_bubble", 1)["btn_choose"]);
  pass(0.2);
  EXPECT_EQ(ChatLook::bubble(), 3);
  showDialog("ChatSetCrown");
  tap("btn_choose");
  pass(0.2);
  EXPECT_EQ(ChatLook::crown(), 0);
}

TEST_F(Stage, AHornIsBoughtForAWordThatCanBeSent) {
  enterCity();
  reduceItems({{14001, getItemNum(14001)}});
  const int64_t gold = getItemNum(GOLD);
  showDialog("BroadcastPlayer");
  tap("btn_send");                                         // there is nothing to say
  EXPECT_FALSE(says("数量不足"));
  part("textfield").text("天下太平");
  tap("btn_send");
  pass(0.2);
  tap("btn_yes");
  pass(0.3);
  EXPECT_EQ(sent("chat"), Json::parse(R"([2, 100, 0, "天下太平"])"));
  EXPECT_EQ(getItemNum(GOLD), gold - 20);
  EXPECT_EQ(getItemNum(14001), 0);
  EXPECT_EQ(text("textfield"), "");
}

}  // namespace
