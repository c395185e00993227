// Treasures of the season: the catalogue, and those that are broken up.
#include "game/items/treasures.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/items/gear.h"
#include "game/items/items.h"
#include "game/player/hero_operate.h"
#include "game/player/records.h"
#include "game/state/season.h"
#include "game/ui/lists.h"
#include "tests/stage.h"

namespace {

// Takes an account with season treasures through the bag, the decompose list, the catalogue, the
// season shop and the detail dialog. Most checks compare the player's data before and after an
// action, so counts are read before the first tap. inBag counts the treasures themselves, while
// usedCell is a separate record that has to move along with it. chosen turns the ticks of the
// decompose list into a string, which shows a whole selection in one comparison.
class TreasureTest : public Stage {
 protected:
  void SetUp() override {
    logIn("season");
    enterCity();
  }
  static int64_t inBag() { return Uinfo::getInfoFromLocal(InfoType::SEASONTREASURE).size(); }
  // One sign for each treasure held, from place 1 on: with eight of them, "-------x" means that
  // only the last is ticked. It needs a dialog open whose "list" has the ticks.
  std::string chosen() const {                             // of the list, its qualities in their order
    std::string all;
    int64_t place = 0;
    const Json treasures = Uinfo::getInfoFromLocal(InfoType::SEASONTREASURE);
    while (++place <= treasures.size()) all += cell("list", static_cast<int>(place))["tick"].shown() ? "x" : "-";
    return all;
  }
};

TEST_F(TreasureTest, TheAutomaticChoiceFollowsTheQualities) {
  showDialog("ModBag");
  tap("btn_treasure");
  pass(0.3);
  tap(part("btn_decompose")["btn"]);
  EXPECT_EQ(chosen(), "--------");
  tap(cell("list", 8));
  EXPECT_EQ(chosen(), "-------x");
  tap("btn_auto");
  // The automatic choice replaces the one made by hand, so the tick at place 8 is gone.
  EXPECT_EQ(chosen(), "xxx-----");
  // Both rounds tap the same two checks. Had closing kept them, the second round would switch them
  // back and btn_ok would end at "xxx-----" again.
  for (const char* leave : {"btn_close", "btn_ok"}) {      // only what is confirmed counts
    tap("btn_set");
    tap("check_3");
    tap("check_5");
    tap(leave);
    tap("btn_auto");
    EXPECT_EQ(chosen(), leave == std::string_view("btn_ok") ? "------xx" : "xxx-----");
  }
}

TEST_F(TreasureTest, BrokenOnesBecomeMaterial) {
  constexpr int kSand = 111;
  const int64_t before = inBag(), sand = getItemNum(kSand);
  // Places count in the list as it stands at the call, and close up once something is broken.
  // Without a selection no confirmation comes up, so btn_yes is tapped only when places are given.
  const auto breakUp = [this](std::initializer_list<int> places) {
    for (const int place : places) tap(cell("list", place));
    tap("btn_decompose");
    if (places.size()) tap("btn_yes");
    pass(0.3);
  };
  showDialog("SeasonTreasure_decompose");
  breakUp({});
  EXPECT_TRUE(says("请选择需要分解的宝物"));
  breakUp({1, 4});
  EXPECT_EQ(inBag(), before - 2);
  EXPECT_EQ(Uinfo::getInfoFromLocal(InfoType::CAP_SEASONTREASURE)["usedCell"].whole(), before - 2);
  EXPECT_EQ(getItemNum(kSand), sand + 3);
  // Six of the eight are left, and the selection has been emptied.
  EXPECT_EQ(chosen(), "------");

  answer("doSeasonTalismanDisassemble", refuse("宝物已锁定"));
  breakUp({2});
  EXPECT_TRUE(says("宝物已锁定"));
  // A refusal leaves the treasure and its tick where they were, so he can change the choice and go
  // on.
  EXPECT_EQ(chosen(), "-x----");
}

TEST_F(TreasureTest, TheCatalogueTellsWhatAKindCanBecome) {
  constexpr const char *kAlike = "赛季属性在所有赛季增益相同。", *kSecret = "可以激活宝物秘技";
  // One kind for each pair of texts: a bonus in one season with a secret, the same in all seasons
  // with a secret, and the same in all seasons without.
  const struct {
    int place;                                             // the highest quality comes first
    const char *name, *season, *secret;
  } kCases[] = {{3, "定风珠", "在第6赛季中会触发专属加成", kSecret}, {11, "夜明珠", kAlike, kSecret}, {18, "玄铁扇", kAlike, "不能激活宝物秘技"}};
  showDialog("SeasonTreasure_Preview");
  for (const auto& [place, name, season, secret] : kCases) {
    scrollTo(part("list"), place, 18);
    tap(cell("list", place));
    EXPECT_EQ(text("lbl_name"), name);
    EXPECT_TRUE(says(season));
    EXPECT_TRUE(says(secret));
    tap("shade");
    EXPECT_FALSE(isShow("SeasonTreasure_PreviewDetail"));
  }
}

TEST_F(TreasureTest, WhatASeasonIsAnnouncedWithStandsInItsShop) {
  for (int season = 1; season <= 6; ++season) {
    Json good;
    for (const Json& row : ConfigData::rows("state_jade_shop"))
      if (Item::of(row).id == TREASURE && row["limit2"].whole() == season) good = row;
    // In a treasure's row "count" is no amount but the id of its kind in season_talisman.
    const Json kind = ConfigData::find("season_talisman", good["count"].whole());
    EXPECT_EQ(tr(kind["name"].text()), BattleSeasonOperate::getSeasonTreasure(season));
    EXPECT_EQ(seasonAbility(kind)["season_require"].whole(), season);
  }
  const int64_t before = inBag();
  showDialog("BattleSeasonShop");
  pass(0.3);
  // Looks for the row by its name, as its place in the shop isn't fixed here; the search ends at
  // place 20 at the latest.
  int place = 1;
  while (place < 20 && cell("ListShopItem", place)["TxtItemName"].text() != "七星宝刀") ++place;
  tap(cell("ListShopItem", place)["BtnExchange"]);
  tap("btn_yes");
  pass(0.3);
  EXPECT_TRUE(says("七星宝刀"));
  EXPECT_EQ(inBag(), before + 1);
}

TEST_F(TreasureTest, ATreasureTakesThePlaceOfAnother) {
  const int hero = HeroOperate::ids(Duty::Army)[0];
  const int64_t used = inBag();
  const Gear before = wornBy(hero, 7);
  showDialog("ModBag");
  tap("btn_treasure");
  pass(0.3);
  tap(cell("list_treasure", 1));
  // Read now, because the dialog is closed by the time the name is needed.
  const std::string name = text("lbl_name");
  tap(cell("heroes", 1)["slot_7"]);
  EXPECT_TRUE(isShow("SeasonTreasureTip"));
  EXPECT_EQ(part("SeasonTreasure_tip")["lbl_name"].text(), before.name());
  EXPECT_EQ(text("btn_main"), "替换");
  // A second tap on the same slot takes the choice back, and the main button returns from
  // replacing to refining.
  tap(cell("heroes", 1)["slot_7"]);
  EXPECT_EQ(text("btn_main"), "精炼");
  // This slot offers plain equipping, and the comparison with a worn treasure goes away.
  tap(cell("heroes", 4)["slot_8"]);
  EXPECT_EQ(text("btn_main"), "装备");
  EXPECT_FALSE(isShow("SeasonTreasureTip"));
  tap(cell("heroes", 1)["slot_7"]);
  tap("btn_main");
  pass(0.5);
  EXPECT_TRUE(says(name + "已装备到"));
  EXPECT_EQ(wornBy(hero, 7).name(), name);
  // The count stays the same because the treasure taken off goes into the bag as the new one
  // leaves it.
  EXPECT_EQ(inBag(), used);
  EXPECT_EQ(Uinfo::getInfoFromLocal(InfoType::CAP_SEASONTREASURE)["usedCell"].whole(), used);
  EXPECT_FALSE(isShow("BagDetailSeasonTreasure"));
}

TEST_F(TreasureTest, OneIsSharedRefinedOrBrokenUp) {
  // Reads the first treasure anew at each call, so after the breaking up it shows the one that has
  // moved up.
  const auto show = [this] { showDialog("BagDetailSeasonTreasure", Uinfo::getInfoFromLocal(InfoType::SEASONTREASURE).el(1)); };
  const int64_t used = inBag(), gold = getItemNum(GOLD);
  show();
  // Three shares are free: the first leaves 2, the second 1, the third none. The fourth tap only
  // asks, and the gold goes after btn_yes, so the total falls by 20 in all.
  for (const char* words : {"今日剩余2次", "今日剩余1次", "今日免费分享次数已用完", "是否花费20元宝分享"}) {
    tap("btn_share");
    pass(0.3);
    EXPECT_TRUE(says(words));
  }
  tap("btn_yes");
  pass(0.3);
  EXPECT_EQ(getItemNum(GOLD), gold - 20);
  tap("btn_decompose");
  tap("btn_yes");
  // The dialog closes at once, before the wait in which the bag gets smaller.
  EXPECT_FALSE(isShow("BagDetailSeasonTreasure"));
  pass(0.3);
  EXPECT_EQ(inBag(), used - 1);
  show();
  opened();
  show();
  // With no slot chosen the main button leads to refining.
  tap("btn_main");
  EXPECT_EQ(opened(), "ModWash ");
}

}  // namespace
