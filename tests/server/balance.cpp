// Who wins is foretold by the power that everybody reads, and nobody is so strong that nothing is left to fight. tools/bench fights tells more.
#include "engine/time.h"
#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/world/land.h"
#include "server/activities.h"
#include "server/clock.h"
#include "server/commands/wars/sides.h"
#include "server/commands/world/lands.h"
#include "server/fight.h"
#include "server/mail.h"
#include "server/people.h"
#include "tests/stage.h"

namespace {

using namespace server;

struct Balance : Stage {
  static Troops army(int64_t level, double power, int64_t heroes) {
    constexpr int64_t kFoot = 2000306;
    Json ids = Json::array();
    while (ids.size() < heroes) ids.add(kFoot);
    return troopsOf(Json::map({{"uid", 7}, {"ulevel", level}, {"upower", power}, {"heroes", ids}}));
  }
  static int wins(const Troops& one, const Troops& other) {           // of a hundred, as often the attacker as the defender
    int won = 0;
    for (int number = 1; number <= 50; ++number)
      won += fight("wild", one, other, number)["win"].as<int>() + 1 - fight("wild", other, one, number)["win"].as<int>();
    return won;
  }
  static constexpr std::pair<int64_t, double> kLords[] = {{20, 7800}, {62, 36000}, {90, 80000}, {125, 248'000}};
};

TEST_F(Balance, PowerTellsWhoWins) {
  constexpr struct {
    double more;
    int least, most;
  } kCases[] = {{1, 35, 65}, {1.2, 65, 95}, {1.5, 92, 100}};
  for (const auto& [level, power] : kLords)
    for (const auto& [more, least, most] : kCases) {
      SCOPED_TRACE(fmt::format("level {}, {} times the power", level, more));
      const int won = wins(army(level, power * more, 3), army(level, power, 3));
      EXPECT_GE(won, least);
      EXPECT_LE(won, most);
    }
}

TEST_F(Balance, TheGreaterSumWinsInOneHeroOrInMany) {
  for (const auto& [level, power] : kLords) {
    SCOPED_TRACE(level);
    const Troops strong = army(level, power, 1);
    EXPECT_GE(wins(strong, army(level, power * 0.7, 5)), 90);
    EXPECT_LE(wins(strong, army(level, power * 1.4, 5)), 10);
  }
}

TEST_F(Balance, ManyRowsOfSoldiersProtectNobody) {
  const Troops few = army(125, 90000, 1);
  Json hero = few.heroes.el(1);
  hero.set("rows", 12);
  EXPECT_NEAR(wins({few.leader, Json::array({hero})}, few), 50, 20);
}

TEST_F(Balance, EachChapterFitsTheLevelForWhichItIsMeant) {
  const auto lost = [](const Troops& own, int64_t chapter) {           // of a hundred soldiers, in the hardest fight of a chapter
    const Troops foes = troopsOf(Json::map(), ConfigData::row("mission", 6 * chapter)["monst"].text());
    double before = 0, now = 0;
    for (int number = 1; number <= 40; ++number)
      for (const Json& hero : fight("pve", own, foes, number)["hero_info"]["atk_hero"])
        before += hero["h_blood_before"].real(), now += hero["h_blood"].real();
    return 100 * (1 - now / before);
  };
  for (const auto& [level, power] : kLords) {
    SCOPED_TRACE(level);
    EXPECT_LT(lost(army(level, 1.2 * power, 4), level / 7 + 1), 30) << "three stars for whoever has raised his heroes";
    EXPECT_GT(lost(army(level, power / 2, 4), level / 7 + 1), 50);
  }
  EXPECT_GT(lost(army(125, 300'000, 4), 24), 90) << "the end is for later";
}

TEST_F(Balance, TheBestOfOtherStatesKeepUpWithHim) {
  Player everybody{0, "everybody"}, lord{1, "rich"};
  lord.everybody = &everybody;
  const Json before = people(lord);
  constexpr int64_t kPower = 500'000;
  keepUp(lord, kPower);
  const Json after = people(lord);
  EXPECT_GT(after.el(1)["upower"].whole(), kPower);
  EXPECT_LT(after.el(2)["upower"].whole(), kPower);
  for (const Json& who : after)
    if (who["ustate"].whole() == lord.profile().state()) EXPECT_EQ(who["upower"], rows::find(before, "uid", who["uid"].whole())["upower"]);
  keepUp(lord, 2000);                                      // a newcomer changes nobody
  EXPECT_EQ(people(lord), after);
}

TEST_F(Balance, OthersGrowWithTheDaysButNobodyWhomABeginnerMeets) {
  constexpr int64_t kDays = 38, kCalm = 490'000, kYoung = 70;            // the power of a calm player by then
  Player everybody{0, "everybody"}, lord{1, "rich"};
  lord.everybody = &everybody;
  const Json before = people(lord);
  Time::advance(kDays * 86400);
  int equals = 0;
  for (const Json& was : before) {
    SCOPED_TRACE(was["uname"].text());
    const Json now = person(lord, was["uid"].whole());
    if (was["ulevel"].whole() <= kYoung)
      EXPECT_EQ(now, was);
    else
      EXPECT_GT(now["ulevel"].whole(), was["ulevel"].whole());
    EXPECT_LE(now["upower"].whole(), kCalm) << "thrones are for who plays";
    equals += std::abs(now["upower"].whole() - kCalm) < kCalm / 10;
  }
  EXPECT_GE(equals, 4);
  const Spot seat = Spot::of(people(lord).el(1)["castle_id"]);
  (*Command::find("getTargetInfo"))(lord, Json::array({seat.x, seat.y, 3}));
  const Json seen = Json::parse(mailsOf(lord).el(1)["content"].text());
  EXPECT_EQ(seen["building"].el(1)["building_level"], landAt(lord, seat.castleId()).row["land_lv"]) << "no wall is higher than the palace";
}

TEST_F(Balance, WhatOthersDoInEventsDoesNotGrowWithThem) {
  constexpr int64_t kSoldiers = 309, kDays = 38, kCalm = 490'000;
  Player everybody{0, "everybody"}, lord{1, "rich"};
  lord.everybody = &everybody;
  runAllActivities(true);
  const auto most = [&lord] {                              // that anybody else has
    int64_t best = 0;
    for (const Json& who : (*Command::find("getActRankInfo"))(lord, Json::array({kSoldiers})).el(2)["rank_info"])
      if (who["uid"].whole() != lord.uid) best = std::max(best, who["value"].whole());
    return static_cast<double>(best);
  };
  const double before = most();
  Time::advance(kDays * 86400);
  keepUp(lord, kCalm);
  EXPECT_GT(before, 0);
  EXPECT_NEAR(most(), before, before / 10);
  runAllActivities(false);
}

TEST_F(Balance, ATownTellsWhoDefendsItAndManyDecide) {
  enterCity();
  asPlayer([](Player& player) {
    const auto ask = [&player](const char* command, auto... arguments) {
      return (*Command::find(command))(player, Json::array({arguments...})).el(2);
    };
    for (const Json& place : Realm{player}.places()) {
      const Land town{place};
      if (town.type() != LandType::TOWN || town.state() <= 0 || town.state() == player.profile().state() || town.isProtected()) continue;
      const Json at = town.castleId();
      const int64_t told = ask("getCastleInfo", at)["nowleft"].whole();
      const Json id = ask("createAtkGroup", at);
      if (!id) continue;
      EXPECT_EQ(ask("getGroupInfoDetailByPos", at).el(1)["def_blood"], Json(told));
      ask("addToGroup", id, "2000304,2000306");
      const int64_t end = warWith(player, id).end();
      while (player.now() < end - 60) Time::advance(30), workOff(player);
      const Json war = ask("getGroupInfoDetailByPos", at).el(1);
      EXPECT_GT(war["attackers"].size() + war["defenders"].size(), 3);
      EXPECT_NEAR(war["atk_force"].real() / war["def_force"].real(), 1, 0.3);
      return;
    }
    ADD_FAILURE() << "no state holds one";
  });
}

}  // namespace
