// Items: what they are called, what rewards and costs say, the windows that show them.
#include "engine/ui/layout.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/screen.h"
#include "game/core/session.h"
#include "game/items/info_tip.h"
#include "game/items/item_flights.h"
#include "game/items/item_select.h"
#include "game/items/spend.h"
#include "game/player/castle.h"
#include "game/player/kept.h"
#include "game/player/lord.h"
#include "game/player/resources.h"
#include "tests/stage.h"

namespace {

// Most of these tests need no city and set the few records they use by themselves.
class ItemsTest : public Stage {
 protected:
  int flying() const {                                     // icons on their way over the whole screen
    // Icons in flight hang directly on the scene, above the messages. Their order is thus enough
    // to tell them from windows and toasts.
    return static_cast<int>(std::ranges::count_if(running.scene()->children(), [](const NodePtr& node) { return node->order() > ZORDER::MESSAGE; }));
  }
};

TEST_F(ItemsTest, AreShownByTheirKind) {
  // The count of an entry may be an amount, the id of the very thing, or a record or list of
  // records, as the kind demands. Where it names a thing the amount is 1, hence the default. A
  // record's own name and quality win for equipment: 125 is shown as 旧戟 of quality 3 instead of
  // 破军戟 of 5. For a hero an h_qua of 6 leaves the quality at 4. Pictures of lords count one
  // further than their id, so 3 gives user_4.
  const struct {
    const char *entry, *name, *picture;
    int quality;
    int64_t count = 1;
  } kCases[] = {
      {R"({"itemid": 1, "count": 5000})", "银币", "item/1.jpg", 1, 5000},
      {R"({"itemid": 12, "count": {"h_id": 2000001, "exp": 300}})", "武将经验", "item/12.jpg", 2, 300},
      {R"({"itemid": "100", "count": {"e_id": 125, "e_name": "旧戟", "e_qua": 3}})", "旧戟", "equip/125.jpg", 3},
      {R"({"itemid": 100, "count": 125})", "破军戟", "equip/125.jpg", 5},
      {R"({"itemid": 200, "count": 2000001})", "林破云", "hero3/2000001.jpg", 4},
      {R"({"itemid": 200, "count": {"h_id": 2000001, "h_name": "林破云", "h_qua": 6}})", "林破云", "hero3/2000001.jpg", 4},
      {R"({"itemid": 250, "count": {"fhid": 12}})", "颜明珠", "hero3/lady_12.jpg", 4},
      {R"({"itemid": 400, "count": 3})", "主公头像", "hero/user_4.jpg", 4},
      {R"({"itemid": 400, "count": 15})", "主公头像", "hero/user_16_gray.jpg", 4},
      {R"({"itemid": 401, "count": 7})", "聊天气泡", "item/401.jpg", 3},
      {R"({"itemid": 402, "count": 1})", "聂无双-赤焰", "hero3/skin_1.jpg", 5},
      {R"({"itemid": 700, "count": {"umb_id": 9, "mb_id": 502}})", "孙子心得·守", "book/502.png", 5},
      {R"({"itemid": 700, "count": -2})", "随机金色兵书", "book/201.png", 4},
      {R"({"itemid": 800, "count": 10})", "主城皮肤", "item/800.jpg", 3},
      {R"({"itemid": 800, "count": 10, "path": 20})", "主城皮肤", "item/800.jpg", 4},
      {R"({"itemid": 801, "season": 3})", "朱雀旗", "ui_zh/img_season_flag03.png", 5},
      {R"({"itemid": 802, "season": 2})", "白虎将军", "ui_hp/frame/frame02.png", 5},
      {R"({"itemid": 901, "count": [{"hsid": 305, "lv": 2}]})", "焚天风", "herostar/305.png", 5},
      {R"({"itemid": 3009, "count": 10})", "楼晚晴碎片", "hero3/lady_9.jpg", 3, 10},
  };
  for (const auto& wanted : kCases) {
    SCOPED_TRACE(wanted.entry);
    const Items items = getRewardTable(Json::parse(wanted.entry));
    // Stops the test here if nothing was read, because front() of an empty list is undefined.
    ASSERT_EQ(items.size(), 1u);
    const ItemView view = getItemInfo(items.front());
    EXPECT_EQ(view.name, wanted.name);
    EXPECT_EQ(view.picture, wanted.picture);
    EXPECT_EQ(view.quality, wanted.quality);
    EXPECT_EQ(view.count, wanted.count);
    // Written out and read again, the entry must still mean the same thing.
    EXPECT_EQ(getItemInfo(getRewardTable(rewardList(items)).front()).name, wanted.name);
  }
}

TEST_F(ItemsTest, ACitySkinIsShownAsTheCastleUntilItsCellShowsAnother) {
  const NodePtr held = layouts::make("item_cell");
  const Widget cell(held), icon = cell["icon"];
  drawItem(cell, {CITY_SKIN, 10});
  // The castle is hung into the icon as a child. A cell used again for another item has to remove
  // it, or the castle would cover the new picture.
  ASSERT_EQ(icon.node()->children().size(), 1u);
  drawItem(cell, {GOLD, 5});
  EXPECT_TRUE(icon.node()->children().empty());

  std::string grown;
  // Collects the last character of each look's name. The pairs mark the limits of the steps: 0 to
  // 7, 8 to 14, 15 to 19, 20 to 30, 31 to 35, and 36 begins the sixth.
  for (const int level : {0, 7, 8, 14, 15, 19, 20, 30, 31, 35, 36}) grown += castleLook(level, 2)->movement().back();
  EXPECT_EQ(grown, "11223344556");
  EXPECT_EQ(castleLook(1, 0)->movement(), "city_wei_lv1");
}

TEST_F(ItemsTest, RewardTextsKeepWhatIsKnown) {
  // Each part reads "id|count". Zero counts and unknown ids are left out, 1.6 is rounded to 2, and
  // 12000 is shortened to 12K. In the broken list just "3|2|9" can be used, and its third number
  // is ignored.
  const std::pair<const char*, const char*> kCases[] = {
      {"", ""},
      {"1|1000,10|50", "银币x1000 元宝x50"},
      {"1|0,2|100", "木材x100"},
      {"1|12000", "银币x12K"},
      {"2|1.6", "木材x2"},
      {"100|125,100|99999,200|2000001,700|7", "破军戟x1 林破云x1"},     // only rows that there are
      {",|,x|y,1,555555|3,3|2|9", "粮草x2"},                 // broken by hand
      {"999999|0", ""},
  };
  for (const auto& [text, wanted] : kCases) EXPECT_EQ(getRewardStr(text, " "), wanted) << text;
  // Reading keeps the row; it is the text above that drops it.
  EXPECT_EQ(getRewardTable("999999|0").size(), 1u);
  // Unlike getRewardStr, this one names an amount of zero too.
  EXPECT_EQ(getRewardStrByArr(getRewardTable(Json::parse(R"([{"itemid": 12, "count": {"h_id": 2000001, "exp": 300}}, {"itemid": 1, "count": 0}])"))),
            "林破云经验*300 银币*0");
  // Two numbers after the id are a range, written as (5-10). With equal ends, as in "2|10|10", it
  // shrinks to the one number.
  EXPECT_EQ(plain(getItemRTElist("1|5|10,19|2,555555|3,2|10|10,", 25)), "银币x(5-10)  洗炼次数x2  木材x10");
}

TEST_F(ItemsTest, CostsTellWhatIsShort) {
  PropertyInfo::setResInfoByType(SILVER, 500);
  Uinfo::setGold(20, Uinfo::Add);
  const Runs cost = costRuns(getRewardTable("1|1000"));
  EXPECT_EQ(plain(cost), "1000/500");
  EXPECT_EQ(cost.back().color, DarkWindowTxtColor::RED);
  EXPECT_EQ(costRuns(gold(20)).back().color, DarkWindowTxtColor::GREEN);
  // The 20 gold are just enough, and 501 is the first amount above the 500 silver held. The 600
  // after it is short as well but not reported. Exactly 500 is not short.
  EXPECT_EQ(firstShort(getRewardTable("10|20,1|501,1|600"))->count, 501);
  EXPECT_FALSE(firstShort(getRewardTable("10|20,1|500")));
  EXPECT_EQ(plain(costRuns({{SILVER, kNothingMore}})), "--/--");
}

TEST_F(ItemsTest, TheRewardWindowExplainsItsItemsAndEndsOnce) {
  int ended = 0;
  // The callback counts its calls, as closing by the button must report the end once and not
  // again.
  showDialog("RewardWindow", "10|5,1|20000", true, [&] { ++ended; });
  EXPECT_TRUE(says("x20K"));
  tap("item_cell");
  pass(0.2);
  EXPECT_TRUE(says("民居缴纳的税银"));
  tap("btn_ok");                                           // the touch that closes the tip works the button as well
  EXPECT_EQ(ended, 1);
  EXPECT_FALSE(isShow("RewardWindow"));
  EXPECT_EQ(shownTexts(), "");
}

TEST_F(ItemsTest, TheTipOfABookTellsWhatItDoes) {
  // The abilities are part of this one book, so the tip must read them from the entry itself and
  // not by the id alone.
  showDialog("RewardWindow", Json::parse(R"([{"itemid": 700, "count": {"mb_id": 502, "main_ability_id": 1, "main_ability_quality": 5,
      "extra": [{"extra_ability_id": 301, "extra_ability_quality": 5}]}}])"));
  tap("item_cell");
  pass(0.1);
  EXPECT_TRUE(says("【基础】攻击+300"));
  EXPECT_TRUE(says("【征粮】"));
}

TEST_F(ItemsTest, ATipGivesWayToTheNextAndLeavesWithItsScreen) {
  showDialog("RewardWindow", "10|5,1|20000");
  const Widget cell = part("item_cell");
  std::string gone;
  // Each tip brings a callback that runs when another takes its place: the second tip sets off
  // "a". The three with unknown ids show nothing and so replace nothing. When the screen closes,
  // the tip goes with it, and "b" is not called.
  InfoTip::showItem(GOLD, cell, [&] { gone += "a"; });
  InfoTip::showCommonItem({LADY_CARD, 12}, cell, [&] { gone += "b"; });
  for (const int kind : {EQUIPMENT, HERO_CARD, LADY_CARD}) InfoTip::showCommonItem({kind, 99999}, cell);         // nobody knows them
  EXPECT_EQ(gone, "a");
  EXPECT_TRUE(says("额外加强：裴照夜"));
  DialogManager.closeAllDialog();
  EXPECT_EQ(shownTexts(), "");
  EXPECT_EQ(gone, "a");
}

TEST_F(ItemsTest, ThreeTextsStandSideBySide) {
  showDialog("RewardWindow", "10|5,1|20000");
  const Widget cell = part("item_cell");
  bool isGone = false;
  // The middle text has five lines, and the height must follow it although its neighbours have
  // one.
  InfoTip2::showTip_RTE({runs("a"), runs("b\nb\nb\nb\nb"), runs("c")}, cell);
  pass(0.3);
  const Widget tip = part("info_tip_2");
  EXPECT_EQ(tip.size().width, 710);
  EXPECT_GT(tip.size().height, 100) << "as high as the longest text";
  EXPECT_EQ(tip.place().x, 30);
  // One text after three: the second box must be gone. The callback then runs when a tip of the
  // other sort is shown, so the two sorts replace each other.
  InfoTip2::showTip_RTE({runs("a")}, cell, [&] { isGone = true; });
  EXPECT_FALSE(part("tip_2"));
  InfoTip::showItem(GOLD, cell);
  EXPECT_TRUE(isGone);
  EXPECT_FALSE(part("info_tip_2"));
}

TEST_F(ItemsTest, AHarvestFliesIntoTheBagAndIsToldOnce) {
  showDialog("showGetManyItem", "6001|12,6002|8,6003|5,6004|3,6005|2,6006|1,6007|4");
  // Two taps in a row must not start the flight twice. The first and the last place of each gain
  // in the texts are compared below to prove that it is told once.
  tap("showGetManyItem");
  tap("showGetManyItem");
  pass(1);
  EXPECT_FALSE(isShow("showGetManyItem"));
  const std::string texts = shownTexts();
  for (const char* gain : {"获得：蚕丝*12", "获得：玄龟甲*4"}) {
    EXPECT_NE(texts.find(gain), std::string::npos) << texts;
    EXPECT_EQ(texts.find(gain), texts.rfind(gain));
  }
}

TEST_F(ItemsTest, OneAfterTheOtherIsShownAndFliesOff) {
  // The second thing waits until the first has left: at 1.7 seconds the window is gone and its
  // icon is flying, at 2.6 the next one is shown.
  UICommon::showItemClaimOneByOne(getRewardTable("402|1,10|5"));
  pass(0.1);
  EXPECT_TRUE(says("您获得了 聂无双-赤焰"));
  pass(1.6);                                               // it leaves by itself
  EXPECT_FALSE(isShow("when_getNewToys"));
  EXPECT_EQ(flying(), 1);
  pass(0.9);
  EXPECT_TRUE(says("您获得了 元宝"));
  tap("root");                                             // or at a touch
  pass(2);
  EXPECT_EQ(flying(), 0);
  EXPECT_EQ(shownTexts(), "");
}

TEST_F(ItemsTest, ABundleFliesOffFromItsCells) {
  bool went = false;
  showDialog("when_getNewToys2", "402|1,10|5,1|20", 2, true, true, [&] { went = true; });
  tap("btn_confirm");
  // The callback runs with the tap itself, while the three icons, one for each item, are still on
  // their way.
  EXPECT_TRUE(went);
  EXPECT_EQ(flying(), 3);
  EXPECT_FALSE(isShow("when_getNewToys2"));
}

TEST_F(ItemsTest, TheChooserUsesWhatThereIsAndBuysTheRest) {
  std::string done;
  // The slots count from one, so slot 2 is 11001. For 11003 the 2 is the number of free uses left,
  // and the 7 is handed to use as its last argument. One use of 11002 takes three pieces. Five
  // items are given, but the window has no fifth picture.
  const ItemChoice choice{.items = {11000, 11001, 11002, 11003, 11004},
                          .title = "迁城准备",
                          .use = [&](int slot, int item, int free) { done += fmt::format("use {} {} {};", slot, item, free); },
                          .free = {{11003, {2, 7}}},
                          .costs = {{11002, 3}}};
  changing(InfoType::ITEM).set("11001", 1);
  changing(InfoType::ITEM).set("11002", 1);
  Uinfo::setGold(1000, Uinfo::Add);
  ItemSelect::show(session(), choice);
  pass(0.1);
  EXPECT_FALSE(part("img_5"));
  tap("img_2");
  tap("btn_use");
  ItemSelect::show(session(), choice);
  tap("img_4");
  EXPECT_EQ(text("lbl_useInfo"), "剩余免费次数:2");
  tap("btn_use");
  // The 11001 he holds is used with a 0 for free. Of 11003 nothing was put into the bag here; its
  // free use passes the 7.
  EXPECT_EQ(done, "use 2 11001 0;use 4 11003 7;");

  ItemSelect::show(session(), choice);                     // one of three: the other two are bought
  tap("img_3");
  tap("btn_buy");
  EXPECT_TRUE(says("是否用400元宝购买2个[定点迁城令]并使用?"));
  // Declining leads back to the chooser, which must stay open for another try.
  tap("btn_no");
  EXPECT_TRUE(isShow("ItemSelect"));
  // The third field is what the server took, so 1000 gold become 600. Buying is followed by the
  // use at once, without a further tap.
  answer("buyGoldShopSellsByCount", Json::array({1, "", 400}));
  tap("btn_buy");
  tap("btn_yes");
  pass(0.2);
  EXPECT_EQ(sent("buyGoldShopSellsByCount"), Json::array({11002, 2}));
  EXPECT_EQ(done, "use 2 11001 0;use 4 11003 7;use 3 11002 0;");
  EXPECT_EQ(getItemNum(GOLD), 600);
  EXPECT_FALSE(isShow("ItemSelect"));

  Uinfo::setGold(600, Uinfo::Cost);                        // too little gold: the shop learns what it was for
  ItemSelect::show(session(), {.items = {11002}, .costs = {{11002, 3}}, .source = {.screen = UI_TYPE::WORLD, .way = WAY_TYPE::BUY_LONG_WARP_ITEM}});
  tap("btn_buy");
  tap("btn_yes");
  EXPECT_FALSE(isShow("ItemSelect"));
  EXPECT_TRUE(sent("getPayNavigationId").el(1).text().ends_with("--定点迁城令"));
}

TEST_F(ItemsTest, TheShopSellsOneForGold) {
  enterCity();
  // The price comes from the shop's table. Asking that it be above zero keeps the test from
  // passing when no row is found and nothing is paid.
  const int64_t held = getItemNum(13001), had = getItemNum(GOLD), price = ConfigData::find("shop", 13001, 1)["price"].whole();
  spend(session(), {.cost = gold(price)}, purchase(13001));
  pass(0.3);
  EXPECT_EQ(getItemNum(13001), held + 1);
  EXPECT_TRUE(price > 0 && getItemNum(GOLD) == had - price);
}

}  // namespace
