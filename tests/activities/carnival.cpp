// Seven days of tasks.
#include "engine/ui/button.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/items/items.h"
#include "game/shell/game_ui.h"
#include "game/tasks/guide_types.h"
#include "tests/stage.h"

namespace {

class CarnivalTest : public Stage {
 protected:
  void SetUp() override {
    enterCity();
    showDialog("ActivityList", 402);                       // its third day
    pass(0.3);
  }
  // Gives the progress and the state of each row, such as "17/17 领取; ", where a reward already
  // taken reads "taken" instead of the text of its button.
  std::string tasks() const {
    std::string all;
    for (int row = 1; const Widget task = cell("list_reward", row); ++row)
      all += task["lbl_right"].text() + " " + (task["img_get"].shown() ? "taken" : task["btn_get"].text()) + "; ";
    return all;
  }
};

TEST_F(CarnivalTest, OpensADayAfterTheOther) {
  EXPECT_EQ(text("lbl_act_name"), "举国联欢");
  EXPECT_TRUE(part("btn_day_3")["img_choose"].shown() && part("btn_day_4")["img_lock"].shown());
  EXPECT_EQ(part("btn_day_7")["lbl_day"].text(), "第7天\n送金甲");
  // A locked day only answers with a message, and the choice stays on day 3.
  tap("btn_day_4");
  EXPECT_TRUE(says("暂未开启"));
  EXPECT_TRUE(part("btn_day_3")["img_choose"].shown());
  tap("btn_day_1");
  EXPECT_EQ(text("btn_page_2"), "招兵买马");
}

TEST_F(CarnivalTest, RewardsWhatIsDoneAndLeadsToTheRest) {
  const int64_t gold = getItemNum(GOLD);
  tap("btn_day_2");
  EXPECT_EQ(tasks(), "53/53 领取; 17/17 领取; ");
  tap(cell("list_reward", 1)["btn_get"]);
  pass(0.5);
  EXPECT_EQ(tasks(), "53/53 taken; 17/17 领取; ");             // it keeps its place
  EXPECT_EQ(getItemNum(GOLD), gold + 60);
  EXPECT_EQ(sent("getAct402Reward"), Json::array({211}));
  // The second task of that day is done but unclaimed, so its point stays on.
  EXPECT_TRUE(part("btn_day_2")["img_redpoint"].shown());
  EXPECT_FALSE(part("btn_day_1")["img_redpoint"].shown());
  // Choosing the day again sorts the rows anew, and only now does the claimed one sink below the
  // other.
  tap("btn_day_2");
  EXPECT_EQ(tasks(), "17/17 领取; 53/53 taken; ");

  tap("btn_page_2");
  // 0/40 isn't done, so its button leads to the task instead of claiming. Following it closes the
  // list.
  EXPECT_EQ(tasks(), "10/10 领取; 0/40 前往; ");
  tap(cell("list_reward", 2)["btn_get"]);
  pass(3);
  EXPECT_FALSE(isShow("ActivityList"));
  EXPECT_EQ(GameUI::getCurUIName(), "MapModNext");         // where the bandits are
}

// Page 1 shows a button that leads on, page 3 one that claims, both in row 1. The text and the
// picture have to change together, or a claim would keep the look of the other.
TEST_F(CarnivalTest, AClaimIsGoldenWhereATaskLedOn) {
  enterCity("beginner");
  showDialog("ActivityList", 401);
  pass(0.3);
  tap(cell("list_reward", 1)["btn_get"]);
  pass(0.3);
  tap("btn_page_1");
  EXPECT_EQ(cell("list_reward", 1)["btn_get"].text(), "前往");
  tap("btn_page_3");
  EXPECT_EQ(cell("list_reward", 1)["btn_get"].text(), "领取");
  EXPECT_EQ(cell("list_reward", 1)["btn_get"].as<Button>()->picture()->name(), "look/button-gold.png");
}

TEST_F(CarnivalTest, LeavesBeforeItLeads) {               // the packs are a page of the same list
  // Changes replies whose fifth element is a list of tasks, so that each leads to the packs. At
  // the first entry without link_info it returns and leaves the reply as it came.
  server.change([](Json& reply) {
    Json tasks = reply.el(5);
    for (Json task : reply.el(5)) {
      if (!task["link_info"]) return;
      task.set("link_info", PANEL_GUIDE_TYPE::PANEL_ACT1003);
      rows::put(tasks, "tid", task);
    }
    if (tasks.size() > 0) reply = Json::array({1, reply.el(2), reply.el(3), reply.el(4), tasks});
  });
  // Closed and opened again, so that the page is filled from the changed reply.
  DialogManager.closeAllDialog();
  showDialog("ActivityList", 402);
  pass(0.5);
  tap("btn_day_2");
  tap("btn_page_2");
  tap(cell("list_reward", 2)["btn_get"]);
  pass(0.5);
  EXPECT_TRUE(isShow("ActivityList") && ActivityManager.isShow("Activity1004"));
  server.change({});
}

// Opened directly, without the list. After the refusal there are neither tasks nor buttons for the
// days, only the reason.
TEST_F(CarnivalTest, ShowsNothingOfAnotherOne) {
  answer("getAct401Info", refuse("活动已关闭"));
  ActivityManager.showDialog("Activity400", 401);
  pass(0.3);
  EXPECT_TRUE(says("活动已关闭"));
  EXPECT_EQ(tasks(), "");
  EXPECT_FALSE(part("btn_day_1"));
}

}  // namespace
