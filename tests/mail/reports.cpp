// Reports of fights, gathering and scouts: what they say, watching the fight again, and sharing.
#include "engine/time.h"
#include "game/config/ids.h"
#include "game/core/session.h"
#include "game/mail/fight_text.h"
#include "game/mail/mail_operate.h"
#include "game/mail/report_cache.h"
#include "game/shell/game_ui.h"
#include "game/ui/lists.h"
#include "server/player.h"
#include "tests/stage.h"

namespace {

struct ReportTest : Stage {
  ReportTest() { enterCity(); }
  void read(int64_t mail) {
    showDialog("Mail", mail, "battle_auto");
    pass(0.3);
  }
  size_t rows(const char* list) const {
    size_t count = 0;
    while (cellAt(part(list), static_cast<int>(count) + 1)) ++count;
    return count;
  }
};

constexpr int64_t kLost = 168, kDefended = 164;            // fights of the rich player; see server/world/march.json

TEST_F(ReportTest, AFightIsReadSharedAndWatchedAgain) {
  read(kLost);
  EXPECT_EQ(text("lbl_title"), "进攻失败");
  EXPECT_TRUE(says("山河主人[255,262] 进攻 江上客[262,240]"));
  EXPECT_EQ(std::pair(rows("list_left"), rows("list_right")), std::pair(size_t{2}, size_t{4}));
  tap("btn_share");
  pass(0.3);
  EXPECT_EQ(sent("shareBattleLog"), Json::array({kLost}));
  EXPECT_TRUE(says("今日剩余2次免费分享机会"));
  tap("btn_close");
  read(kLost);
  EXPECT_EQ(times("getBattleReportDetail2"), 1);
  tap("btn_replay");
  pass(0.5);
  EXPECT_EQ(GameUI::getCurUIName(), "Battle");
  EXPECT_FALSE(isShow("Mail"));
}

TEST_F(ReportTest, TheDefenderStandsOnTheLeftWhereHeLooks) {
  read(kDefended);
  EXPECT_EQ(text("lbl_title"), "山河主人的城池被击飞");
  EXPECT_TRUE(says("山河主人损失："));
  EXPECT_EQ(part("pnl_left")["lbl_side"].text(), "防守方");
  EXPECT_EQ(part("pnl_left")["lbl_name"].text(), "[魏]山河主人");
}

TEST_F(ReportTest, ReportsOfOthersAreOnlyRead) {
  showDialog("Mail", kLost, "battle", 2003, Json(), 0);
  pass(0.3);
  EXPECT_EQ(sent("getSharedBattleReportDetail2"), Json::array({kLost, 0}));
  EXPECT_FALSE(part("btn_share"));
  EXPECT_FALSE(says("解锁"));
  for (const char* button : {"btn_left", "btn_right"}) tap(button), pass(0.2);
  EXPECT_EQ(times("lockMail") + times("delMail"), 0);
  tap("btn_close");
  EXPECT_FALSE(isShow("Mail"));
}

TEST_F(ReportTest, ARefusalIsAskedAgain) {
  answer("getBattleReportDetail2", Json::array({0, "战报已失效"}));
  for (int times = 0; times < 2; ++times) {
    read(kLost);
    EXPECT_FALSE(isShow("MailDetail_br"));
    tap("btn1");
  }
  EXPECT_EQ(times("getBattleReportDetail2"), 2);
  int kept = 0;
  answer("getSpyMailDetails", Json::array({1, 7}));
  for (const int64_t mail : {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 11, 2, 1}) {     // the last ten
    getReport(session(), Report::Scouting, mail, {}, [&](const Reply&) { ++kept; });
    pass(0.1);
  }
  EXPECT_EQ(std::pair(kept, times("getSpyMailDetails")), std::pair(14, 12));
}

TEST_F(ReportTest, GainsAreSaidToWhomTheyConcern) {
  const auto report = [](const char* more, const char* drops) {
    Json all = Json::parse(R"({"uid_atk": 1001, "uid_def": 5, "win": 1, "relateUinfo": {"1001": {"uname": "A#5"}, "5": {"uname": "B"}}})");
    const Json changes = Json::parse(more);
    for (const std::string& field : changes.fields()) all.set(field, changes[field]);
    all.set("rob_info", fmt::format(R"({{"drop": [{}]}})", drops));
    return all;
  };
  constexpr const char *kBoth =
                           R"({"itemid": 1, "count": 5, "uid": 1001}, {"itemid": 1, "count": 7, "uid": 1001}, {"itemid": 2, "count": 9, "uid": 5})",
                       *kDefends = R"({"uid_atk": 5, "uid_def": 1001})";
  struct Case {
    const char *more, *drops, *words;
  };
  for (const Case& each :
       {Case{"{}", kBoth, "本次战斗中,A#5获得：\n银币x12 \nB获得：\n木材x9 \n"},
        {R"({"fight_type": "nation"})", kBoth, "本次战斗中,A#5获得：\n银币x12 \n"},
        {"{}", R"({"itemid": 62, "count": 0, "uid": 1001})", "本次战斗中,A#5获得：\n每日战利品今日获取数已达上限 \n"},
        {"{}", R"({"itemid": 62, "count": 2, "uid": 1001})", "本次战斗中,A#5获得：\n每日战利品x1 ,今日剩余获得次数18 \n"},
        {"{}", R"({"itemid": 62, "count": 21, "uid": 1001})", "本次战斗中,A#5获得：\n每日战利品\n"},
        {kDefends, R"({"itemid": 1, "realRob": 3, "cityLost": 4, "uid": 5}, {"itemid": 11, "count": 4, "uid": 5})", "本次战斗中,B获得：\n银币x4  \n"},
        {R"({"is_drop_acc_free": 2, "is_arrest": "1|253"})", "oops", "募兵加速x1  您击败了曹远征,曹远征负伤逃跑"},
        {R"({"state_hero_loy": {"2000001": 3}, "special_drop_info": [{"source": ["buff", 7], "itemid": 1, "count": 5, "uid": 1001}]})", "",
         "本次战斗伤兵恢复：银币x5\n林破云忠诚度-3"}}) {
    SCOPED_TRACE(each.drops);
    const std::string words = plain(fightGains({report(each.more, each.drops)}, 1001));
    EXPECT_TRUE(words.starts_with(each.words)) << words;
  }
}

TEST_F(ReportTest, KeepsakesAndHostagesAreForWhoHasWonThem) {
  answer("getBattleReportDetail2",
         Json::array({1, Json::parse(R"({"uid_atk": 1001, "uid_def": 5, "win": 1, "uname_def": "B", "act198Info": ["C", 1212348],
      "femaleChip": [{"uid": 1001, "itemid": 3001, "count": 2, "isHelp": 1, "uname": "D"}, {"uid": 5, "itemid": 3002, "count": 9}]})")}));
  read(kLost);
  EXPECT_EQ(rows("pnl_female"), 1u);
  EXPECT_EQ(cell("pnl_female", 1)["lbl_count"].text(), "x2");
  EXPECT_TRUE(says("本次战斗中,D获得："));
  EXPECT_TRUE(says("情报:玩家C在[212,348]的叛军手中"));
}

TEST_F(ReportTest, ScoutsTellAsMuchAsTheyHaveSeen) {
  for (const auto& [mail, steps, words] : {std::tuple{161, 1, "侦查[蜀]青衫旧客失败"},
                                           {163, 2, "城内人口x"},
                                           {165, 3, "城墙等级: Lv."},
                                           {167, 3, "(驻守城池)"},
                                           {121, 0, "敌方侦察成功"}}) {
    SCOPED_TRACE(mail);
    read(mail);
    EXPECT_TRUE(says(words));
    int shown = 0;
    for (int step = 1; step <= 3; ++step) shown += part(fmt::format("pnl_step_{}", step)) ? 1 : 0;
    EXPECT_EQ(shown, steps);
    tap("btn_close");
  }
}

TEST_F(ReportTest, AnExplorerTellsAlsoOfWhatNobodyKnows) {
  const char* const content = R"({"stu": 2, "aim_pos": 1259251, "res_type": 311, "get": "2|500|1,7654321|1", "extra": "1|20,2|0,7654321|3"})";
  showDialog("MailDetail_gat", Json::map({{"mid", 1}, {"content", content}}));
  pass(0.3);
  EXPECT_TRUE(says("探访获得:\n木材x500(采集加成)\n银币x20\n??x3\n"));
}

TEST_F(ReportTest, AGathererTellsWhoHasDrivenHimOff) {
  logIn("beginner");
  enterCity();
  asPlayer([](server::Player& player) {
    player.world.set("lastArmy", 3);                       // for each fourth somebody comes
  });
  ask(session(), Request("doAtkCastle", 1128073, "2000038"));
  pass(0.1);
  Time::advance(7200);
  pass(1);
  const Json mail = MailOperate::getMails(MailDisplayType::WILD).el(1);
  ASSERT_TRUE(mail) << "nobody came";
  read(mail["mid"].whole());
  EXPECT_EQ(text("lbl_title"), "防守失败");
  EXPECT_TRUE(says("您的采集点[128,73]被["));
  EXPECT_TRUE(says("采集获得"));
  EXPECT_EQ(rows("list_left"), 1u);
  tap("btn_share");
  pass(0.3);
  EXPECT_EQ(sent("shareResBattleLog"), Json::array({mail["mid"]}));
}

}  // namespace
