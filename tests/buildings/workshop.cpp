// The workshop against the local game: what its screens show is what it costs, takes and brings.
#include "engine/time.h"
#include "game/buildings/materials.h"
#include "game/config/ids.h"
#include "game/core/session.h"
#include "game/core/time_text.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/player/kept.h"
#include "tests/stage.h"

namespace {

TEST(Materials, HowLongMaterialsTake) {
  struct {
    int grade;
    Materials::Workers who;
    int64_t progress;
    const char* time;
  } const kCases[] = {{1, {7000, 0, 2, 0}, 260, "06:24:37"},    {1, {7000, 0, 2, 1}, 520, "03:12:18"},
                      {2, {7000, 3000, 1, 0}, 229, "07:16:41"}, {4, {0, 0, 1, 0}, 23, " 3D:00:27:50"},
                      {4, {-6000, 0, 1, 0}, 1, "69D:10:40:00"}, {1, {9'000'000, 0, 1, 0.5}, 15000, "00:06:40"}};
  for (const auto& [grade, who, progress, time] : kCases) {
    SCOPED_TRACE(time);
    EXPECT_EQ(Materials::progressOf(grade, who), progress);
    EXPECT_EQ(timeText(Materials::secondsFor(progress)), time);
  }
}

class WorkShop : public Stage {
 protected:
  void SetUp() override {
    enterCity();
    showDialog("WorkShop");
    pass(0.2);
    EXPECT_TRUE(says("城内人口: +350"));
    tap("guide_talk");
  }
  Widget row(size_t number) const {                        // counted from 0
    const NodePtr list = part("list").node();
    return Widget(list->inside().children().at(number));
  }
};

TEST_F(WorkShop, TurnsBlueprintsIntoMaterials) {
  const int64_t held = getItemNum(1101);
  EXPECT_TRUE(row(1)["pnl_work"].shown() && row(3)["pnl_lock"].shown() && row(5)["lbl_price"].text() == "2000");
  EXPECT_EQ(row(1)["lbl_percent"].text(), "49%");          // 46 and 130 of ten thousand each ten minutes
  tap("btn_get");
  pass(0.3);
  EXPECT_EQ(getItemNum(1101), held + 6);
  tap("showGetManyItem");
  pass(1);

  tap("btn_produce");                                      // of the first or the third, both are idle
  pass(0.2);
  EXPECT_TRUE(says("红色材料生产消耗"));                           // the best that it makes
  const Items cost = Materials::costOf(3);
  const std::string expected = text("lbl_time");
  std::vector<int64_t> before;
  for (const Item& item : cost) before.push_back(getItemNum(item.id));
  const int64_t blueprints = getItemNum(2013);
  tap("btn_produce");
  pass(0.3);
  for (size_t i = 0; i < cost.size(); ++i) EXPECT_EQ(getItemNum(cost[i].id), before[i] - cost[i].count);
  EXPECT_EQ(getItemNum(2013), blueprints - 1);
  const bool third = row(2)["pnl_work"].shown();
  EXPECT_EQ(row(third ? 2 : 0)["lbl_time"].text(), expected);
}

TEST_F(WorkShop, AsksOnceForEachTenMinutesOfWork) {
  const int asked = times("getUserPeopleInfo");
  passLong(2400);
  EXPECT_LE(times("getUserPeopleInfo"), asked + 8);        // of two queues
  EXPECT_EQ(row(1)["lbl_percent"].text(), "54%");
}

TEST_F(WorkShop, ReservesWhatComesNext) {
  tap("btn_preProduce");
  pass(0.2);
  EXPECT_TRUE(row(0)["lbl_tip"].text() == "请收取生产好的材料后再来预定" && row(1)["pnl_wait"].shown());
  tap("btn_book");
  pass(0.2);
  const Item cost = Materials::costOf(3).back();
  const int64_t held = getItemNum(cost.id);
  tap("btn_produce");
  pass(0.5);
  EXPECT_EQ(getItemNum(cost.id), held - cost.count);
  ASSERT_TRUE(row(4)["pnl_wait"].shown());
  Time::advance(4092);                                     // it begins at once, and what was made before waits
  pass(2);
  EXPECT_EQ(row(4)["lbl_tip"].text(), "请收取生产好的材料后再来预定");
  DialogManager.closeDialogByName("WorkShopProduce");
  EXPECT_EQ(row(4)["lbl_get"].text(), "金城砖 x6");
}

TEST_F(WorkShop, ShowsThePriceThatCounts) {
  changing(InfoType::ACTIVITY).add(Json::map({{"aid", 155}}));             // half of it, but not for what is reserved
  changing(InfoType::RESOURCE).set("num_food", 100'000);
  answer("doProduce", refuse("材料不足"));
  tap("pnl_idle");
  pass(0.2);
  EXPECT_TRUE(says("95K/100K"));
  tap("btn_produce");
  pass(0.2);
  EXPECT_EQ(times("doProduce"), 1);
  hostOf(Host::Info).closeAllDialog();
  tap("pnl_idle");
  push(8);                                                 // the activity has ended
  pass(0.3);
  EXPECT_TRUE(says("190K/100K"));
  tap("btn_close");

  tap("btn_preProduce");
  pass(0.2);
  tap("btn_book");
  pass(0.2);
  EXPECT_TRUE(says("190K/100K"));
  tap("btn_produce");
  pass(0.2);
  EXPECT_TRUE(says("粮草不足"));
  EXPECT_EQ(times("doProduceWait"), 0);
}

TEST_F(Stage, AnotherPlayerFindsHisBowlAndWorkshopReady) {
  logIn("beginner");
  asPlayer([](server::Player& player) {
    Json levels = player.world["buildings"];
    for (const auto& [building, level] : {std::pair(BuildingType::PALACE, 15), {BuildingType::JU_BAO_PEN, 1}, {BuildingType::METERIALS_WORKSHOP, 1}})
      levels.set(std::to_string(building), level);
    player.world.set("buildings", levels);
  });
  enterCity();
  showDialog("TreasureBowl");
  EXPECT_TRUE(part("img_BG8")["img_bd"].shown() && !part("btn_change"));   // that takes the second level
  tap("img_BG8");
  pass(1.6);
  EXPECT_TRUE(part("img_BG8")["btn_select8"].shown());
  showDialog("WorkShop");
  EXPECT_TRUE(says("(人口增长中)") && says("4级材料作坊解锁"));
  tap("guide_talk");
  DialogManager.closeAllDialog();
  Time::advance(36000);
  showDialog("WorkShop");
  pass(0.2);
  EXPECT_TRUE(says("城内人口: +1000"));
}

TEST_F(WorkShop, IsExtendedForGold) {
  const int64_t gold = getItemNum(GOLD);
  drag("list", {0, 400});
  pass(1);
  tap("btn_extend");
  pass(0.2);
  tap("btn_yes");
  pass(0.3);
  EXPECT_EQ(getItemNum(GOLD), gold - 2000);
  EXPECT_TRUE(row(5)["pnl_idle"].shown());
  EXPECT_EQ(row(6)["lbl_price"].text(), "10000");
}

}  // namespace
