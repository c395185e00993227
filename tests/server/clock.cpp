// What the local game does by itself, at its time.
#include "server/clock.h"

#include "engine/time.h"
#include "game/core/game_state.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/net/pushes.h"
#include "server/game_time.h"
#include "server/today.h"
#include "tests/stage.h"

namespace {

using namespace server;

// Plans events for players, moves the clock and checks which of them ran, in what order and at
// what time. The three handlers below write into this one string, which outlives a test and is
// therefore emptied by the fixture's constructor. Further tests look at the client's idea of the
// time, at weeks and hours in other time zones and at the seconds a lord has played today.
std::string told;                                          // of which march, and how late
// While a handler runs, player.now() is the time its event was due, so march 1 at second 60 plans
// march 11 for second 70 even if both are worked off much later.
const Later arrives{"testArrives", [](Player& player, const Json& march) {
                      told += fmt::format("{}@{} ", march.text(), player.now() % 1000);
                      if (march.whole() == 1) arrives.at(player, player.now() + 10, 11);
                      player.push(62);
                    }};

const Later returns{"testReturns", [](Player& player, const Json&) {
                      told += '.';
                      returns.at(player, player.now() + 3600);
                    }};

const Later dawdles{"testDawdles", [](Player&, const Json&) {
                      told += 'd';
                      Time::advance(1);
                    }};

struct ClockTest : Stage {
  ClockTest() { told.clear(); }
};

}  // namespace

TEST_F(ClockTest, AClientReadsItRightWhenItRunsAheadAndAnswersLate) {
  runAhead(9.5);
  server.answerLate(3);
  load();
  passLong(60);
  EXPECT_EQ(getGameState(), GameState::IN_GAME);
  EXPECT_EQ(getSvcTime(), gameTime());
  EXPECT_EQ(gameTime(), deviceTime() + 34200);
  runAhead(0);                                             // the next run, without it
  pass(10);
  EXPECT_NEAR(static_cast<double>(gameTime() - deviceTime()), 34200, 1);
}

TEST_F(ClockTest, DoesWhatIsDueAndTellsTheClient) {
  int pushes = 0;
  session().on(EventName::PUSH_STARDUST_UPDATE, [&](const Json&) { ++pushes; });
  asPlayer([](Player& player) {
    arrives.at(player, player.now() + 90, 3);
    arrives.at(player, player.now() + 60, 1);
    arrives.at(player, player.now() + 50, 2);
    // A second time for the same march replaces the first: 2 comes at 80 and not at 50.
    arrives.at(player, player.now() + 80, 2);              // held up
    arrives.at(player, player.now() + 70, 4);
    arrives.never(player, 4);
    pushAt(player, player.now() + 65, EventName::PUSH_STARDUST_UPDATE);
  });
  pass(59);
  EXPECT_EQ(told, "");
  pass(2);
  EXPECT_EQ(told, "1@60 ");
  Time::advance(3600);                                     // he was away: all comes in its order, at its time
  pass(0.1);
  EXPECT_EQ(told, "1@60 11@70 2@80 3@90 ");
  // Marches 1, 11, 2 and 3 push once each, and pushAt adds the fifth.
  EXPECT_EQ(pushes, 5);
}

TEST_F(ClockTest, ALeapOfDecadesBringsTheLastDaysOnly) {
  asPlayer([](Player& player) { returns.at(player, player.now() + 60); });
  Time::advance(3e9);
  pass(0.1);
  // An event that repeats hourly would run over 800000 times in 3e9 seconds; ten days of 24 hours
  // and one more remain.
  EXPECT_EQ(told.size(), 10u * 24 + 1);
}

TEST_F(ClockTest, WhatTakesLongLeavesRoomForOthers) {
  Player player{7, "new"};
  for (int about = 1; about <= 3; ++about) dawdles.at(player, player.now() + about, about);
  Time::advance(10);
  // The first event alone lasts a second, far over the 0.05 allowed, so the other two wait for the
  // call without a limit.
  workOff({&player}, 0.05);
  EXPECT_EQ(told, "d");
  EXPECT_TRUE(isDue({&player}));
  workOff(player);
  EXPECT_EQ(told, "ddd");
  EXPECT_FALSE(isDue({&player}));
}

TEST_F(ClockTest, OthersActFromHisEntryOn) {
  asPlayer([](Player& player) {
    player.world.set("others", Json::parse(R"([{"after": 60, "every": 100, "set": {"getCastleDefInfo": [1, "now+30"]}, "push": [62]}])"));
  });
  logIn("rich");
  int pushes = 0;
  session().on(EventName::PUSH_STARDUST_UPDATE, [&](const Json&) { ++pushes; });
  pass(61);
  EXPECT_EQ(pushes, 1);
  Json armies;
  ask(session(), Request("getCastleDefInfo"), [&](const Reply& reply) { armies = reply.el(2); });
  pass(0.2);
  // The event is due 60 seconds after his entry and adds 30 to that time, not to the 61 that have
  // passed.
  EXPECT_EQ(armies.whole(), 1'700'000'000 + 90);
  pass(200);
  EXPECT_EQ(pushes, 3);
}

// East of Greenwich a Monday begins while it is still Sunday there.
TEST(WeekOf, BeginsOnMondaysWhereverThePlayerIs) {
  // In these strings the sign is turned round: CST-8 is eight hours east of Greenwich, PST8 eight
  // hours west.
  for (const char* zone : {"UTC0", "CST-8", "NZDT-13", "PST8"}) {
    setenv("TZ", zone, 1);
    tzset();
    const int64_t monday = Time::stamp({2026, 3, 2});
    EXPECT_EQ(weekOf(monday - 1) + 1, weekOf(monday)) << zone;
    EXPECT_EQ(weekOf(monday), weekOf(monday + 7 * 86400 - 1)) << zone;
  }
  // The zone belongs to the whole process, so later tests would inherit the last one.
  setenv("TZ", "UTC0", 1);
  tzset();
}

// The last Sundays of March and October are an hour shorter and longer.
TEST(NextHour, IsThatOfTheClockAlsoWhenSummerTimeBegins) {
  setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
  tzset();
  for (const auto& [month, day] : {std::pair(3, 31), std::pair(10, 27)}) {
    // From 21:00 to 20:00 the next day it is 22 hours in March and 24 in October, so adding a
    // fixed number of seconds would miss.
    const int64_t before = Time::stamp({2024, month, day - 1, 21});
    EXPECT_EQ(nextHour(before, 20), Time::stamp({2024, month, day, 20})) << month;
    // Asked at the very hour, it gives the next day's.
    EXPECT_EQ(nextHour(Time::stamp({2024, month, day, 20}), 20), Time::stamp({2024, month, day + 1, 20})) << month;
  }
  setenv("TZ", "UTC0", 1);
  tzset();
}

TEST_F(ClockTest, CountsHowLongALordIsInTheGameToday) {
  const auto played = [this] {
    int64_t seconds = 0;
    asPlayer([&](const Player& player) { seconds = playedToday(player); });
    return seconds;
  };
  logIn("beginner");
  Time::advance(100);
  EXPECT_EQ(played(), 100);
  logIn("rich");
  Time::advance(1000);
  logIn("beginner");
  Time::advance(50);
  // 100 and 50; the 1000 seconds between went to the other lord.
  EXPECT_EQ(played(), 150);
  Time::advance(static_cast<double>(nextHour(gameTime(), 0) + 30 - gameTime()));         // he is there at midnight
  EXPECT_EQ(played(), 30);
}
