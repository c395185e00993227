// What unsettles the land for a while: its medals beside the map, who camps there then, and the rankings.
#include "game/core/server_time.h"
#include "game/heroes/marches.h"
#include "game/items/items.h"
#include "game/mail/mail_operate.h"
#include "game/player/activity.h"
#include "game/player/lord.h"
#include "game/shell/game_ui.h"
#include "game/ui/side_column.h"
#include "game/world/overlays.h"
#include "game/world/world.h"
#include "server/deeds.h"
#include "tests/stage.h"

namespace {

class Unrests : public Stage {
 protected:
  void enter(const char* account = "rich") {
    answer("getCenterWarInfo", ok());                      // the capital has a medal of its own
    logIn(account);
    answer("getWorldBossInfo", refuse(""));                // he has a medal as well
    enterCity();
    GameUI::switchUI("MapModNext");
    pass(1);
  }
  // Only this one runs, told by a push.
  void run(int aid, int64_t start, int64_t end, const std::string& value, bool announced = false) {
    const int64_t now = getSvcTime();
    const Json row = Json::array({Json::map({{"aid", std::to_string(aid)}, {"startts", now + start}, {"endts", now + end}, {"avalue", value}})});
    answer("getAllActivity", ok(announced ? Json::array() : row, announced ? row : Json::array()));
    push(8);
    pass(0.3);
  }
  std::string medal() const { return cell("side", 1)["lbl"].text(); }
};

TEST_F(Unrests, HaveMedalsThatTellTheirStep) {
  enter();
  const std::string hour = std::to_string(getSvcTime() + 3630);
  const struct {
    int aid;
    int64_t start, end;
    std::string value;
    const char *text, *opens;                              // nothing: no medal, or it only says that it isn't open yet
    bool announced = false;
  } kCases[] = {
      {139, -60, 7230, "2," + hour + ",2", "西凉军01:00:", "ActivityBanditsInvaded"},
      {139, -60, 7230, "0," + hour + ",1", "", ""},
      {139, -60, -1, "1," + hour + ",1", "", ""},
      {179, 630, 7230, "0,0", "开启倒计时00:10:", "BossUnrestDetail"},
      {179, -60, 7230, "1792,0", "倒计时02:00:", "BossUnrestDetail"},
      {179, -60, -1, "-1,0", "", ""},
      {184, 630, 7230, "1," + hour, "开启倒计时00:10:", "south_enemy_invade_not_start"},
      {184, -60, 7230, "12," + hour, "倒计时01:00:", "south_enemy_invade_start"},
      {184, -60, 7230, "0," + hour, "倒计时01:00:", ""},
      {193, 630, 7230, "", "距离雪人刷新00:10:", "ActivitySnowman", true},
      {193, -60, 630, "", "雪人已刷新00:10:", "ActivitySnowman"},
      {198, 630, 7230, "", "开启倒计时00:10:", "BetrayedArmyRank"},
      {198, -60, 630, "", "活动倒计时00:10:", "BetrayedArmyRank"},
  };
  for (const auto& [aid, start, end, value, text, opens, announced] : kCases) {
    SCOPED_TRACE(fmt::format("{} {}", aid, value));
    run(aid, start, end, value, announced);
    EXPECT_TRUE(medal().starts_with(text)) << medal();
    if (!*text) EXPECT_FALSE(cell("side", 1));
    if (!*text) continue;
    opened();
    tap(cell("side", 1)["btn"]);
    if (*opens)
      EXPECT_EQ(opened(), std::string(opens) + " ");
    else
      EXPECT_TRUE(says("活动尚未开启"));
    hostOf(Host::Info).closeAllDialog();
  }
}

TEST_F(Unrests, ManyMedalsScrollAndFewLeaveTheLandToTheFinger) {
  enter();
  Scope others;
  for (int event = 0; event < 5; ++event) mapSide().add(others, {.place = 1, .picture = "look/plus.png", .text = [] { return "倒计时"; }});
  tap("btn_fold");
  const Widget last = cell("side", 9)["btn"];
  const auto height = [&] { return last.node()->toWorld({}).y; };
  const float before = height();
  drag("pnl_right_act", {0, 200});
  pass(1);
  EXPECT_GT(height(), before + 20);
  others.end();
  run(193, -60, 7230, "");
  tap("pnl_right_act");                                    // below the only medal
  pass(0.5);
  EXPECT_TRUE(isShow("CastleInfoWindow"));
}

TEST_F(Unrests, TheMapAsksAgainWhoCampsThereAlsoWhenNoRecordHasChanged) {
  enter();
  for (const int news : {8, 179, 184, 193, 198}) {
    SCOPED_TRACE(news);
    const int asked = times("getLocalMapByPos");
    push(news, 1);
    pass(0.5);
    EXPECT_EQ(times("getLocalMapByPos"), asked + 1);
  }
}

TEST_F(Unrests, AskOnlyForTheOneThatHasTurned) {
  enter();
  run(179, 630, 7230, "0,0");
  Json row = Uinfo::getActivityInfo(179);
  row.set("avalue", "1792,0");
  const int asked = times("getAllActivity");
  for (const auto& [answered, text] : {std::pair(ok(row), "倒计时02:00:"), {ok(), ""}}) {
    answer("checkActOpen", answered);
    push(179, 1);
    pass(0.5);
    EXPECT_EQ(sent("checkActOpen"), Json::array({179}));
    EXPECT_TRUE(medal().starts_with(text) && medal().empty() == !*text) << medal();
  }
  EXPECT_EQ(times("getAllActivity"), asked);
}

TEST_F(Unrests, NewsOfTheSouthBringsNewFinds) {
  enter();
  for (const auto& [step, brings] : {std::pair("10", 1), {"10", 1}, {"12", 0}, {"30", 1}}) {
    SCOPED_TRACE(step);
    const int64_t now = getSvcTime();
    answer("checkActOpen",
           ok(Json::map({{"aid", 184}, {"startts", now - 60}, {"endts", now + 7200}, {"avalue", fmt::format("{},{}", step, now + 3600)}})));
    const int finds = times("getUserMapRes"), bags = times("getUserEquip");
    push(184, 1);
    pass(0.2);
    EXPECT_EQ(times("getUserMapRes") - finds, brings);
    EXPECT_EQ(times("getUserEquip") - bags, brings);
  }
}

TEST_F(Unrests, TheBanditsTellTheirStepThemselves) {
  enter();
  const std::string hour = std::to_string(getSvcTime() + 3630);
  run(139, -60, 7230, "0," + hour + ",1");
  answer("getAllActivity", Json());                        // late
  push(51, "1," + hour + ",1");
  EXPECT_TRUE(medal().starts_with("黄巾军01:00:")) << medal();
}

TEST_F(Unrests, SnowmenAreBeatenTogether) {
  constexpr Spot kSnowman{247, 260};
  constexpr int kSnowball = 21;
  enter();
  World::jump(kSnowman, {}, World::Opens::Everything);
  pass(1);
  EXPECT_EQ(text("lbl_act_count"), "(0/3)");
  tap("btn_atk_confirm");
  pass(0.5);
  tap("btn_cfm");
  pass(1);
  const auto hunt = std::ranges::find(marches(), MarchKind::Activity, &March::kind);
  ASSERT_NE(hunt, marches().end());
  const int64_t before = getItemNum(kSnowball);
  pass(static_cast<double>(hunt->until - getSvcTime()) + 3);
  EXPECT_EQ(getItemNum(kSnowball), before + 1);
  EXPECT_FALSE(World::landAt(kSnowman));
  showDialog("ActivitySnowman");
  pass(0.3);
  EXPECT_EQ(text("lbl_count"), "剩余数量:119");
  asPlayer([](const server::Player& player) { EXPECT_EQ(didInAll(player, server::Deed::Served), 0) << "no war of his state"; });
}

TEST_F(Unrests, SnowmenAreAwaitedWithTheirTime) {
  logIn("beginner");
  showDialog("ActivitySnowman");
  pass(0.3);
  EXPECT_TRUE(says("剩余数量:0") && says("倒计时"));
  EXPECT_NE(text("lbl_time"), "00:00:00");
}

TEST_F(Unrests, WhoeverCampsThereLeavesWhatHeIsKnownFor) {
  constexpr struct {
    Spot camp;
    int item;
  } kCamps[] = {{{249, 265}, 43}, {{256, 267}, 72}, {{249, 269}, 3000001}};        // yellow turbans, the south, traitors
  enter();
  const auto beat = [this](Spot camp) {
    World::jump(camp, {}, World::Opens::Everything);
    pass(1);
    tap("btn_atk_confirm");
    pass(0.5);
    tap("btn_cfm");
    pass(0.8);
    if (part("btn_yes")) tap("btn_yes");                   // they have lost some soldiers
    pass(240);
  };
  const auto report = [] { return MailOperate::getMails(MailDisplayType::WILD).el(1)["topinfo"]; };
  for (const auto& [camp, item] : kCamps) {
    SCOPED_TRACE(item);
    const int64_t before = getItemNum(item);
    beat(camp);
    EXPECT_EQ(getItemNum(item), before + 1);
    EXPECT_FALSE(World::landAt(camp));
    if (item != 72) continue;                              // the south bewitches him for some minutes, and his castle shows it
    World::jump(Spot::of(Uinfo::getCastleId()));
    pass(0.5);
    EXPECT_TRUE(cell("scrollView_buff", 2) && overlays::find("buff", Uinfo::getCastleId()));
  }
  EXPECT_EQ(sent("createAtkAct193").el(1), Json(Spot{249, 269}.castleId()));
  const Json hostage = report()["act198Info"];             // a lord of his state, and the camp where he is held
  ASSERT_TRUE(hostage.el(2));
  EXPECT_NE(hostage.el(1).text(), Uinfo::getPlayerName());
  beat(Spot::of(hostage.el(2)));
  EXPECT_EQ(report()["hostageStatus"].el(1), Json(1));
}

TEST_F(Unrests, TheTraitorsRankingShowsWhoStandsNear) {
  enter();
  const auto row = [](int rank, int uid) {
    return Json::map({{"rank", rank}, {"uid", uid}, {"uname", fmt::format("lord{}", rank)}, {"ustate", 1}, {"score", 9}, {"reward", "10|50"}});
  };
  const auto ranksOf = [&](int own, bool last = false) {
    Json top = Json::array();
    for (int rank = 1; rank <= 10; ++rank) top.add(row(rank, rank == own ? 1001 : rank));
    answer("getAct198RankInfo", own ? ok(top, row(own, 1001), row(own - 1, 7), last ? Json::map() : row(own + 1, 8)) : ok(top, 0, 0, 0));
    showDialog("BetrayedArmyRank", Json::map({{"startts", 1}, {"endts", getSvcTime() + 5}}));
    pass(0.3);
    std::string all;
    for (int place = 1; const Widget shown = cell("list_ranks", place); ++place) all += shown.has("lbl_rank") ? shown["lbl_rank"].text() + " " : "… ";
    return all;
  };
  EXPECT_EQ(ranksOf(37), "1 2 3 4 5 … 36 37 38 ");
  EXPECT_TRUE(says("我的排名:37") && says("元宝x50"));
  EXPECT_EQ(ranksOf(37, true), "1 2 3 4 5 … 36 37 ");
  EXPECT_EQ(ranksOf(10), "1 2 3 4 5 6 7 8 9 10 ");
  EXPECT_EQ(ranksOf(0), "1 2 3 4 5 6 7 8 9 10 ");
  EXPECT_TRUE(says("我的排名:无"));
  pass(6);
  EXPECT_FALSE(isShow("BetrayedArmyRank"));
}

}  // namespace
