// The hall of worthies against the local game: who stands where, captives, and choosing heroes for an attack.
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/session.h"
#include "game/core/time_text.h"
#include "game/heroes/attack.h"
#include "game/heroes/duty.h"
#include "game/items/items.h"
#include "game/player/hero_growth.h"
#include "game/player/hero_operate.h"
#include "game/player/own_growth.h"
#include "tests/stage.h"

namespace {

// Drives the HeroStore window and compares what it shows with the heroes as HeroOperate holds
// them. The fixture reads the list back from the screen: places() gathers the cells, placeOf()
// finds a hero among them by name, and sortBy() checks an order. The tests open the hall by
// itself, from a free place of the team, or for an attack, and each way gives a tap on a hero its
// own outcome.
constexpr int kOrders = 11017;

class Hall : public Stage {
 protected:
  std::vector<Widget> places() const {                     // from above, with those where nobody serves
    std::vector<Widget> all;
    // The loop ends at the first row that has no cell, so the number of rows need not be known.
    // Columns that are absent or hidden are left out, but a shown place without a hero counts.
    for (int row = 1; const Widget cells = cell("list", row); ++row)
      for (const char* column : {"hero_1", "hero_2", "hero_3", "hero_4"})
        if (cells.has(column) && cells[column].shown()) all.push_back(cells[column]);
    return all;
  }
  Widget placeOf(int hero) const {
    const std::vector<Widget> all = places();
    // Compared by the end of the text, because something may stand before the name. If nobody
    // matches, an empty Widget comes back, which tests as false.
    const auto found = std::ranges::find_if(all, [&](const Widget& each) { return each["name"].text().ends_with(ConfigData::getHeroName(hero)); });
    return found == all.end() ? Widget() : *found;
  }
  // The line of the menu, and the value that leads then, of all who are free.
  void sortBy(int line, int64_t (*value)(const Hero&)) {
    tap("btn_sort");
    pass(0.2);
    tap(cell("lines", line));
    pass(0.2);
    EXPECT_FALSE(isShow("Menu"));
    const std::vector<int> free = HeroOperate::ids(Duty::Free);
    std::vector<int64_t> values;
    // The values are gathered in the order of the screen, and only for the free; captives and
    // those who serve don't disturb it. The size is checked as well, since a list that lacks a
    // hero could still be sorted.
    for (const Widget& place : places())
      for (const int hero : free)
        if (place["name"].text().ends_with(ConfigData::getHeroName(hero))) values.push_back(value(HeroOperate::getHeroByHid(hero)));
    EXPECT_EQ(values.size(), free.size());
    // Equal neighbours pass: 60, 60, 45 is in order, 45, 60 is not.
    EXPECT_TRUE(std::ranges::is_sorted(values, std::greater())) << line;
  }
};

TEST_F(Hall, ListsHeroesInTheOrderThatHeTakes) {
  enterCity();
  showDialog("HeroStore");
  pass(0.5);
  sortBy(3, [](const Hero& hero) -> int64_t { return hero.level(); });
  EXPECT_EQ(text("lbl_sort"), "等级优先");
  sortBy(2, [](const Hero& hero) { return ConfigData::std_getHeroInc(hero.row).base; });
  sortBy(1, [](const Hero& hero) -> int64_t { return hero.quality(); });
  tap("btn_inc");
  pass(0.1);
  EXPECT_TRUE(places().front()["pnl_inc"].shown());
}

TEST_F(Hall, ACaptiveJoinsForWhatHeAsks) {
  constexpr int kGreat = 1000101, kOther = 1000202;        // the first asks for a higher office, or twice as much
  enterCity();
  showDialog("HeroStore");
  pass(0.5);
  const int64_t orders = getItemNum(kOrders);
  tap(cell("list", 2)["btn_employ"]);
  pass(0.3);
  EXPECT_TRUE(says("你若能拿出将令x15"));
  tap("btn_close");
  pass(0.3);
  // Closing the talk is no agreement: he hasn't joined, and the count of orders taken above still
  // holds for the next captive.
  EXPECT_FALSE(HeroOperate::getHeroByHid(kOther));

  tap(cell("list", 1)["btn_employ"]);
  pass(0.3);
  EXPECT_TRUE(says("双倍的诚意：将令x20"));
  tap("btn_ok");
  pass(0.6);
  EXPECT_TRUE(says("招募新的武将:"));
  EXPECT_EQ(getItemNum(kOrders), orders - 20);
  EXPECT_EQ(HeroOperate::getHeroByHid(kGreat).level(), 60);
  EXPECT_TRUE(placeOf(kGreat)["new"].shown());
  EXPECT_TRUE(placeOf(kGreat)["chosen"].shown());
}

TEST_F(Hall, TellsOfTheNextCaptiveAndLeadsToHim) {
  enterCity();
  showDialog("HeroStore");
  pass(130);                                               // one of the two has fled
  // The hall is closed here so that finding it open at the end can only be the work of btn_ok.
  DialogManager.closeAllDialog();
  pass(70);
  ASSERT_TRUE(isShow("GeneralTalk"));
  EXPECT_TRUE(says("已被押赴聚贤馆"));
  tap("btn_ok");
  pass(1);
  EXPECT_TRUE(isShow("HeroStore"));
}

TEST_F(Hall, AFreePlaceOfTheTeamIsFilledThere) {
  logIn("beginner");
  enterCity();
  const int free = HeroOperate::ids(Duty::Free).front();
  showDialog("HeroModNext");
  pass(0.5);
  tap(part("hero_3")["pnl_empty"]);
  pass(0.5);
  ASSERT_TRUE(isShow("HeroStore"));
  tap(placeOf(free));
  pass(0.6);
  tap("btn_enable");
  pass(0.6);
  EXPECT_EQ(HeroOperate::getHeroByHid(free).duty(), Duty::Army);
  EXPECT_TRUE(isShow("HeroStore"));
  EXPECT_EQ(places().size(), 4u);                          // nobody is left below them
}

TEST_F(Hall, CountsThePowerOfTheArmy) {
  logIn("beginner");
  enterCity();
  const auto power = [] {
    int64_t all = 0;
    // Reads the army anew at each call, so the second comparison already includes the hero who was
    // added.
    for (const int hero : HeroOperate::ids(Duty::Army)) all += ConfigData::getHeroForce(HeroOperate::getHeroByHid(hero).row);
    return countText(all);
  };
  showDialog("HeroStore");
  const std::string before = text("lbl_power");
  EXPECT_EQ(before, power());
  // Assigned past the window, without a tap: the open hall has to hear of the change by itself.
  assign(session(), HeroOperate::ids(Duty::Free).front(), Duty::Army, [] {});
  pass(3);
  EXPECT_EQ(text("lbl_power"), power());
  EXPECT_NE(text("lbl_power"), before);
}

TEST_F(Hall, SendsHeroesToTheArmyForAnAttack) {
  logIn("beginner");
  enterCity();
  const int free = HeroOperate::ids(Duty::Free).front();
  showDialog("HeroStore", Json(), AttackKind::Camp, "setBattleGeneral",
             Json::map({{"land", Json::map({{"land_type", 201}, {"castle_id", 1250250}})}}));
  pass(0.5);
  const std::vector<Widget> all = places();
  // Four places of the army and the one free hero below them make five.
  ASSERT_EQ(all.size(), 5u);                               // the army has four places
  tap(placeOf(free));
  pass(0.5);
  EXPECT_EQ(HeroOperate::getHeroByHid(free).duty(), Duty::Army);
  EXPECT_FALSE(isShow("HeroDetail"));
  // The first tap sent him off at once, without his detail window. The same tap on one who already
  // serves gets only a message.
  tap(placeOf(free));
  pass(0.5);
  EXPECT_TRUE(says("该武将已上阵"));
  tap("btn1");
  pass(0.3);
  takeLog();
  tap("btn_close");
  pass(0.3);
  EXPECT_EQ(opened(), "ModAtkCfg ");
}

}  // namespace
