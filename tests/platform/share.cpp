/*
 * Checks how sharing a hero or a battle report moves from free to paid. The server's reply brings
 * the count, the limit and the price; once the count has passed the limit, the player must agree
 * and have enough gold. Both tests keep their gold from step to step, so the order of their steps
 * matters.
 */
#include "game/player/share.h"

#include "game/config/ids.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/player/kept.h"
#include "game/player/lord.h"
#include "tests/stage.h"

namespace {

TEST_F(Stage, SharingIsFreeForATimeAndThenCostsGold) {
  Scope scope;
  const auto share = [&](int done) {
    answer("shareHeroLog", Json::array({1, Json::map({{"do_count", done}, {"max", 5}, {"gold", 20}})}));
    shareItem(scope, "shareHeroLog", 11);
    pass(0.3);
  };
  // 3 of 5 are done, which leaves 2.
  share(3);
  EXPECT_TRUE(says("分享成功，今日剩余2次免费分享次数"));
  share(5);
  EXPECT_TRUE(says("今日免费分享次数已用完"));

  // One short of the price of 20, so agreeing must send nothing and take nothing.
  Uinfo::setGold(19, Uinfo::Add);
  share(6);
  tap("btn_yes");
  pass(0.3);
  EXPECT_EQ(sent("shareHeroLog"), Json::array({11}));      // not asked again
  EXPECT_EQ(getItemNum(GOLD), 19);
  // Adds to the 19 that are left: 50, less 20, makes 30.
  Uinfo::setGold(31, Uinfo::Add);
  share(6);
  tap("btn_yes");
  pass(0.3);
  EXPECT_EQ(sent("shareHeroLog"), Json::array({11, 1}));
  EXPECT_EQ(getItemNum(GOLD), 30);
}

TEST_F(Stage, SharingReportsIsFreeForATimeAndThenCostsGold) {
  int shared = 0;
  const auto share = [&] {
    shareMail(session(), "shareBattleLog", 7, [&] { ++shared; });
    pass(0.3);
  };
  Uinfo::setGold(12, Uinfo::Add);
  changing(InfoType::MAIL_SHARE) = Json::parse(R"({"count": 1, "max": 3, "gold": 5})");
  // The count starts at 1 and grows with each request, to 2 of 3 and then 3 of 3.
  server.answer("shareBattleLog",
                [count = 1](server::Player&, const Json&) mutable { return ok(Json::map({{"count", ++count}, {"max", 3}, {"gold", 5}})); });
  share();
  EXPECT_TRUE(says("今日剩余1次"));
  share();
  EXPECT_TRUE(says("今日免费分享次数已用完"));
  share();
  EXPECT_EQ(shared, 2);                                    // he is asked first
  // The tick settles later shares too. Two paid ones take 10 of the 12 gold, and the remaining 2
  // do not reach 5.
  tap("CheckBox_close");
  tap("btn_yes");
  pass(0.3);
  share();                                                 // and no more
  EXPECT_EQ(shared, 4);
  EXPECT_EQ(getItemNum(GOLD), 2);
  share();
  EXPECT_EQ(shared, 4);
  EXPECT_TRUE(says("元宝不足！"));
}

}  // namespace
