// The states of the local game: one record for all who serve them, which lives on by itself.
#include "server/states.h"

#include "engine/time.h"
#include "game/core/rows.h"
#include "game/state/offices.h"
#include "server/changes.h"
#include "server/commands/wars/conquests.h"
#include "server/commands/world/lands.h"
#include "server/commands/world/towns.h"
#include "server/mail.h"
#include "server/purse.h"
#include "tests/server/asking.h"

namespace {

constexpr int64_t kHour = 3600, kDay = 24 * kHour;

struct StatesLiveTest : AskingStage {
  Json election() { return ask("getStateElectionInfo").el(2); }
  void wait(int64_t seconds) {
    Time::advance(static_cast<double>(seconds));
    pass(0.1);
  }
};

TEST_F(StatesLiveTest, ElectTheirOfficialsEachWeek) {
  EXPECT_EQ(election()["step"].whole(), 3);
  EXPECT_EQ(rows::find(election()["chief"], "uchief", Post::King)["uid"].whole(), 1001);
  wait(kHour);
  EXPECT_EQ(election()["step"].whole(), 1);
  EXPECT_EQ(ask("signChiefStateElection").el(2).whole(), 100);
  EXPECT_EQ(ask("signChiefStateElection").el(1).whole(), 0);
  EXPECT_TRUE(election()["is_sign"].flag());

  wait(2 * kDay);
  const auto votes = [&] { return rows::find(election()["vote"], "uid", 1001)["count"].whole(); };
  const int64_t before = votes();
  EXPECT_EQ(ask("voteToStateElectionByGold", 1001).el(1).whole(), 0);      // first the free one
  EXPECT_EQ(ask("voteToStateElection", 1001).el(1).whole(), 1);
  EXPECT_EQ(ask("voteToStateElection", 1001).el(1).whole(), 0);
  EXPECT_EQ(ask("voteToStateElectionByGold", 1001), Json::array({1, 10, 20}));
  EXPECT_EQ(votes(), before + 12 + 1 + 12 + 12 + 1);       // rank, VIP, ballots; and the one for gold
  Json all = election()["vote"];
  rows::sort(all, {{"count", Down}, {"rank", Up}});

  wait(kDay);
  const Json officials = election()["chief"];
  for (int64_t office = Post::King; office <= Post::Strategist; ++office)
    EXPECT_EQ(rows::find(officials, "uchief", office)["uid"], all.el(office)["uid"]) << office;
  EXPECT_EQ(ask("getPlayerInfo").el(2)["uchief"],
            rows::find(officials, "uid", 1001)["uchief"] ? rows::find(officials, "uid", 1001)["uchief"] : Json(0));
  const bool reigns = rows::find(officials, "uchief", Post::King)["uid"].whole() == 1001;      // else the notice is no longer his
  EXPECT_EQ(ask("getStateBuildInfo").el(2)["state_desc"].text() == "今夜子时，城下集合。", reigns);
}

TEST_F(StatesLiveTest, GiveEachOfficeWhatItsPageSays) {
  constexpr int64_t kMore = 2;                             // calls, while an activity runs
  const struct {
    int office;
    int64_t stamina, calls;
  } kOffices[] = {{Post::None, 0, 0}, {Post::King, 15, 4}, {Post::Chancellor, 10, 3}, {Post::Strategist, 10, 3}, {Post::General, 5, 2}};
  for (const auto& [office, stamina, calls] : kOffices) {
    server.answer("test", [post = office](server::Player& player, const Json&) {
      player.set("getPlayerInfo", "uchief", post);
      return server::ok();
    });
    ask("test");
    EXPECT_EQ(ask("getChiefAtkUserGroupTiliCostInfo").el(2)["cut_tili"].whole(), stamina) << office;
    EXPECT_EQ(ask("getSummonsInfo").el(2)["max"].whole(), calls + kMore) << office;
  }
}

TEST_F(StatesLiveTest, RewardTheBestOfTheWeek) {
  const auto ballots = [&] { return ask("getPlayerInfo").el(2)["uvote"].whole(); };
  EXPECT_EQ(ballots(), 12);
  wait(7 * kDay);
  EXPECT_GT(ballots(), 12 + 3 * 2);                        // he stands among them in each ranking
  const int64_t once = ballots();
  wait(kHour);
  EXPECT_EQ(ballots(), once);

  logIn("season");                                         // there officials are appointed, and points count
  ask("getStateBuildInfo");
  server.answer("test", [](server::Player& player, const Json&) { return server::ok(player.world["seasonPoints"]["0"]); });
  EXPECT_EQ(ask("test").el(2).whole(), 980 + 10 + 10 + 8); // twice the first, once the second
  EXPECT_EQ(ballots(), 12);                                // as before
}

TEST_F(StatesLiveTest, PayThePlacesOfASeasonWhenItsHarvestBegins) {
  logIn("season");
  ask("getNewInnerSeason");
  server.answer("gain", [](server::Player& player, const Json& given) { return server::ok(server::give(player, given.el(1))); });
  const auto total = [&] { return ask("getNewInnerCastleScoreInfo").el(2)["totalScore"].whole(); };
  const auto papers = [&] { return ask("getExchangeJadeInfo").el(2)["count"].whole(); };
  const int64_t before = total(), had = papers();
  ask("gain", "76|100000");
  EXPECT_EQ(total(), before + 100'000);
  logIn("ally");                                           // who serves the same state
  EXPECT_EQ(total(), before + 100'000);
  const Json first = ask("getNewInnerPersonalScoreRank", 1).el(2)["ranks"].el(1);
  EXPECT_TRUE(first["uid"].whole() == 1008 && first["score"].whole() == 100'980);
  logIn("season");
  wait(8 * kDay + kHour);
  std::vector<std::string> rewards;
  server.answer("letters", [&](server::Player& player, const Json&) {
    for (const Json& mail : server::mailsOf(player))
      if (mail["title"].text() == "本服个人排行" || mail["title"].text() == "赛季国家排行") rewards.push_back(mail["content2"].text());
    return server::ok();
  });
  ask("letters");
  std::ranges::sort(rewards);
  EXPECT_EQ(rewards, (std::vector<std::string>{"78|14", "78|50,16005|5"}));          // his reign is over by then; and of the first
  ask("gain", rewards.back());
  EXPECT_EQ(papers(), had + 50);
  wait(kDay);
  ask("letters");
  EXPECT_EQ(rewards.size(), 4u);                           // the same two again
}

TEST_F(StatesLiveTest, KeepWhatASeasonHasBroughtUntilTheNextBegins) {
  constexpr Spot kSeat{290, 230};                          // of the third state
  logIn("season");
  ask("getNewInnerSeason");
  server.answer("take", [kSeat](server::Player& player, const Json&) {
    server::keepTown(player, kSeat, Json::map({{"state", 1}, {"cqr_uid", 1}, {"castle_name2", "新城"}}));
    return server::ok();
  });
  ask("take");
  const auto city = [&] { return ask("getLocalMapByPos", "290|230").el(2).el(1); };
  const auto total = [&] { return ask("getNewInnerCastleScoreInfo").el(2)["totalScore"].whole(); };
  EXPECT_EQ(city()["state"].whole(), 1);
  wait(8 * kDay + kHour);
  const int64_t paid = total();
  wait(2 * kDay);
  EXPECT_EQ(total(), paid);                                // states live on, but it is over
  EXPECT_EQ(city()["state"].whole(), 1);
  wait(2 * kDay);
  ask("getNewInnerSeason");
  EXPECT_EQ(city()["state"].whole(), 3);
  EXPECT_EQ(city()["castle_name2"].text(), "新城");
}

TEST_F(StatesLiveTest, HaveAKingWhomHisPeopleCanLookAtBeforeHeHasCome) {
  constexpr int64_t kKing = 1008;
  logIn("ally");
  const Json card = ask("getTargetPlayerInfo", kKing);
  EXPECT_EQ(card.el(2)["uchief"].whole(), 1);
  EXPECT_GT(card.el(3).size(), 0);
  EXPECT_EQ(ask("sendMailToUser", kKing, "hi").el(2).text(), "对方暂时收不到信");
  EXPECT_EQ(ask("getTargetPlayerInfo", 1).el(1).whole(), 0);
}

TEST_F(StatesLiveTest, HaveAKingInEachSeasonWhoCanBeChallenged) {
  server.answer("serve", [](server::Player& player, const Json& given) {
    player.set("getPlayerInfo", "ustate", given.el(1));
    return server::ok();
  });
  logIn("season");
  for (const int64_t state : {2, 3}) {                     // in the second he is the strongest
    ask("serve", state);
    const Json step = ask("getStateElectionStep").el(2).el(1);
    EXPECT_TRUE(step["scid"].whole() == 10 + state && step["step"].whole() == 16) << state;
    EXPECT_EQ(ask("getStateIndependentInfo").el(2)["state_independent"].whole(), 1);
    EXPECT_TRUE(rows::find(ask("getChiefInfo").el(2), "uchief", Post::King)) << state;
  }
  wait(6 * kDay + kHour);
  EXPECT_EQ(ask("getStateElectionStep").el(2).el(1)["step"].whole(), 12);
  const Json candidate = ask("getNewInnerStateElectionInfo").el(2);
  EXPECT_EQ(ask("doNewInnerStateElectionAtk", candidate["uid"], candidate["upower"]).el(1).whole(), 1);
}

TEST_F(StatesLiveTest, HaveLordsWhoGainAsMuchEachDayOfASeason) {
  logIn("season");
  const auto after = [&](int64_t days) {
    wait(days * kDay);
    return rows::find(ask("getNewInnerPersonalScoreRank", 1).el(2)["ranks"], "uid", 2003)["score"].whole();
  };
  const int64_t first = after(1), second = after(2), third = after(2);
  std::map<int64_t, int64_t> byState;
  for (const int page : {1, 2, 3, 4, 5})
    for (const Json& lord : ask("getNewInnerPersonalScoreRank", page).el(2)["ranks"]) byState[lord["state"].whole()] += lord["score"].whole();
  for (const Json& state : ask("getNewInnerGlobalStateRank", 1).el(2)["ranks"])
    EXPECT_GE(state["inner_map_score"].whole() - state["inner_map_score_city"].whole(), byState.at(state["ustate"].whole()));
  EXPECT_GT(second, first);
  EXPECT_NEAR(static_cast<double>(third - second), static_cast<double>(second - first), 2);        // however they have grown
}

TEST_F(StatesLiveTest, FightForEachThroneOnceAWeek) {
  server.answer("gain", [](server::Player& player, const Json& given) { return server::ok(server::give(player, given.el(1))); });
  const auto isOpen = [&] { return ask("getStateBuildInfo").el(12).flag(); };
  logIn("beginner");                                       // he serves the second
  ask("gain", "74|200");
  for (int week = 0; week < 2; ++week) {
    EXPECT_TRUE(isOpen()) << week;
    EXPECT_EQ(ask("doThroneFight").el(1).whole(), 1) << week;
    wait(601);
    EXPECT_EQ(ask("getStateIndependentInfo").el(2)["state_independent"].whole(), 1);
    EXPECT_FALSE(isOpen()) << week;
    EXPECT_EQ(ask("doThroneFight").el(1).whole(), 0);
    server.answer("stay", [](server::Player& player, const Json&) {        // out of the season that begins for him
      player.world.set("later", Json::array());
      return server::ok();
    });
    ask("stay");
    wait(7 * kDay);
  }
}

TEST_F(StatesLiveTest, AnnounceTheSeasonThatBegins) {
  logIn("beginner");
  server.answer("grow", [](server::Player& player, const Json& given) {
    player.set("getPlayerInfo", "ulevel", given.el(1));
    return server::ok();
  });
  EXPECT_EQ(ask("getAnnounce").el(2).size(), 0) << "he doesn't know his state yet";
  ask("grow", 40);
  const Json notice = ask("getAnnounce").el(2).el(1);
  ask("grow", 39);
  const int64_t start = notice["start_ts"].whole();
  EXPECT_EQ(ask("getNewInnerInfo").el(2)["open_ts"].whole(), start);
  wait(2 * kDay + kHour);
  EXPECT_EQ(ask("getAnnounce").el(2).el(1), notice) << "tomorrow it begins for him, too";
  wait(kDay);
  const Json season = ask("getNewInnerSeason").el(2)["season"];
  EXPECT_EQ(season["start_ts"].whole(), start);
  EXPECT_EQ(season["end_ts"], notice["end_ts"]);
  EXPECT_EQ(notice["value"].text(), fmt::format("session={},time={}", season["season"].whole(), season["harvest_ts"].whole()));
  EXPECT_EQ(ask("getMapStep").el(5).el(2)["independent_name"].text(), "长乐");
  EXPECT_EQ(ask("getAnnounce").el(2).size(), 0);
}

TEST_F(StatesLiveTest, AreTheSameForAllWhoServeThem) {
  const Json before = ask("getStateBuildInfo").el(2);
  EXPECT_EQ(ask("changeStateDesc", "今夜设宴").el(1).whole(), 1);
  const Json gained = ask("doStateBuild");
  EXPECT_GT(gained.el(2).whole(), 0);
  constexpr int64_t kGeneral = 1000302;
  EXPECT_EQ(ask("visitSeasonStateHero", kGeneral).el(1).whole(), 1);
  const auto cityOf = [&](int64_t castle) { return rows::find(ask("getAllCityInfo").el(2), "castle_id", castle); };
  EXPECT_EQ(cityOf(1230290)["cqr_uid"].whole(), 1);        // nobody looks after it
  EXPECT_EQ(ask("rebuildCity", 1230290).el(1).whole(), 1);
  logIn("roles");                                          // another lord of the same state, without an office
  const auto general = [&] { return rows::find(ask("getSeasonStateHerosInfo").el(2), "hid", kGeneral); };
  EXPECT_EQ(general()["owner_name"].text(), "山河主人");
  EXPECT_EQ(ask("visitSeasonStateHero", kGeneral).el(1).whole(), 0);
  const Json now = ask("getStateBuildInfo").el(2);
  EXPECT_EQ(now["state_desc"].text(), "今夜设宴");
  EXPECT_EQ(now["auth_name"].text(), "山河主人");
  EXPECT_EQ(now["exp"].whole(), before["exp"].whole() + gained.el(2).whole());
  EXPECT_EQ(ask("changeStateDesc", "我说了算").el(1).whole(), 0);
  EXPECT_EQ(cityOf(1230290)["uname"].text(), "山河主人");
  wait(40 * kDay);                                         // of which the last day is made up for
  EXPECT_EQ(general()["owner"].whole(), 0);                // he has fled
  EXPECT_GT(ask("getStateBuildInfo").el(2)["exp"].whole(), now["exp"].whole());
  EXPECT_EQ(ask("getStateNoteByPage", 1, 1).el(2).size(), 10);
  logIn("beginner");
  EXPECT_EQ(ask("getStateBuildInfo").el(2)["state_desc"].text(), "新来的主公，先修好城墙。");
}

TEST_F(StatesLiveTest, KeepTheirSeatsWhoseGuardWinsBackLostTowns) {
  constexpr int64_t kForeignSeat = 1210230, kLost = 1230270;
  const auto holder = [&] { return ask("getLocalMapByPos", "230|270", 0, "").el(2).el(1)["state"].whole(); };
  EXPECT_EQ(ask("createAtkGroup", kForeignSeat).el(2).text(), "国都受禁卫保护，无法攻打");
  server.answer("test", [](server::Player& player, const Json&) {
    keepTown(player, Spot::of(kLost), Json::map({{"state", 3}, {"cqr_uid", 3}}));
    return ok();
  });
  ask("test");
  wait(kHour);
  EXPECT_EQ(holder(), 3);
  wait(kHour);
  EXPECT_EQ(holder(), 1);
  EXPECT_NE(ask("getStateNoteByPage", 1, 1).write().find(std::to_string(kLost)), std::string::npos);     // it stands in the log
}

TEST_F(StatesLiveTest, TakeBackSomeOfManyLostTownsSoThatWarsGoOn) {
  const auto lost = [](const server::Player& player) { return std::ssize(server::lostTowns(player, 2)) + std::ssize(server::lostTowns(player, 3)); };
  int64_t before = 0, after = 0;
  server.answer("test", [&](server::Player& player, const Json&) {
    for (const Json& place : server::Realm{player}.places())
      if (const Land town{place}; server::isTown(town) && town.state() > 1 && !server::hasLord(town))
        keepTown(player, town.spot(), Json::map({{"state", 1}, {"cqr_uid", 1}}));
    before = lost(player);
    return ok();
  });
  server.answer("count", [&](server::Player& player, const Json&) {
    after = lost(player);
    return ok();
  });
  server.answer("again", [&](server::Player& player, const Json&) {
    const int64_t left = lost(player);
    server::winBack(player);
    EXPECT_EQ(lost(player), left) << "once for all lords who play";
    return ok();
  });
  ask("test");
  for (int hour = 0; hour < 4; ++hour) wait(kHour), ask("again");
  ask("count");
  EXPECT_GT(before, 50);
  EXPECT_LT(after, before * 95 / 100);
  EXPECT_GT(after, before * 3 / 4);
}

}  // namespace
