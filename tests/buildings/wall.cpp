// The wall against the local game: its guards, what they cost, and the order in which heroes defend the city.
#include "game/buildings/wall.h"

#include "engine/time.h"
#include "game/city/auto_helpers.h"
#include "game/config/ids.h"
#include "game/core/session.h"
#include "game/heroes/line_up.h"
#include "game/player/hero_operate.h"
#include "tests/stage.h"

namespace {

class WallTest : public Stage {
 protected:
  void openWall() {
    enterCity();
    showDialog("DefenseModNext");
    pass(0.2);
  }
  void answerYes() {
    tap("btn_yes");
    pass(0.3);
  }
};

TEST_F(WallTest, RecruitsAGuardOnceTheTimeIsCleared) {
  enterCity();
  AutoDefense.disableAuto();                               // or they would come by themselves
  openWall();
  const int64_t gold = getItemNum(GOLD), guards = Wall::guards().size();
  EXPECT_EQ(text("btn_employ"), "消除时间");
  Time::advance(60);
  tap("btn_employ");
  pass(0.2);
  EXPECT_TRUE(says("消耗12元宝,可立即清除招募CD"));                   // one for each two minutes of the 1415 seconds left
  answerYes();
  EXPECT_EQ(getItemNum(GOLD), gold - 12);
  EXPECT_EQ(Wall::guards().size(), guards + 1);
  EXPECT_EQ(Wall::wait(), 1800);
  int shown = 0;                                           // all who stand there, the new one too
  while (cell("list", shown + 1)["pnl_hero"].shown()) ++shown;
  EXPECT_EQ(shown, std::ssize(HeroOperate::ids(Duty::Wall)) + guards + 1);

  Time::advance(1800);                                     // it ends just now
  pass(1);
  EXPECT_EQ(text("btn_employ"), "立即招募");
  for (int64_t more = guards + 1; more < Wall::places(); ++more) {
    tap("btn_employ");
    pass(0.3);
    Time::advance(1800);
    pass(1);
  }
  EXPECT_EQ(Wall::guards().size(), Wall::places());
  EXPECT_FALSE(part("btn_employ").shown());
  EXPECT_EQ(getItemNum(GOLD), gold - 12);
}

TEST_F(WallTest, CuresAndTrainsGuards) {
  openWall();
  const int64_t silver = getItemNum(SILVER), gold = getItemNum(GOLD), heroes = std::ssize(HeroOperate::ids(Duty::Wall));
  const int learner = static_cast<int>(heroes) + 2, hurt = learner + 1;
  answer("cureWallHeros", refuse("银币不足"));
  tap(cell("list", hurt));
  pass(0.2);
  EXPECT_TRUE(says("消耗21000银币补满该城防军兵力"));
  answerYes();
  EXPECT_EQ(getItemNum(SILVER), silver);                   // refused: nothing is paid
  hostOf(Host::Info).closeAllDialog();

  tap(cell("list", learner));
  pass(0.2);
  EXPECT_TRUE(says("消耗60元宝训练该城防军"));
  tap("CheckBox_close");                                   // from now on without a question
  answerYes();
  EXPECT_EQ(getItemNum(GOLD), gold - 60);
  EXPECT_EQ(Wall::guards().el(2)["h_lv"].whole(), 88);
  tap(cell("list", learner));                              // he has learned all that he can here
  pass(0.3);
  EXPECT_EQ(times("trainingWallHero"), 1);
  tap(cell("list", hurt));
  pass(0.3);
  EXPECT_EQ(times("cureWallHeros"), 2);
}

TEST_F(WallTest, RefillsHeroesForGold) {
  openWall();
  const int64_t gold = getItemNum(GOLD);
  const std::vector<int> heroes = HeroOperate::ids(Duty::Wall);
  const auto hurt = std::ranges::find_if(heroes, [](int id) {
    const Hero hero = HeroOperate::getHeroByHid(id);
    return hero.row["defend_info"]["blood"].whole() < hero.maxSoldiers();
  });
  ASSERT_NE(hurt, heroes.end());
  const int place = static_cast<int>(hurt - heroes.begin()) + 1;
  tap(cell("list", place));
  pass(0.2);
  answerYes();
  EXPECT_EQ(getItemNum(GOLD), gold - 20);
  tap(cell("list", place));
  pass(0.3);
  EXPECT_EQ(times("addHeroWallDefendSoldierByGold"), 1);
}

TEST_F(WallTest, CallsForGuards) {
  logIn("beginner");
  enterCity();
  pass(1.5);
  EXPECT_TRUE(says("补充城防"));
  ask(session(), Request("employWallHero").store(Wall::take));
  pass(1.5);
  EXPECT_FALSE(says("补充城防"));
}

TEST_F(WallTest, HeroesDefendInOrder) {
  enterCity();
  const struct {
    const char* why;
    std::vector<int> places;                               // that the heroes 2000304, 305, 306 and so on name
    std::string order;
  } kCases[] = {{"as they say", {2, 1}, "2000305,2000304"},
                {"the first free place", {0, 1, 2, 4}, "2000305,2000306,2000304,2000307"},
                {"the first who names it keeps it", {2, 2, 7}, "2000305,2000304,2000306"},
                {"without a gap", {3, 1}, "2000305,2000304"}};
  for (const auto& [why, places, order] : kCases) {
    SCOPED_TRACE(why);
    Json heroes = Json::array();
    for (size_t i = 0; i < places.size(); ++i)
      heroes.add(Json::map({{"h_id", 2000304 + i}, {"h_qua", 5}, {"h_lv", 50 - i}, {"h_military", 1}, {"enable", 1}, {"in_defend", places[i]}}));
    HeroOperate::setHeroInfo(Duty::Army, heroes);
    answer("setDefendSequence", ok());
    showDialog("ChgHeroDefSetting");
    tap("btn_cfm");
    pass(0.2);
    EXPECT_EQ(sent("setDefendSequence").el(1).text(), order);
    EXPECT_FALSE(isShow("ChgHeroDefSetting"));
  }
  EXPECT_EQ(defenceOrder({{0, 1}, {7, 2}}).text(), "0,7");   // whatever the server calls them
  showDialog("ChgHeroDefSetting");
  tap(cell("list", 2)["btn_up"]);
  answer("setDefendSequence", refuse("武将出征中"));
  tap("btn_cfm");
  pass(0.2);
  hostOf(Host::Info).closeAllDialog();
  EXPECT_EQ(sent("setDefendSequence").el(1).text(), "2000304,2000305");
  EXPECT_TRUE(isShow("ChgHeroDefSetting"));
  EXPECT_EQ(HeroOperate::getHeroByHid(2000305).row["in_defend"].whole(), 1);
}

}  // namespace
