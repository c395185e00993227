// The looks of the castle, chosen against the local game.
#include "game/shell/game_ui.h"
#include "game/ui/lists.h"
#include "tests/stage.h"

namespace {

TEST_F(Stage, CastleSkinsAreChosen) {
  showDialog("setCitySkin");
  EXPECT_TRUE(part("pnl_top")["lbl_name"].text() == "金碧辉煌" && text("btn_buy") == "使用中");
  // The cells share one name, so the wanted one is called "next" while it is tapped and gets its
  // name back afterwards. Without that a second choose() would find two of them. Places count from
  // 0 here.
  const auto choose = [this](size_t place) {
    const Widget cell(part("list").node()->inside().children().at(place));
    cell.touchArea();
    cell.node()->setName("next");
    tap("next");
    cell.node()->setName("city_skin_item");
  };
  choose(0);
  EXPECT_EQ(text("btn_buy"), "使用");
  tap("btn_buy");
  pass(0.2);
  EXPECT_EQ(sent("setCitySkin"), Json::array({1}));
  EXPECT_EQ(text("btn_buy"), "使用中");
  choose(2);
  EXPECT_EQ(text("btn_buy"), "使用");                        // no longer
  // A refused choice changes nothing: the reason is told and the button still offers the skin.
  answer("setCitySkin", refuse("尚未拥有"));
  tap("btn_buy");
  pass(0.2);
  EXPECT_TRUE(says("尚未拥有"));
  EXPECT_EQ(text("btn_buy"), "使用");
  // Clears the notice away before the next tap.
  hostOf(Host::Info).closeAllDialog();

  tap("btn_flag");                                         // none outside of the new imperial city
  pass(0.1);
  EXPECT_FALSE(part("btn_buy"));
}

TEST_F(Stage, CastleSkinsAreBoughtInTheShop) {
  enterCity();
  // Looks the skin up by its name, with places counted from 1, and stops at the first missing
  // cell. It has to be scrolled into view before it can be tapped. After the purchase the search
  // runs anew, so the place needn't be the same.
  const auto open = [this] {
    showDialog("setCitySkin");
    pass(0.3);
    int place = 1;
    while (cell("list", place) && cell("list", place)["lbl_name"].text() != "冰雪王城") ++place;
    scrollTo(part("list"), place, 6);
    pass(0.1);
    tap(cell("list", place));
  };
  open();
  EXPECT_EQ(text("btn_buy"), "现在购买");
  tap("btn_buy");
  pass(1);
  int place = 1;
  while (cell("lv_list", place) && cell("lv_list", place)["lbl_title"].text() != "冰雪王城，武将更强") ++place;
  // Stops the test here if the goods aren't found, since the taps below need the cell. The shown
  // texts tell what was there instead.
  ASSERT_TRUE(cell("lv_list", place)) << shownTexts();
  tap(cell("lv_list", place)["btn_buy"]);
  tap("btn_yes");
  pass(0.5);
  EXPECT_TRUE(says("获得城池皮肤:冰雪王城") && says("点自己的城"));
  DialogManager.closeAllDialog();
  // The second half runs over the map, where the skin just bought is put on.
  GameUI::switchUI("MapModNext");
  pass(1);
  open();
  tap("btn_buy");
  pass(0.5);
  EXPECT_EQ(text("btn_buy"), "使用中");                       // the map below shows it as well
}

TEST_F(Stage, SeasonFlagsAreTakenDown) {
  logIn("season");
  enterCity();
  showDialog("setCitySkin");
  tap("btn_flag");
  pass(0.1);
  EXPECT_EQ(text("btn_buy"), "卸下");
  tap("btn_buy");
  pass(0.2);
  // 0 takes the flag down. The button then offers it again, so it is still his.
  EXPECT_EQ(sent("setNewInnerFlag"), Json::array({0}));
  EXPECT_EQ(text("btn_buy"), "使用");
}

}  // namespace
