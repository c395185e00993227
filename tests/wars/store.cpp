// The secret store of the capital.
#include "game/core/server_time.h"
#include "game/items/items.h"
#include "game/ui/managers.h"
#include "tests/stage.h"

namespace {

// Buys in the store of the capital with the points of a war or, if the dialog is opened with 2,
// with those of an activity. buy() taps a row's button and then the one in the dialog it opens;
// tests answer the question that may follow. Points, limits and unknown goods are given by
// replaced answers where needed.
class SecretStores : public Stage {
 protected:
  SecretStores() { enterCity(); }
  void buy(int number) {
    tap(cell("list_store", number)["btn_buy"]);
    pass(0.2);
    tap("btn_buy");
    pass(0.3);
  }
};

TEST_F(SecretStores, GoodsForPointsOfTheWar) {
  const int64_t plans = getItemNum(2019);
  showDialog("CptWarStore");
  pass(0.3);
  EXPECT_EQ(text("lbl_score"), "600");
  buy(1);
  EXPECT_TRUE(says("花费320血战积分购买"));
  tap("btn_yes");
  pass(0.5);
  EXPECT_EQ(sent("exchangeCenterItem"), Json::array({1, 1}));
  EXPECT_EQ(text("lbl_score"), "280");
  EXPECT_EQ(getItemNum(2019), plans + 1);
  // 600 - 320 leaves 280, too few for another, so the number of requests must stay at 1.
  buy(1);
  EXPECT_TRUE(says("积分不足"));
  EXPECT_EQ(times("exchangeCenterItem"), 1);
}

TEST_F(SecretStores, GoodsForPointsAgainstTheTyrant) {
  showDialog("CptWarStore", 2);
  pass(0.3);
  EXPECT_TRUE(says("血战积分:"));                              // he hasn't come yet
  DialogManager.closeAllDialog();
  const int64_t now = getSvcTime();
  answer("getAllActivity", ok(Json::array({Json::map({{"aid", 179}, {"startts", now - 60}, {"endts", now + 60}, {"avalue", "1792,0"}})})));
  // Makes the client ask for its activities again, so that the one just set up is known before the
  // store opens.
  push(8);
  pass(0.3);
  answer("getAct179Info", Json::parse(R"([1, {"score": 900, "shop_config": [{"id": 1, "itemid": 11017, "score": 50, "done": 2, "limit": 2},
    {"id": 2, "itemid": 14007, "score": 50, "done": 1, "limit": 5}]}])"));
  showDialog("CptWarStore", 2);
  pass(0.3);
  EXPECT_TRUE(says("BOSS积分:"));
  buy(2);
  // One of five is bought, so this would be the second. Item 1 has reached 2 of 2 and is refused.
  EXPECT_TRUE(says("购买次数将达到(2/5)"));
  tap("btn_no");
  pass(0.3);
  buy(1);
  EXPECT_TRUE(says("购买次数已达上限(2/2)"));
}

TEST_F(SecretStores, ManyPointsAreRoundedUp) {
  answer("getCenterShopInfo", Json::parse(R"([1, 123456, [{"id": 1, "itemid": 2019, "score": 99999}, {"id": 2, "itemid": 987654, "score": 1}]])"));
  showDialog("CptWarStore");
  pass(0.3);
  // 123,456 is rounded up to whole thousands, while the price of 99999 is written in full.
  EXPECT_EQ(text("lbl_score"), "124K");
  EXPECT_TRUE(says("99999积分"));
  EXPECT_FALSE(cell("list_store", 2));                     // nobody knows that item
}

}  // namespace
