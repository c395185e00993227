// The screens of the season, played against the local game.
#include "game/state/season.h"

#include "engine/time.h"
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/player/session_loading.h"
#include "game/state/state_info.h"
#include "game/ui/lists.h"
#include "game/world/territory.h"
#include "server/mail.h"
#include "tests/stage.h"

namespace {

struct SeasonScreens : Stage {
  SeasonScreens() {
    logIn("season");
    enterCity();
  }
  void open(const char* name) {
    showDialog(name);
    pass(0.5);
  }
  void exchange(const Widget& button) {
    tap(button);
    pass(0.2);
    tap("btn_yes");
    pass(0.4);
  }
};

TEST_F(SeasonScreens, TellOnceWhichStatesFight) {
  EXPECT_TRUE(isShow("BattleSeasonInfo") && says("董卓之乱赛季，我国加入蓝色势力"));
  tap("BtnOk");
  pass(0.2);
  BattleSeasonOperate::checkEnterBattleSeason();
  pass(0.2);
  EXPECT_FALSE(isShow("BattleSeasonInfo"));
}

TEST_F(SeasonScreens, FollowOneSeasonAfterTheOther) {
  const auto seasonIn = [this](int days) {
    DialogManager.closeAllDialog();
    Time::advance(days * 86400);
    pass(3);
    return currentSeason();
  };
  EXPECT_TRUE(seasonIn(1).inBattle);
  EXPECT_TRUE(seasonIn(8).inBalance);
  EXPECT_FALSE(seasonIn(2).on);
  const Season next = seasonIn(2);
  EXPECT_TRUE(next.inBattle && next.number == 3);
  EXPECT_TRUE(isShow("BattleSeasonInfo") && says("官渡之战赛季"));
  EXPECT_LT(BattleSeasonOperate::getTotalScore(), 2000);   // of its first day
  EXPECT_EQ(std::ranges::count(BattleSeasonOperate::getCptRewardList(), Claim::Taken, &Tier::claim), 0);
}

TEST_F(SeasonScreens, BeginForWhoIsThereWhenTheNewCityOpens) {
  logIn("beginner");
  enterCity();
  Time::advance(static_cast<double>(Territory::opening() - 30 - getSvcTime()));
  pass(10);
  EXPECT_FALSE(currentSeason().imperial);
  pass(30);
  EXPECT_TRUE(currentSeason().imperial && currentSeason().on);
  showDialog("state_mbr_next_new");                        // his state is another one, with a king of its own
  pass(0.3);
  EXPECT_TRUE(StateInfo::isIndependent() && part("pnl_next_vote"));
}

TEST_F(SeasonScreens, GiveWhatTownsAndTheWeekHaveEarned) {
  DialogManager.closeAllDialog();
  const struct {
    const char *screen, *command;
    int64_t gain;
    const char* next;                                      // step: 600 points of the week are full by then
  } kCases[] = {{"BattleSeason", "getCastleScoreReward", 100, "未达成"}, {"BattleSeasonReward", "getWeekScoreReward", 40, "领取"}};
  for (const auto& [screen, command, gain, next] : kCases) {
    open(screen);
    const int64_t before = getItemNum(SEASON_POINTS), ofState = BattleSeasonOperate::getTotalScore(),
                  ofWeek = BattleSeasonOperate::getWeekTotalScore();
    EXPECT_EQ(cell("ListReward", 1)["btn_get"].text(), "领取");
    tap(cell("ListReward", 1)["btn_get"]);
    pass(0.5);
    EXPECT_EQ(sent(command), Json::array({2})) << screen;
    EXPECT_EQ(getItemNum(SEASON_POINTS), before + gain) << screen;
    const int64_t counted = screen == std::string("BattleSeason") ? ofState : ofWeek;
    EXPECT_TRUE(says(std::to_string(counted + gain))) << screen;
    EXPECT_EQ(cell("ListReward", 1)["btn_get"].text(), next);             // the claimed step stands last
    EXPECT_TRUE(cell("ListReward", 6)["img_get"].shown());
    for (int row = 2; row <= 6; ++row) EXPECT_LT(cell("ListReward", row).place().y, cell("ListReward", row - 1).place().y - 50) << screen;
    open(screen);
    EXPECT_TRUE(cell("ListReward", 6)["img_get"].shown()) << screen;
  }
}

TEST_F(SeasonScreens, AskForTheWeekOnEachNewDay) {          // on Mondays it begins anew
  EXPECT_GT(BattleSeasonOperate::getWeekTotalScore(), 0);
  answer("getNewInnerMyScore", ok(Json::map({{"week_score", 0}})));
  Uinfo::renew();
  pass(0.3);
  EXPECT_EQ(BattleSeasonOperate::getWeekTotalScore(), 0);
}

TEST_F(SeasonScreens, FrameYoungTownsAsLowAsTheyAre) {
  showDialog("DetailAreaMap", 230, 270);
  pass(0.5);
  const auto above = [this](const char* town) {
    tap(town);
    return part("focus_point").place().y - part(town).place().y;
  };
  EXPECT_FLOAT_EQ(above("1250250") - above("1230270"), 56);
}

TEST_F(SeasonScreens, RankStatesAndPlayers) {
  DialogManager.closeAllDialog();
  open("BattleSeasonRank");
  EXPECT_EQ(text("TxtMyRank"), "1");
  EXPECT_TRUE(cell("list_rank", 1)["ImgMedal"].shown() && says("永安"));
  tap(cell("list_rank", 1));
  pass(0.3);
  EXPECT_TRUE(isShow("BattleSeasonStateInfo") && says("九州共主"));
  DialogManager.closeDialogByName("BattleSeasonStateInfo");
  tap("BtnReward");
  pass(0.3);
  EXPECT_EQ(cell("ListReward", 2)["TxtRank"].text(), "2");
  DialogManager.closeDialogByName("BattleSeasonStateReward");
  tap("btn_switch_2");
  pass(0.3);
  EXPECT_EQ(cell("list_rank", 1)["TxtScoreReward"].text(), "50");
  tap("btn_next");
  pass(0.3);
  EXPECT_EQ(cell("list_rank", 1)["TxtRank"].text(), "11");
  tap("btn_last");
  pass(0.3);
  tap("btn_last");                                         // there is none before the first
  pass(0.3);
  EXPECT_EQ(sent("getNewInnerPersonalScoreRank"), Json::array({1}));
  tap("btn_switch_1");
  pass(0.3);
  EXPECT_TRUE(says("赛季国家排行") && cell("list_rank", 1)["TxtKingName"].shown());
}

TEST_F(SeasonScreens, SellForJadeAndPapers) {
  constexpr int kJade = 74;
  DialogManager.closeAllDialog();
  open("BattleSeasonShop");
  const int64_t jade = getItemNum(kJade);
  ASSERT_GE(jade, 3);
  EXPECT_TRUE(says("本周还可兑换10次") && says("本赛季还可兑换1次"));
  exchange(cell("ListShopItem", 1)["BtnExchange"]);
  EXPECT_EQ(getItemNum(kJade), jade - 3);
  EXPECT_TRUE(says("本周还可兑换9次"));
  Time::advance(7 * 86400);
  pass(3);
  EXPECT_TRUE(says("本周还可兑换10次"));
  tap("BtnPaper");
  pass(0.3);
  EXPECT_EQ(text("TxtJadeNum"), "14");
  exchange(cell("ListPaper", 1)["PnlPaperItem1"]["btn_buy"]);
  EXPECT_EQ(text("TxtJadeNum"), "4");
  tap(cell("ListPaper", 1)["PnlPaperItem1"]["btn_buy"]);
  pass(0.2);
  EXPECT_TRUE(says("紫图兑换券不足"));
}

TEST_F(SeasonScreens, ShowAJewelThatWasExchanged) {
  DialogManager.closeAllDialog();
  open("BattleSeasonShop");
  scrollTo(part("ListShopItem"), 8, 11);
  tap(cell("ListShopItem", 8)["BtnExchange"]);
  pass(0.2);
  EXPECT_TRUE(says("花费15玉玺碎片兑换耀世风x1?"));
  tap("btn_yes");
  pass(0.4);
  EXPECT_TRUE(isShow("HeroStarTip"));
  pass(2);
  EXPECT_FALSE(isShow("HeroStarTip"));
}

TEST_F(SeasonScreens, ScoreByTownsAndByWhatIsDone) {
  DialogManager.closeAllDialog();
  const auto scores = [&] {
    BattleSeasonOperate::requestSeasonConfig(session());
    BattleSeasonOperate::requestWeekReward(session());
    pass(0.3);
    return std::pair(BattleSeasonOperate::getCptValue(), BattleSeasonOperate::getWeekTotalScore());
  };
  EXPECT_EQ(scores(), std::pair(int64_t{240}, int64_t{460}));
  BattleSeasonOperate::claimWeekReward(session(), 2);
  pass(0.3);
  EXPECT_EQ(scores().second, 500);
  Time::advance(86400);
  const int64_t aDay = scores().first - 240;
  EXPECT_TRUE(aDay > 0 && aDay <= 2 * 42) << aDay;         // all towns together count 42, twice a day
  Time::advance(6 * 86400);
  EXPECT_LT(scores().second, 50);                          // that of the week begins anew, with what the last one's ranking has brought
}

TEST_F(SeasonScreens, SendWhatWasEarnedAndNotClaimed) {
  const struct {
    const char *title, *rest;                              // of 460 points in the week, and of towns from 240 on, the first step each is taken
    const char* command;
    int days;
  } kCases[] = {{"每周奖励", "76|40,14007|2", "getNewInnerMyScore", 7}, {"赛季奖励", "76|100,16004|", "getNewInnerCastleScoreInfo", 22}};
  for (const auto& [title, rest, command, days] : kCases) {
    SCOPED_TRACE(title);
    Time::advance(days * 86400);
    for (int time = 0; time < 2; ++time) ask(session(), Request(command)), pass(0.3);
    std::vector<std::string> sent;
    asPlayer([&](const server::Player& player) {
      for (const Json& mail : server::mailsOf(player))
        if (mail["title"].text() == title) sent.push_back(mail["content2"].text());
    });
    ASSERT_EQ(sent.size(), 1);
    EXPECT_TRUE(sent[0].starts_with(rest)) << sent[0];
  }
}

}  // namespace
