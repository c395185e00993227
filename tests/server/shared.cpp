// What accounts have in common: one finds the records of the other, and they are people for each other.
#include <set>

#include "engine/time.h"
#include "game/chat/chat.h"
#include "game/chat/chat_types.h"
#include "game/chat/links.h"
#include "game/config/ids.h"
#include "game/config/mail_types.h"
#include "game/config/spot.h"
#include "game/core/rows.h"
#include "game/net/pushes.h"
#include "server/game_time.h"
#include "server/mail.h"
#include "server/today.h"
#include "tests/server/asking.h"

namespace {

constexpr int64_t kRich = 1001, kAlly = 1009;              // both serve the first state

struct SharedTest : AskingStage {
  void follow(LinkType::Id kind) {                         // the latest of that kind in the chat
    DialogManager.closeAllDialog();
    const auto& lines = Chat::lines(ChannelType::COUNTRY);
    const auto link = std::find_if(lines.rbegin(), lines.rend(), [kind](const Chat::Line& line) { return line.message.type() == kind; });
    ASSERT_NE(link, lines.rend()) << kind;
    ASSERT_TRUE(isLink(link->message)) << kind;
    openLink(link->message, part("btn_chat"));
    pass(0.5);
  }
};

TEST_F(SharedTest, AFightIsReadAndWatchedByAnotherAccount) {
  constexpr int64_t kLost = 168, kKept = 166, kDefended = 164, kScouted = 165, kGathered = 122, kOwner = 1'000'000 * kRich;
  const Json duels = ask("getPersonalArenaRecord").el(2), duel = duels.el(1), told = ask("getPersonalArenaReport", duel["log_id"]);
  const Json own = ask("getBattleReportDetail2", kKept).el(2)["bid"];
  EXPECT_EQ(ask("shareBattleLog", kLost).el(1), Json(1));
  EXPECT_EQ(ask("shareSpyLog", kScouted).el(1), Json(1));
  EXPECT_EQ(ask("sharePersonalArenaLog", duel["log_id"]).el(1), Json(1));
  EXPECT_EQ(ask("shareResBattleLog", kGathered).el(1), Json(1));

  logIn("ally");                                           // who has fights and mails of the same numbers
  enterCity();
  follow(LinkType::BATTLE);
  EXPECT_TRUE(says("山河主人[255,262] 进攻 江上客[262,240]"));
  follow(LinkType::SCOUTING);
  EXPECT_TRUE(says("城墙等级: Lv."));
  follow(LinkType::GATHERING);
  EXPECT_TRUE(says("您的采集点[259,251]被[绿]江上客[262,240]攻陷"));
  follow(LinkType::DUEL);
  EXPECT_TRUE(says(duel["name"].text()));
  EXPECT_EQ(ask("getPersonalArenaReport", kOwner + duel["log_id"].whole()), told);
  const Json report = ask("getSharedBattleReportDetail2", kOwner + kLost, kRich).el(2);
  EXPECT_EQ(Json::parse(ask("getBattleLog", report["bid"]).el(2).text())["pInfo"]["a"]["n"].text(), "山河主人");
  EXPECT_EQ(ask("getSharedBattleReportDetail2", kOwner + kDefended, kRich).el(1), Json(0));   // he has kept that to himself
  EXPECT_EQ(ask("getBattleLog", own).el(1), Json(0));
  EXPECT_EQ(ask("getPersonalArenaBattleLog", kOwner + duels.el(2)["log_id"].whole(), "pvp1").el(1), Json(0));
}

TEST_F(SharedTest, ADuelStandsInTheRecordsOfBothLords) {
  logIn("ally");
  ask("getPersonalArenaUserInfo");
  logIn("rich");
  ask("getPersonalArenaUserInfo");
  Json ally;
  for (int page = 1; !ally && page < 6; ++page) ally = rows::find(ask("getPersonalArenaRank", page).el(3), "uid", kAlly);
  const Json log = ask("doPersonalArenaAtk", kAlly, ally["rank"]).el(2);
  EXPECT_EQ(log["pInfo"]["d"]["n"].text(), "故人西辞");
  logIn("ally");
  const Json duel = ask("getPersonalArenaRecord").el(2).el(1);
  EXPECT_EQ(std::tuple(duel["atk_uid"], duel["def_uid"], duel["result"]), std::tuple(Json(kRich), Json(kAlly), log["win"]));
  EXPECT_EQ(duel["name"].text(), "山河主人");
}

TEST_F(SharedTest, AccountsBecomeFriendsWriteAndBlock) {
  logIn("ally");
  enterCity();
  EXPECT_EQ(ask("sendFriendInviteByUname", "山河主人").el(1), Json(1));
  EXPECT_EQ(ask("sendMailToUser", kRich, "今夜同去？", 0).el(1), Json(2));
  logIn("rich");
  enterCity();
  const Json friends = ask("getFriendInfoByPage", 1).el(2), invitation = rows::find(friends, "friend_uid", kAlly);
  EXPECT_EQ(std::pair(invitation["uname"].text(), invitation["status"]), std::pair(std::string("故人西辞"), Json(1)));
  EXPECT_EQ(ask("acceptFriendInvite", kAlly).el(1), Json(1));
  EXPECT_EQ(ask("getTargetPlayerInfo", kAlly).el(2)["uname"].text(), "故人西辞");
  const Json letter = ask("getMailsInfoByPage2", 1, MailDisplayType::PRIVATE).el(2).el(1);
  EXPECT_EQ(Json::parse(letter["content"].text())["uinfo"]["uid"], Json(kAlly));
  EXPECT_EQ(ask("sendMailToUser", kAlly, "好。", letter["mid"]).el(1), Json(2));
  EXPECT_EQ(ask("blockChatUid", kAlly).el(1), Json(1));

  logIn("ally");
  EXPECT_EQ(ask("getFriendStatus", kRich).el(1), Json(0)); // they are friends
  const Json answer = ask("getMailsInfoByPage2", 1, MailDisplayType::PRIVATE).el(2).el(1);
  EXPECT_EQ(Json::parse(answer["remail"].text())["msg"].text(), "今夜同去？");
  EXPECT_EQ(ask("sendMailToUser", kRich, "几时？", answer["mid"]).el(2).text(), "对方已屏蔽您的消息");
  const Json ranking = ask("getServerRankByPage", 1).el(3);
  EXPECT_TRUE(rows::find(ranking, "uid", kRich) && rows::find(ranking, "uid", kAlly));
  ask("delFriend", kRich);
  logIn("rich");
  EXPECT_EQ(ask("getFriendStatus", kAlly).el(1), Json(1));
}

TEST_F(SharedTest, AnOpenListIsReadAnewWhenSomebodyAccepts) {
  constexpr int kStranger = 2040;
  logIn("rich");
  int64_t accepted = 0;
  session().on(EventName::FRIEND_APPLY, [&](const Json& uid) { accepted = uid.whole(); });
  EXPECT_EQ(ask("sendFriendInvite", kStranger).el(1), Json(1));
  pass(50);
  EXPECT_EQ(accepted, kStranger);
  EXPECT_EQ(ask("getFriendStatus", kStranger).el(1), Json(0));
}

TEST_F(SharedTest, NobodyFillsTheBoxOfAnotherLord) {
  constexpr int kSent = 60, kKept = 50;
  server.answer("box", [](server::Player& player, const Json&) { return ok(server::mailsOf(player)); });
  const auto box = [this] { return ask("box").el(2); };
  const auto letters = [](const Json& all) {
    return std::ranges::count(all, Json(MailType::PRIVATE), [](const Json& mail) { return mail["mtype"]; });
  };
  logIn("ally");
  const Json before = box();
  logIn("rich");
  EXPECT_EQ(ask("sendMailToUser", kAlly, std::string(2000, 'a'), 0).el(1), Json(0));
  for (int sent = 0; sent < kSent; ++sent) EXPECT_EQ(ask("sendMailToUser", kAlly, fmt::format("a{}", sent), 0).el(1), Json(2));
  logIn("ally");
  const Json after = box();
  EXPECT_EQ(letters(after), letters(before) + kKept);
  EXPECT_EQ(after.size(), before.size() + kKept);
  EXPECT_EQ(Json::parse(after.el(1)["content"].text())["msg"].text(), "a59");
}

TEST_F(SharedTest, AYoungLordServesAMasterWhoIsRewarded) {
  logIn("beginner");
  ask("sendFriendInvite", kRich);
  logIn("rich");
  EXPECT_EQ(ask("acceptFriendInvite", 1002).el(1), Json(1));
  logIn("beginner");
  EXPECT_EQ(ask("bindMaster", kRich).el(2)["master_uinfo"]["uname"].text(), "山河主人");
  EXPECT_EQ(ask("gainBindMasterReward").el(1), Json(1));
  EXPECT_EQ(ask("gainBindMasterReward").el(1), Json(0));
  logIn("rich");
  EXPECT_TRUE(rows::find(ask("getDiscipleInfoByPage", 1).el(2), "disciple_uid", 1002));
  ask("getAllAct143Info");
  const auto grown = [this] { return rows::find(ask("getAct143Info").el(2), "id", 2)["dovalue"].whole(); };    // to level 35
  const int64_t before = grown();
  Time::advance(12 * 86400);
  ask("getAllAct143Info");
  EXPECT_GT(grown(), before);
  constexpr int kMoreThanOnce = 20;
  Json last;
  for (int time = 0; time < kMoreThanOnce; ++time) last = ask("getAct143Reward", "1.5");                // it counts as 1, however it is written
  EXPECT_EQ(last.el(1), Json(0));
}

TEST_F(SharedTest, TheCastleOfAnotherAccountIsScoutedAndRobbed) {
  constexpr int64_t kYoung = 1002, kStore = 900'000, kWall = 4;
  constexpr int kHome = 1126070;
  const auto silver = [this] { return ask("getUserResource").el(2)["num_coin"].whole(); };
  server.answer("test", [](server::Player& player, const Json&) {
    player.set("getPlayerInfo", "protect_ts", 0);
    player.set("getUserResource", "num_coin", kStore);
    player.set("buildings", std::to_string(BuildingType::WALL), kWall);
    return ok();
  });
  logIn("beginner");
  ask("test");
  logIn("rich");
  EXPECT_EQ(ask("getLocalMapByPos", "126|70").el(2).el(1)["uid"], Json(kYoung));
  for (int time = 0; time < 3; ++time) EXPECT_EQ(ask("getTargetInfo", 126, 70, 1).el(1), Json(1));
  const Json seen = Json::parse(ask("getMailsInfoInit2").el(2).el(1)["content"].text());
  EXPECT_EQ(seen["resInfo"]["num_coin"], Json(kStore));
  EXPECT_EQ(seen["building"].el(1)["building_level"], Json(kWall));
  ASSERT_EQ(ask("createAtkUserGroup", kHome, "2000304", 1).el(1), Json(1));
  const int64_t before = silver();

  logIn("beginner");
  const Json box = ask("getMailsInfoInit2").el(2);
  EXPECT_EQ(Json::parse(box.el(1)["content"].text())["userInfo"]["uname"].text(), "山河主人");
  EXPECT_EQ(std::ranges::count(box, Json(MailType::IVT), [](const Json& mail) { return mail["mtype"]; }), 1) << "nobody fills his box with scouts";
  EXPECT_EQ(ask("getCastleDefInfo").el(2)["group"].el(1)["atk_uname"].text(), "山河主人");
  Time::advance(400);
  pass(1);
  const int64_t lost = kStore - silver();
  EXPECT_GT(lost, 0);
  EXPECT_NE(ask("getPlayerInfo").el(2)["castle_id"], Json(kHome));
  EXPECT_EQ(ask("getCastleDefInfo").el(2)["group"].size(), 0);
  EXPECT_EQ(ask("getMailsInfoInit2").el(2).el(1)["topinfo"]["uname_atk"].text(), "山河主人");
  logIn("rich");
  EXPECT_EQ(silver(), before + lost);
}

TEST_F(SharedTest, TwoLordsShareNoFieldAndNoName) {
  std::set<int64_t> homes;
  std::set<std::string> names;
  for (const char* const name : {"rich", "war", "一位新主公", "又一位新主公"}) {
    logIn(name);
    ask("createUinfo", 0, 0, 1);
    const Json lord = ask("getPlayerInfo").el(2);
    homes.insert(lord["castle_id"].whole());
    names.insert(lord["uname"].text());
  }
  EXPECT_EQ(homes.size(), 4u);
  EXPECT_EQ(names.size(), 4u);
}

TEST_F(SharedTest, AlliesKeepWatchInTheCastleOfAnotherAccountUntilTheyAreSentHome) {
  logIn("war");
  const Json home = ask("getPlayerInfo").el(2)["castle_id"];
  const auto guests = [&] {
    std::vector<Json> all;
    for (const Json& one : ask("getCastleHelpDefendHeroInfo", home).el(2))
      if (one["uid"].whole() == kRich) all.push_back(one);
    return all;
  };
  logIn("rich");
  ASSERT_EQ(ask("heroHelpDefend", home, "2000304,2000306").el(1), Json(1));
  Time::advance(60);
  pass(1);
  logIn("war");
  ASSERT_EQ(guests().size(), 2U);
  EXPECT_EQ(ask("fireHelpHero", guests()[0]["id"]).el(1), Json(1));      // he alone
  ASSERT_EQ(guests().size(), 1U);
  const Json last = guests()[0]["hid"];
  logIn("rich");
  EXPECT_EQ(ask("backHeroHelp", last).el(1), Json(1));
  EXPECT_TRUE(guests().empty());
}

TEST_F(SharedTest, AnAllyReadsOfTheWaveThatHeHelpedToRepel) {
  constexpr int64_t kSeason = 1008;
  logIn("season");
  enterCity();                                             // where he hears of the wave
  const Json home = ask("getPlayerInfo").el(2)["castle_id"];
  logIn("ally");
  ASSERT_EQ(ask("heroHelpDefend", home, "2000304").el(1), Json(1));
  Time::advance(320);
  pass(1);
  Json report;
  for (const Json& mail : ask("getMailsInfoByPage2", 1, MailDisplayType::BATTLE).el(2))
    if (mail["topinfo"]["uid_def"].whole() == kSeason) report = mail["topinfo"];
  EXPECT_EQ(report["land_lv_atk"], Json(1));               // the first one
}

TEST_F(SharedTest, WhoKeepsWatchGoesHomeWhenTheCastleMoves) {
  constexpr int kAnywhere = 1, kBought = 2;
  logIn("war");
  const Json home = ask("getPlayerInfo").el(2)["castle_id"];
  logIn("rich");
  ASSERT_EQ(ask("heroHelpDefend", home, "2000306").el(1), Json(1));
  Time::advance(60);
  pass(1);
  const auto keepsWatch = [&] {
    return static_cast<bool>(rows::find(ask("getMyHeroBattleInfo").el(2)["in_help_defend"], "castle_id", home.whole()));
  };
  ASSERT_TRUE(keepsWatch());
  logIn("war");
  server.answer("test", [](server::Player& player, const Json&) {        // his own heroes are at home
    Json heroes = Json::array();
    for (Json hero : player.world["heroes"]) hero.remove("in_attack"), heroes.add(hero);
    player.world.set("heroes", heroes);
    return ok();
  });
  ask("test");
  const Json moved = ask("moveCastle", kAnywhere, kBought, 0, 0);
  ASSERT_EQ(moved.el(1), Json(1)) << moved.write();
  logIn("rich");
  EXPECT_FALSE(keepsWatch());
}

TEST_F(SharedTest, TheLastShareOfARareHarvestIsGivenOnce) {
  constexpr int64_t kDay = 86400, kReady = 1800, kMinutes = 19 * 60 + 5;
  const int64_t now = server::gameTime(), left = server::hourOf(now, 19) + kReady + kMinutes - now;
  Time::advance(static_cast<double>(left > 0 ? left : left + kDay));   // others have taken nineteen
  logIn("season");
  const Json state = ask("getPlayerInfo").el(2)["ustate"], city = rows::find(ask("getAct145Info").el(2)["sp_castle_info"], "state", state.whole());
  ASSERT_TRUE(city);
  logIn("ally");
  EXPECT_EQ(ask("getCastleInfo", city["castle_id"]).el(2)["sp_pro_limit_count"], Json(1));
  EXPECT_EQ(ask("gainCqrCastleSpecialOutput", city["castle_id"]).el(1), Json(1));
  logIn("season");
  EXPECT_EQ(ask("gainCqrCastleSpecialOutput", city["castle_id"]).el(2).text(), "特殊物资已被领完");
}

TEST_F(SharedTest, WhoFollowsACallTakesOneOfItsPlaces) {
  constexpr int kCaller = 1255262;
  const auto places = [this] { return ask("getLocalMapByPos", "255|262").el(2).el(1)["sms_count"].whole(); };
  ASSERT_EQ(ask("singsSummons", 45).el(1), Json(1));
  logIn("war");
  server.answer("test", [](server::Player& player, const Json&) {
    Json heroes = Json::array();
    for (Json hero : player.world["heroes"]) hero.set("in_attack", 0), heroes.add(hero);
    player.world.set("heroes", heroes);
    return ok();
  });
  ask("test");
  const int64_t before = places();
  ASSERT_EQ(ask("ACSummons", kCaller).el(1), Json(1));
  EXPECT_EQ(places(), before - 1);
}

TEST_F(SharedTest, AlliesFightInTheWarOfAnotherAccount) {
  constexpr int kTown = 1230230;
  logIn("war");
  ask("getPlayerInfo");
  logIn("rich");
  ASSERT_EQ(ask("createAtkGroup", kTown).el(1), Json(1));
  const int64_t own = rows::find(ask("getAllGroups").el(2), "aim_pos", kTown)["gtid"].whole();
  ASSERT_EQ(ask("addToGroup", own, "2000304").el(1), Json(1));
  EXPECT_EQ(ask("addToDefGroup", own, "2000306").el(1), Json(0));
  logIn("war");
  const Json war = rows::find(ask("getAllGroups").el(2), "aim_pos", kTown);
  EXPECT_NE(war["gtid"].whole(), own);                     // a number that nobody else has
  ASSERT_EQ(ask("addToGroup", war["gtid"], "2000304").el(1), Json(1));
  Time::advance(320);
  pass(1);
  EXPECT_EQ(ask("getGroupsByGtid", war["gtid"]).el(2), Json());
  for (const char* const name : {"war", "rich"}) {
    logIn(name);
    const Json report = ask("getMailsInfoByPage2", 1, MailDisplayType::BATTLE).el(2).el(1)["topinfo"];
    EXPECT_EQ(std::pair(report["castle_id_def"], report["uid_atk"]), std::pair(Json(kTown), Json(kRich))) << name;
    const Json heroes = Json::parse(ask("getBattleLog", report["bid"]).el(2).text())["hero_info"]["atk_hero"];
    EXPECT_EQ(std::ranges::count_if(heroes, [](const Json& hero) { return hero["h_id"].whole() == 2000304; }), 2) << name;
  }
}

TEST_F(SharedTest, WhoFightsForHisStateReadsThatHeHasAttacked) {
  constexpr int kTown = 1230250;                           // with whose war all begin; it is kept by who came first
  logIn("rich");
  ask("getPlayerInfo");
  logIn("war");
  const Json war = rows::find(ask("getAllGroups").el(2), "aim_pos", kTown), own = ask("getPlayerInfo").el(2)["uid"];
  ASSERT_EQ(ask("addToGroup", war["gtid"], "2000304").el(1), Json(1));
  Time::advance(3700);
  pass(1);
  const Json report = ask("getMailsInfoByPage2", 1, MailDisplayType::BATTLE).el(2).el(1)["topinfo"];
  EXPECT_EQ(std::pair(report["castle_id_def"], report["uid_atk"]), std::pair(Json(kTown), own));
}

constexpr int kFarm = 1128073;                             // near the beginner

TEST_F(SharedTest, WhoeverGathersIsSeenAndDrivenOffByAnotherAccount) {
  enum { Done = 2, DrivenOff = 3 };
  const auto send = [this](const char* hero) { EXPECT_EQ(ask("doAtkCastle", kFarm, hero).el(1), Json(1)); };
  const auto outcome = [this] { return Json::parse(ask("getMailsInfoByPage2", 1, MailDisplayType::WILD).el(2).el(1)["content"].text()); };
  logIn("beginner");
  send("2000038");
  Time::advance(200);
  pass(1);
  logIn("rich");
  EXPECT_EQ(ask("getLocalMapByPos", "128|73").el(2).el(1)["in_res_uname"], ask("getTargetPlayerInfo", 1002).el(2)["uname"]);
  EXPECT_EQ(ask("getResLandDetail", kFarm).el(2)["h_id"], Json(2000038));
  send("2000304");
  Time::advance(6000);
  pass(1);
  EXPECT_EQ(ask("getLocalMapByPos", "128|73").el(2).el(1)["uid"], Json(kRich));
  const Json reports = ask("getMailsInfoByPage2", 1, MailDisplayType::WILD).el(2);
  EXPECT_TRUE(
      std::ranges::any_of(reports, [](const Json& mail) { return mail["topinfo"]["uid_def"] == Json(1002) && mail["topinfo"]["win"].flag(); }));

  logIn("beginner");
  const Json lost = outcome();
  EXPECT_EQ(std::pair(lost["stu"], lost["pInfo"]["a"]["n"].text()), std::pair(Json(DrivenOff), std::string("山河主人")));
  EXPECT_EQ(ask("getLocalMapByPos", "128|73").el(2).el(1)["uid"], Json(kRich));
}

TEST_F(SharedTest, WhoComesSecondLeavesAFieldToAFriend) {
  static constexpr int kField = 1258266;
  const auto holder = [this] { return ask("getResLandDetail", kField).el(2); };
  logIn("season");                                         // who lives nearer
  ASSERT_EQ(ask("doAtkCastle", kField, "2000304").el(1), Json(1));
  logIn("ally");
  ASSERT_EQ(ask("doAtkCastle", kField, "2000304").el(1), Json(1));
  Time::advance(60);
  pass(1);
  EXPECT_EQ(holder()["uid"], Json(1008));
  EXPECT_EQ(ask("doAtkCastle", kField, "2000306").el(1), Json(1));      // who pays for it drives him off
  Time::advance(60);
  pass(1);
  EXPECT_TRUE(holder()["uid"] == Json(kAlly) || ask("getMailsInfoByPage2", 1, MailDisplayType::WILD).el(2).el(1)["topinfo"]["uid_def"] == Json(1008));
}

TEST_F(SharedTest, WhatFellDueOfSeveralAccountsHappensInItsOrder) {
  logIn("beginner");
  ask("doAtkCastle", kFarm, "2000038");
  Time::advance(200);
  pass(1);
  const Json there = ask("getMyHeroBattleInfo").el(2)["wild_res"].el(1);
  ASSERT_TRUE(there);
  Time::advance(static_cast<double>(there["ts_end"].whole() - there["ts_start"].whole()) - 400);
  logIn("rich");
  ASSERT_EQ(ask("doAtkCastle", kFarm, "2000304").el(1), Json(1));      // he arrives when the other one has gone
  Time::advance(86400);
  pass(1);
  logIn("beginner");
  EXPECT_EQ(Json::parse(ask("getMailsInfoByPage2", 1, MailDisplayType::WILD).el(2).el(1)["content"].text())["stu"], Json(2));
}

TEST_F(SharedTest, NeighboursSeeTheSameMarchesAndWars) {
  const auto wars = [this] {
    std::multiset<int64_t> all;
    for (const Json& war : ask("getAllGroups").el(2)) all.insert(war["aim_pos"].whole());
    return all;
  };
  logIn("war");
  ask("getPlayerInfo");
  logIn("rich");
  EXPECT_EQ(wars().count(1230250), 1U);                    // with which both have begun
  Time::advance(3700);
  pass(1);
  std::multiset<int64_t> seen = wars();
  const Json home = ask("getPlayerInfo").el(2)["castle_id"];
  EXPECT_FALSE(seen.empty());
  ASSERT_EQ(ask("createAtkGroup", 1230230).el(1), Json(1));
  ASSERT_EQ(ask("addToGroup", rows::find(ask("getAllGroups").el(2), "aim_pos", 1230230)["gtid"], "2000304").el(1), Json(1));
  seen.insert(1230230);
  logIn("war");
  EXPECT_EQ(wars(), seen);
  EXPECT_EQ(rows::find(ask("getAllMarchInWorldPos", Spot::of(home).area()).el(2), "castle_id_atk", home.whole())["castle_id_def"], Json(1230230));
}

TEST_F(SharedTest, AFriendJoinsTheWarForAField) {
  constexpr int kField = 1255263;
  logIn("ally");
  ask("getPlayerInfo");
  logIn("season");
  ASSERT_EQ(ask("createAreaBattle", kField).el(1), Json(1));
  logIn("ally");
  const Json joined = ask("createAreaBattle", kField).el(2), wars = ask("getPlayerGroupInfoDetailByPos", kField).el(2);
  ASSERT_EQ(wars.size(), 1);
  EXPECT_EQ(wars.el(1)["gtid"], joined);
}

TEST_F(SharedTest, AnOfficeAndANameOfTheStateAreKnownAtOnce) {
  logIn("ally");
  ask("getChiefInfo");
  logIn("season");
  ask("getChiefInfo");
  ASSERT_EQ(ask("appointGoodBoy", kAlly, 2).el(1), Json(1));
  ASSERT_EQ(ask("changeStateReignTitle", "新夏", 2).el(1), Json(1));
  logIn("ally");
  EXPECT_EQ(ask("getPlayerInfo").el(2)["uchief"], Json(2));
  EXPECT_NE(ask("getMapStep").write().find("新夏"), std::string::npos);
}

}  // namespace
