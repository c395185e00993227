// The arena, played against the local game: rivals, line-ups, duels and their reports.
#include "engine/time.h"
#include "game/config/ids.h"
#include "game/items/items.h"
#include "game/player/hero_growth.h"
#include "game/player/hero_operate.h"
#include "tests/stage.h"

namespace {

using Ids = std::vector<int>;

class Arena : public Stage {
 protected:
  void enter() {
    enterCity();
    showDialog("BattleArenaMain");
    pass(0.2);
  }
  void drag(const Widget& from, const Widget& to) {
    const auto middle = [](const Widget& widget) { return widget.node()->toWorld({widget.size().width / 2, widget.size().height / 2}); };
    running.touches.press(1, middle(from));
    pass(0.6);
    running.touches.move(1, middle(to));
    pass(0.1);
    running.touches.lift(1);
    pass(0.1);
  }
};

TEST_F(Arena, ANewDayBringsRivalsWhoStandNearHim) {
  constexpr int kNear = 6;
  enter();
  const int64_t before = std::stoll(text("lbl_rank"));
  DialogManager.closeAllDialog();
  asPlayer([](const server::Player& player) {              // all others pass him
    player.everybody->change("arenaLadder", [&](Json& ladder) {
      Json all = Json::array();
      for (const Json& uid : ladder)
        if (uid.whole() != player.uid) all.add(uid);
      all.add(player.uid);
      ladder = all;
    });
  });
  Time::advance(86400);
  pass(1);
  showDialog("BattleArenaMain");
  pass(0.2);
  const int64_t rank = std::stoll(text("lbl_rank"));
  EXPECT_GT(rank, before + 2 * kNear);
  EXPECT_GE(std::stoll(cell("list_players", 1)["rank"].text()), rank - kNear);
}

TEST_F(Arena, AVictoryBringsTheRivalsPlaceNewRivalsAndAReport) {
  enter();
  EXPECT_EQ(text("lbl_rank"), "12");
  EXPECT_EQ(text("lbl_lasttime"), " 5/10");
  const int64_t silver = getItemNum(SILVER), rank = std::stoll(cell("list_players", 1)["rank"].text());
  tap(cell("list_players", 1)["btn_challenge"]);
  pass(0.2);
  tap("btn_challenge");
  pass(0.3);
  EXPECT_EQ(sent("savePersonalArenaHeroSeq"), Json());     // nothing has changed
  EXPECT_EQ(sent("doPersonalArenaAtk").el(2).whole(), rank);
  ASSERT_TRUE(isShow("BattleBefore")) << shownTexts();
  tap("btn_go");
  pass(4);
  tap("btn_quick");
  pass(1);
  EXPECT_TRUE(says("竞技场赢得胜利"));
  EXPECT_GT(getItemNum(SILVER), silver);
  hostOf(Host::Info).closeAllDialog();
  tap("lbl_close_tip");
  pass(0.5);
  EXPECT_EQ(text("lbl_rank"), std::to_string(rank));
  EXPECT_EQ(text("lbl_lasttime"), " 4/10");
  EXPECT_TRUE(says("(04:5"));
  EXPECT_EQ(times("refreshPersonalArenaTarget"), 1);

  tap(cell("list_players", 1)["btn_challenge"]);           // he must rest
  pass(0.2);
  tap("btn_challenge");
  pass(0.2);
  EXPECT_TRUE(says("cd未冷却"));
  EXPECT_EQ(times("doPersonalArenaAtk"), 1);
}

TEST_F(Arena, ALineUpChangesByDraggingAndOnTheScreenOfAHero) {
  enter();
  const Ids before = HeroOperate::ids(Duty::ArenaDefence);
  ASSERT_EQ(before.size(), 3);
  tap("btn_adjust_team");
  pass(0.2);
  EXPECT_FALSE(part("foot"));                              // with the challenge
  const auto place = [this](int number) { return cell("pnl_hero_up", number)["head"]; };
  drag(place(1), place(3));
  drag(place(2), part("lbl_tip"));                         // nobody stands there
  tap(cell("pnl_hero_up", 1)["name"]);
  EXPECT_FALSE(says("请点击上方武将")) << "the place is taken";
  EXPECT_EQ(times("savePersonalArenaHeroSeq"), 0);

  const auto tapInWindow = [this](const char* button) {
    pass(0.5);
    hostOf(Host::Info).closeAllDialog();                   // a hint of the first time
    tap(button);
    pass(0.3);
  };
  tap(place(2));                                           // who has stayed in the middle leaves
  tapInWindow("btn_disable");
  EXPECT_TRUE(says("已下阵"));
  EXPECT_EQ(HeroOperate::ids(Duty::ArenaDefence), (Ids{before[2], before[0]}));

  tap(cell("sl_down", 1));                                 // another one takes the free place
  tapInWindow("btn_enable");
  EXPECT_TRUE(says("已上阵"));
  EXPECT_EQ(HeroOperate::ids(Duty::ArenaDefence).size(), 3);
  const Ids full = HeroOperate::ids(Duty::ArenaDefence);   // the next one takes the place of one of them
  tap(cell("sl_down", 1));
  tapInWindow("btn_enable");
  tapInWindow("btn_replace");
  tapInWindow("btn_yes");
  const Ids now = HeroOperate::ids(Duty::ArenaDefence);
  ASSERT_EQ(now.size(), 3);
  const auto force = [](int hero) { return ConfigData::getHeroForce(HeroOperate::getHeroByHid(hero).row); };
  const int weakest = *std::ranges::min_element(full, {}, force);
  for (size_t i = 0; i < now.size(); ++i) EXPECT_EQ(now[i] != full[i], full[i] == weakest);

  drag(place(1), place(2));
  tap("btn_close");
  pass(0.3);
  EXPECT_FALSE(isShow("BattleArenaAdjustTeam"));
  EXPECT_EQ(HeroOperate::ids(Duty::ArenaDefence), (Ids{now[1], now[0], now[2]}));

  pass(3);                                                 // what was told has gone
  answer("savePersonalArenaHeroSeq", refuse("服务器忙"));
  tap("btn_adjust_team");
  pass(0.2);
  tap(place(3));
  tapInWindow("btn_disable");
  EXPECT_FALSE(says("已下阵"));
  EXPECT_TRUE(place(3).node()->shownInScene());
}

TEST_F(Arena, ShowsTheBestRivalFirst) {
  const Json rivals = Json::array({Json::map({{"rank", "10"}}), Json::map({{"rank", "9"}})});
  answer("getPersonalArenaUserInfo", ok(Json::map({{"rank", 11}}), rivals));
  answer("refreshPersonalArenaTarget", ok(rivals));
  enter();
  EXPECT_EQ(cell("list_players", 1)["rank"].text(), "9");
  tap("btn_instead_players");
  pass(0.2);
  EXPECT_EQ(cell("list_players", 1)["rank"].text(), "10") << "others come in the order of the server";
}

TEST_F(Arena, OthersChallengeHimWhileHeIsAway) {
  enter();
  DialogManager.closeAllDialog();
  Time::advance(6 * 3600 + 60);
  pass(0.3);
  showDialog("BattleArenaRecords");
  pass(0.3);
  EXPECT_TRUE(cell("l_records", 6)) << "five are there from the start";
}

TEST_F(Arena, TellsOfDuelsAndPlaysThemAgain) {
  enter();
  tap("btn_battle_records");
  pass(0.3);
  for (const char* words : {"挑战成功(提升3名)", "防守成功 ", "防守失败(降低1名)", " VS 竹杖芒鞋"}) EXPECT_TRUE(says(words));
  tap(cell("l_records", 2)["btn_replay"]);                 // the lost defence: he stands on the left all the same
  pass(0.3);
  EXPECT_EQ(text("lbl_side_left"), "防守方");
  EXPECT_TRUE(says("本次战斗使玩家排名下降"));
  EXPECT_FALSE(says("损兵 0"));
  tap("btn_replay");
  pass(0.3);
  tap("btn_go");
  pass(4);
  tap("btn_quick");
  pass(1);
  EXPECT_TRUE(says("竞技场战斗失败"));
  tap("lbl_close_tip");
  pass(0.5);
  EXPECT_TRUE(isShow("BattleArenaRecords"));
}

}  // namespace
