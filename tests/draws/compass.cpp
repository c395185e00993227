// The compasses: what a turn wins and lights, and when the supreme one opens.
#include "game/config/ids.h"
#include "game/items/items.h"
#include "tests/stage.h"

namespace {

// Plays two compasses that share one page, btn_lucky and btn_honour switching between them. Tests
// either let the server draw or fix the next reply with land(), then tap btn_run, and tap the
// arrow where a turn should not run its full time. They check what was sent, what reached the bag,
// which windows follow and what each compass remembers. The second compass stays locked until a
// reply says that everything is lit.
Json item(int id, int count) { return Json::map({{"itemid", id}, {"count", count}}); }

class Compasses : public Stage {
 protected:
  void SetUp() override {
    enterCity();
    enter();
  }
  void enter() {
    showDialog("ActivityList", 421);
    pass(0.3);
  }
  // Counts the child nodes of the panel, whatever they show.
  size_t marks() const { return part("pnl_sign").node()->children().size(); }
  // From now on each turn ends so.
  void land(int sector, const Json& prizes, int price, int lit) {
    // Only a lit of 8 is told apart: it lights all eight and sets islightall, while other numbers
    // give the lights 1 and 2. No free turns are left afterwards, so the next turn costs gold.
    const Json info = Json::map({{"free", 0},
                                 {"sum_free", 5},
                                 {"light", lit == 8 ? "1,2,3,4,5,6,7,8" : "1,2"},
                                 {"islightall", lit == 8 ? 1 : 0},
                                 {"get", "3"},
                                 {"piece_weapon", 12},
                                 {"piece_weapon_need", 50},
                                 {"gold_normal", 100},
                                 {"gold_normal_10", 900},
                                 {"gold_senior", 200},
                                 {"gold_senior_10", 1800}});
    answer("doAct421", ok(info, Json::array({sector}), prizes, price));
  }
};

TEST_F(Compasses, FreeTurnsComeFirstThenGold) {
  EXPECT_TRUE(says("免费次数:2/5"));
  EXPECT_EQ(marks(), 5);
  // Two free turns are left of five. Neither may open the question that a paid one brings.
  for (int free = 0; free < 2; ++free) {
    tap("btn_run");
    pass(0.3);
    EXPECT_FALSE(isShow("InfoWindow"));
    tap("img_arrow");
    pass(2);
  }
  EXPECT_EQ(sent("doAct421"), Json::array({1, 1}));
  EXPECT_TRUE(says("免费次数:0/5"));

  const int64_t gift = getItemNum(11020);
  tap("btn_run");
  EXPECT_TRUE(says("是否花费100元宝购买"));
  tap("btn_yes");
  pass(0.3);
  // The second argument is 2 for a turn paid with gold, where the free ones sent 1.
  EXPECT_EQ(sent("doAct421"), Json::array({1, 2}));
  // No reply is laid down here, so the drawn prize is unknown and may add to the five that come
  // with the purchase.
  EXPECT_GE(getItemNum(11020), gift + 5);                  // what is bought beside it
}

TEST_F(Compasses, TenTurnsEndWithTheTreasure) {
  tap("btn_honour");
  tap("btn_run");
  // Not everything is lit yet, so the second compass refuses to turn and shows its lock.
  EXPECT_TRUE(says("至尊罗盘未开启！"));
  EXPECT_TRUE(part("lbl_lock").shown());
  tap("btn_lucky");

  Json treasure = item(100, 131);
  treasure.set("item_type", 42102);
  const int64_t iron = getItemNum(IRON), gold = getItemNum(GOLD);
  // The prizes come as one list for each turn. Iron stands in two of them, and 100 and 200 must
  // add up to 300 in the bag.
  land(1, Json::array({Json::array({item(IRON, 100)}), Json::array({item(IRON, 200), treasure}), Json::array({item(11020, 5)})}), 900, 8);
  tap("btn_run_ten");
  tap("btn_yes");
  pass(0.3);
  EXPECT_EQ(getItemNum(IRON), iron + 300);
  EXPECT_EQ(getItemNum(GOLD), gold - 900);
  ASSERT_TRUE(isShow("when_getNewToys2"));
  EXPECT_TRUE(says("购买获得"));
  // Closing the first window brings up the second, so the treasure is shown apart from the list of
  // prizes.
  tap("btn_confirm");
  pass(0.1);
  EXPECT_TRUE(isShow("when_getNewToys"));
  pass(2);

  tap("btn_honour");
  // Both numbers are piece_weapon and piece_weapon_need from the reply in land().
  EXPECT_TRUE(says("倚天剑碎片:12/50"));
  EXPECT_EQ(marks(), 1);
}

TEST_F(Compasses, AFreeTurnSpeaksOfNoPurchase) {
  land(8, Json::array({item(14007, 1), item(IRON, 100)}), 0, 8);
  tap("btn_run");
  pass(0.2);
  tap("img_arrow");
  pass(0.2);
  EXPECT_TRUE(isShow("when_getNewToys2"));
  // The same window opens as after a paid turn, but with a price of 0 it must not speak of a
  // purchase.
  EXPECT_FALSE(says("购买获得"));
}

TEST_F(Compasses, EachKeepsItsPointerAndAnswer) {
  land(8, Json::array({item(14007, 1)}), 100, 8);
  const auto pointer = [this] { return std::lround(part("img_arrow").node()->rotation()); };
  tap("btn_run");
  pass(0.2);
  tap("img_arrow");
  pass(2);
  const auto stood = pointer();
  // Three resting angles, 16 degrees apart, are accepted, as the test doesn't fix which one is
  // taken.
  EXPECT_TRUE(stood == 322 || stood == 338 || stood == 354);
  tap("btn_honour");
  // The pointer of the other compass has not moved, and switching back must restore the first
  // one's angle.
  EXPECT_EQ(pointer(), 0);
  tap("btn_lucky");
  EXPECT_EQ(pointer(), stood);

  tap("btn_run");
  // Ticked before the yes, this spares the question for later turns of this compass. The three
  // requests counted below are the free turn, the confirmed one and the one without a question.
  tap("CheckBox_close");
  tap("btn_yes");
  pass(0.2);
  tap("img_arrow");
  pass(2);
  tap("btn_run");                                          // he needn't be asked again
  pass(0.2);
  EXPECT_EQ(times("doAct421"), 3);
  tap("img_arrow");
  pass(2);
  tap("btn_honour");
  tap("btn_run");                                          // but for the other one
  // The price is gold_senior from the last reply, and the tick given to the first compass doesn't
  // count here.
  EXPECT_TRUE(says("是否花费200元宝"));

  tap("btn_no");
  answer("doAct421", refuse("活动已结束"));
  tap("btn_lucky");
  tap("btn_run");
  pass(0.3);
  EXPECT_TRUE(says("活动已结束"));
  // The first request came with opening the page. The refused turn must cause the second, so that
  // the page is brought up to date.
  EXPECT_EQ(times("getAct421Info"), 2);
}

}  // namespace
