#include "game/player/share.h"

#include "game/config/ids.h"
#include "game/player/Uinfo.h"
#include "game/player/items.h"
#include "tests/stage.h"

namespace {

TEST_F(Stage, SharingIsFreeForATimeAndThenCostsGold) {
  Scope scope;
  const auto share = [&](int done) {
    answer("shareHeroLog", Json::array({1, Json::map({{"do_count", done}, {"max", 5}, {"gold", 20}})}));
    shareItem(scope, "shareHeroLog", 11);
    pass(0.3);
  };
  share(3);
  EXPECT_NE(shownTexts().find("分享成功，今日剩余2次免费分享次数"), std::string::npos);
  share(5);
  EXPECT_NE(shownTexts().find("今日免费分享次数已用完"), std::string::npos);

  Uinfo::setGold(19, 1);
  share(6);
  tap("btn_yes");
  pass(0.3);
  EXPECT_EQ(sent("shareHeroLog"), Json::array({11}));      // not asked again
  EXPECT_EQ(getItemNum(GOLD), 19);
  Uinfo::setGold(31, 1);
  share(6);
  tap("btn_yes");
  pass(0.3);
  EXPECT_EQ(sent("shareHeroLog"), Json::array({11, 1}));
  EXPECT_EQ(getItemNum(GOLD), 30);
}

}  // namespace
