// The heroes on duty: their cards, soldiers for them, and what opens more places.
#include "engine/ui/layout.h"
#include "game/config/ids.h"
#include "game/heroes/hero_card.h"
#include "game/net/ask.h"
#include "game/player/hero_operate.h"
#include "game/player/kept.h"
#include "game/player/soldier_operate.h"
#include "tests/stage.h"

namespace {

class HeroTeam : public Stage {
 protected:
  // The stage is taken to be logged in as rich already, so the login is done just for another
  // account. The second at the end lets the dialog open and fill its cards.
  void openTeam(const std::string& account = "rich") {
    if (account != "rich") logIn(account);
    enterCity();
    showDialog("HeroModNext");
    pass(1);
  }
};

TEST_F(HeroTeam, FillsHeroesWithTheSoldiersOfTheCity) {
  openTeam("beginner");
  EXPECT_FALSE(part("hero_1")["btn_fill"].shown());
  EXPECT_TRUE(says("空闲武将位"));                              // the third of his three places
  EXPECT_TRUE(says("研究科技："));
  // The counts are worked out before the tap, since the tap changes them.
  const Hero hurt = HeroOperate::getHeroByHid(25);
  const int64_t missing = hurt.maxSoldiers() - hurt.soldiers(), before = SoldierOperate::getSoldierNum(hurt.troop());
  // With nobody missing, the checks below would hold even if the button did nothing.
  ASSERT_GT(missing, 0);
  tap(part("hero_2")["btn_fill"]);
  pass(0.3);
  EXPECT_EQ(SoldierOperate::getSoldierNum(hurt.troop()), before - missing);
  EXPECT_EQ(HeroOperate::getHeroByHid(25).soldiers(), hurt.maxSoldiers());
  EXPECT_EQ(part("hero_2")["status"].text(), "兵力已满");
}

TEST_F(HeroTeam, NothingIsSpentWhenTheServerRefuses) {
  openTeam("beginner");
  const Hero hurt = HeroOperate::getHeroByHid(25);
  const int64_t before = SoldierOperate::getSoldierNum(hurt.troop());
  // The refusal stays in force for both rounds of the loop.
  answer("addHeroSoldier", refuse("兵营忙碌"));
  for (int time = 1; time <= 2; ++time) {                  // it can be tried again
    tap(part("hero_2")["btn_fill"]);
    pass(0.3);
    EXPECT_TRUE(says("兵营忙碌"));
    EXPECT_EQ(times("addHeroSoldier"), time);
    // The message of the first round must go, or says() would find it in the second whatever came
    // then.
    hostOf(Host::Info).closeAllDialog();
  }
  // The client must not move soldiers on its own before the server has agreed.
  EXPECT_EQ(HeroOperate::getHeroByHid(25).soldiers(), hurt.soldiers());
  EXPECT_EQ(SoldierOperate::getSoldierNum(hurt.troop()), before);
}

TEST_F(HeroTeam, TheServerFillsThemByItselfWhenAsked) {
  bool tells = false;
  // tells is held by reference, so setting it later changes what the next request gets: first a
  // refusal, then giveSoldiers 0, which is shown as switched off.
  answer("getUserFuncInfo", [&](const Json&) { return tells ? Json::parse(R"([1, {"giveSoldiers": 0}])") : refuse("兵营忙碌"); });
  openTeam("beginner");
  EXPECT_FALSE(part("lbl_refill"));
  tells = true;
  // The dialog has to open anew to learn the setting.
  DialogManager.closeAllDialog();
  showDialog("HeroModNext");
  pass(0.5);
  EXPECT_EQ(text("lbl_refill"), "自动补兵(已关闭)");
  tap("btn_refill");
  pass(0.5);
  EXPECT_EQ(sent("openAutoGiveSoldier"), Json::array({1}));
  EXPECT_EQ(text("lbl_refill"), "自动补兵(已开启)");
  // Nobody pressed btn_fill here: switching on has filled the hero.
  EXPECT_EQ(part("hero_2")["status"].text(), "兵力已满");
  tap("btn_refill");
  pass(0.5);
  EXPECT_EQ(text("lbl_refill"), "自动补兵(已关闭)");
}

TEST_F(HeroTeam, CardsSayHowAHeroIs) {
  enterCity();
  // 995 of 1000 passes for full, 500 does not. A hero with enable 21 takes his numbers from
  // defend_info, and while he is short of soldiers the count tells why he waits instead.
  const struct {
    const char *why, *hero, *status, *count;
    bool canFill;
  } kCases[] = {
      {"full", R"({"h_blood": 1000, "h_blood_max": 1000})", "兵力已满", "1000/1000", false},
      {"nearly full", R"({"h_blood": 995, "h_blood_max": 1000})", "兵力已满", "995/1000", false},
      {"hurt", R"({"h_blood": 500, "h_blood_max": 1000})", "", "500/1000", true},
      {"marching", R"({"h_blood": 500, "h_blood_max": 1000, "in_attack": 1})", "武将出征中", "500/1000", false},
      {"a full guard", R"({"enable": 21, "h_blood_max": 1000, "defend_info": {"blood": 1000}})", "守城戒备", "1000/1000", false},
      {"a guard without food", R"({"enable": 21, "h_blood_max": 1000, "defend_info": {"blood": 10, "blood_food_cost": 99999999}})", "", "粮草不足",
       true},
      {"a guard who waits", R"({"enable": 21, "h_blood_max": 1000, "defend_info": {"blood": 10}})", "", "等待补兵", true},
  };
  const NodePtr node = layouts::make("hero_item_n");
  running.scene()->add(node);
  Scope shown;
  HeroCard card(shown, Widget(node), Duty::Army, [] {});
  // One card shows the rows in turn, so what a row leaves behind must be overwritten: marching has
  // to hide the button that hurt has just shown.
  for (const auto& row : kCases) {
    SCOPED_TRACE(row.why);
    Json hero = Json::parse(row.hero);
    hero.set("h_id", 2000304), hero.set("h_qua", 6), hero.set("h_military", 1);
    card.show(Hero{hero});
    EXPECT_EQ(Widget(node)["status"].text(), row.status);
    EXPECT_EQ(Widget(node)["count"].text(), row.count);
    EXPECT_EQ(Widget(node)["btn_fill"].shown(), row.canFill);
  }
  // The node leaves the running scene before card and shown go out of scope.
  node->remove();
}

}  // namespace
