// The throne of an independent state: its new king is led on, and names the state.
#include "engine/time.h"
#include "game/config/ids.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/player/kept.h"
#include "game/player/lord.h"
#include "game/player/records.h"
#include "game/state/king_challenge.h"
#include "game/state/king_guide.h"
#include "game/state/offices.h"
#include "game/state/state_info.h"
#include "game/state/state_look.h"
#include "server/purse.h"
#include "tests/stage.h"

namespace {

constexpr int kCard = 14005;

struct ThroneTest : Stage {
  void listen() {                                          // to the adviser, until he has said all
    pass(0.5);
    while (isShow("guide_n1")) {
      tap("guide_talk");
      pass(0.5);
    }
  }
  void name(const char* title) {
    showDialog("ChangeStateName", StateInfo::getStateName());
    part("edit_name").text(title);
    tap("btn_use");
    pass(0.3);
  }
  void agree() {
    tap("btn_yes");
    pass(0.4);
  }
};

TEST_F(ThroneTest, LeadsANewKingFromStepToStep) {
  const struct {
    int asked, stored, enthroned, first, next;
  } kCases[] = {{0, 1, 1, 1, 1}, {0, 2, 1, 1, 1}, {0, 3, 1, 1, 4}, {0, 5, 1, 1, 5}, {0, 0, 1, 1, 0},
                {0, 7, 1, 1, 0}, {2, 2, 1, 1, 2}, {3, 2, 1, 1, 3}, {3, 7, 1, 1, 0}, {4, 3, 1, 1, 4},
                {4, 2, 1, 1, 0}, {6, 5, 1, 1, 0}, {6, 6, 1, 1, 6}, {0, 1, 1, 0, 0}, {0, 1, 0, 0, 1}};
  for (const auto& row : kCases)
    EXPECT_EQ(nextKingStep(row.asked, Json::map({{"guide_step", row.stored}, {"is_enthrone", row.enthroned}, {"first_enthrone", row.first}})),
              row.next)
        << row.asked << " at " << row.stored;
}

TEST_F(ThroneTest, IsFoughtForAndLeadsItsKingOn) {
  enterCity();
  ask(session(), Request("abdicate", 2003, ""), [](const Reply&) {});     // now he needs the seal
  pass(0.5);
  showDialog("StateManager");
  pass(0.3);
  tap("btn_stateAscend");
  pass(0.3);
  EXPECT_TRUE(says("玉玺碎片：90/80"));
  EXPECT_TRUE(says("登基还有"));
  EXPECT_FALSE(cell("list_privilege", 8));
  tap("btn_ascend");
  pass(0.3);
  EXPECT_EQ(getItemNum(JADE_SEAL), 10);
  tap("btn_get");
  pass(2.5);
  EXPECT_TRUE(says("当前竞争者有3人"));
  EXPECT_EQ(cell("list_rival", 1)["lbl_name"].text(), "山河主人");
  EXPECT_TRUE(says("后历史最高战力最高的竞争者将获得王位"));
  tap(part("pnl_competition")["btn_close"]);
  pass(0.3);
  DialogManager.closeAllDialog();

  Time::advance(600);
  pass(1);
  EXPECT_TRUE(says("恭喜主公，已成功击败其他竞争者"));
  EXPECT_EQ(Uinfo::getPchief(), 1);
  EXPECT_EQ(Uinfo::getInfoFromLocal(InfoType::STATE).el(2)["auth_name"].text(), Uinfo::getPlayerName());        // no screen names another king
  tap("enthronement");
  pass(0.3);

  showDialog("StateManager");
  listen();
  tap("btn_up_state");                                     // only what the hand points at can be reached
  pass(0.3);
  EXPECT_FALSE(isShow("StateDevelop"));
  tap("btn_change_name");
  pass(0.5);
  part("edit_name").text("大夏");
  tap("btn_use");
  listen();
  EXPECT_EQ(text("lbl_state_name"), "大夏");
  tap(cell("list_btn_2", 3)["btn_icon"]);
  listen();
  EXPECT_TRUE(isShow("state_mbr_next_new"));
  EXPECT_EQ(StateInfo::getGuideStep(), KingStep::Privileges);

  DialogManager.closeAllDialog();
  ask(session(), Request("abdicate", 2003, ""), [](const Reply&) {});
  pass(0.5);
  EXPECT_EQ(Uinfo::getPchief(), 0);
  EXPECT_FALSE(isShow("StateGuideManager"));               // nobody congratulates whom he has left the throne to
}

TEST_F(ThroneTest, NamesTheState) {
  logIn("season");
  enterCity();
  name("大 夏");
  EXPECT_TRUE(says("空格等特殊字符"));
  EXPECT_EQ(times("changeStateReignTitle"), 0);
  tap("btn1");

  const int64_t price = 300, before = getItemNum(GOLD);
  name("大夏");                                              // the first name is free
  EXPECT_EQ(StateInfo::getStateName(), "大夏");
  EXPECT_EQ(stateLook(1).name, "大夏");
  const int64_t cards = getItemNum(kCard);
  EXPECT_EQ(cards, 2);
  name("北燕");
  EXPECT_TRUE(says("是否消耗2个改名卡修改国号"));
  agree();
  EXPECT_EQ(getItemNum(kCard), 0);
  EXPECT_EQ(getItemNum(GOLD), before);
  name("南梁");
  EXPECT_TRUE(says("是否用600元宝购买2个[改名卡]并使用?"));
  agree();
  EXPECT_EQ(getItemNum(GOLD), before - 2 * price);
  EXPECT_EQ(sent("changeStateReignTitle"), Json::array({"南梁", 2}));
  EXPECT_EQ(StateInfo::getStateName(), "南梁");
  name("长乐");                                              // another state's
  agree();
  EXPECT_TRUE(says("该国号已被使用"));
  EXPECT_EQ(getItemNum(GOLD), before - 2 * price);
}

TEST_F(ThroneTest, IsChallengedForInTheSeason) {
  const std::pair<int, int> kPrices[] = {{0, 0}, {2, 0}, {3, 100}, {4, 200}, {5, 400}};
  for (const auto& [used, price] : kPrices) EXPECT_EQ(challengePrice(3, used), price) << used;

  logIn("season");
  enterCity();
  server.answer("shield", [](server::Player& player, const Json&) { return ok(server::give(player, "15|400000")); });
  ask(session(), Request("shield"), [](const Reply&) {});  // nobody breaks his castle meanwhile
  ask(session(), Request("abdicate", 2003, ""), [](const Reply&) {});
  showDialog("StateManager");
  pass(0.3);
  EXPECT_FALSE(part("btn_challenge"));
  EXPECT_TRUE(says("新王即位"));                           // not his own words under the name of another
  Time::advance(280000);                                   // the vote begins: the hub shows it by itself
  pass(1);
  DialogManager.closeAllDialog();
  showDialog("StateManager");
  pass(0.5);
  EXPECT_FALSE(part("img_state_notice"));
  EXPECT_TRUE(says("后，听雨将成为国王"));
  EXPECT_EQ(text("lbl_attempt"), "剩余挑战次数:3");
  tap("btn_challenge");
  agree();
  EXPECT_TRUE(says("后，九州共主将成为国王"));
  EXPECT_EQ(text("lbl_attempt"), "剩余挑战次数:2");

  answer("doNewInnerStateElectionAtk", Json::parse(R"([1, -1, {"uid": 0}, 0])"));
  tap("btn_challenge");
  agree();
  EXPECT_TRUE(says("后，王位争夺结束"));
  EXPECT_EQ(text("lbl_attempt"), "剩余挑战次数:2");
  Time::advance(86400);
  pass(1.5);
  EXPECT_TRUE(part("img_state_notice"));
  EXPECT_TRUE(says("祝主公能带领麾下将士，一统天下！"));
}

}  // namespace
