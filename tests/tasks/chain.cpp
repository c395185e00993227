// The way of a new lord through his tasks, by the commands of the local game alone: each can be done when it comes, and is known to be done.
#include <gtest/gtest.h>

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/world/land.h"
#include "server/commands/world/lands.h"
#include "server/fight.h"
#include "server/mail.h"
#include "server/purse.h"
#include "server/tasks.h"
#include "tests/stage.h"
#include "tests/tasks/steward.h"

namespace {

class TaskChain : public Stage, protected Steward {
 protected:
  TaskChain() : Steward(newcomer) {
    newcomer.everybody = &everybody;
    everybody.there = [] { return std::vector<server::Player*>(); };
  }

  int lostOfAHundred(int64_t mission) {
    const server::Troops own = server::troopsOf(lord, numbers(army()));
    const server::Troops foes = server::troopsOf(Json::map(), ConfigData::row("mission", mission)["monst"].text());
    int lost = 0;
    for (int64_t number = 1; number <= 100; ++number) lost += server::fight("pve", own, foes, number)["win"].flag() ? 0 : 1;
    return lost;
  }

  server::Player everybody{0, "everybody"}, newcomer{20001, "new"};
};

TEST_F(TaskChain, CanBePlayedToTheThirtiethLevel) {
  constexpr int kMost = 100, kLevel = 30;
  say("createUinfo", Json::array({0, 0, 1}));
  for (int tasks = 0; tasks < kMost && lord.data("getPlayerInfo")["ulevel"].whole() < kLevel; ++tasks) {
    follow(task());
    if (HasFailure()) return;
  }
  EXPECT_GE(lord.data("getPlayerInfo")["ulevel"].whole(), kLevel);
  EXPECT_NE(everybody.world["said"].write().find("初来乍到"), std::string::npos) << "nobody has greeted him";
  EXPECT_NE(mailsOf(lord).write().find("借你两百人"), std::string::npos) << "nobody has helped him";
}

TEST_F(TaskChain, AsksForHeroesWithoutWhomTheSecondChapterIsLost) {
  constexpr int kMission = 8, kNewest = 2000018;
  say("createUinfo", Json::array({0, 0, 1}));
  for (Json next = task(); next["type"].whole() != 5 || next["typeneed"].whole() != kMission; next = task()) {
    follow(next);
    if (HasFailure()) return;
  }
  EXPECT_LT(lostOfAHundred(kMission), 10);
  Json heroes = Json::array();                             // as fights alone teach them
  for (Json hero : lord.world["heroes"]) hero.set("h_lv", hero["h_id"].whole() == kNewest ? 1 : 6), heroes.add(hero);
  lord.world.set("heroes", heroes);
  EXPECT_GT(lostOfAHundred(kMission), 60);
}

TEST_F(TaskChain, SmallBuildingsTeachAGrownLordLittle) {
  const auto partLearned = [this](int64_t level, int64_t pos, int64_t storey) {           // of what his next level takes
    lord.set("getPlayerInfo", "ulevel", level);
    lord.set("getPlayerInfo", "uexp", 0);
    raise(pos, storey);
    return lord.data("getPlayerInfo")["uexp"].real() / ConfigData::row("lv_role", level)["role_exp"].real();
  };
  give(lord, "1|9000000,2|9000000");
  lord.world.set("buildings", Json::map({{"10", 4}, {"29", 1}}));
  EXPECT_NEAR(partLearned(8, 13, 1), 0.2, 0.01);
  lord.world.set("buildings", Json::map({{"10", 19}, {"29", 1}}));
  EXPECT_LT(partLearned(64, 14, 1), 0.005);
  EXPECT_GT(partLearned(64, 10, 20), 0.03);
}

TEST_F(TaskChain, FieldsGoOnBehindThoseOfTheCampaign) {
  const auto field = [this](int64_t pos) { return rows::find(say("getAllResBuildingInfo").el(2), "building_pos", pos); };
  lord.world.set("buildings", Json::map({{"10", 20}}));
  EXPECT_FALSE(field(109));
  lord.set("getPlayerInfo", "mission", Json::map({{"umid", 40}}));
  EXPECT_EQ(field(108)["is_unlock"], Json(1));
  EXPECT_EQ(field(109)["is_unlock"], Json(0));
  EXPECT_FALSE(field(110));
  give(lord, "30001|10");
  say("unLockResBuilding", Json::array({109}));
  EXPECT_TRUE(field(110));
}

TEST_F(TaskChain, WhatLiesAroundHisCastleIsGatheredAsWell) {
  constexpr int kGather = 300;
  lord.world.set("tasks", Json::array({kGather}));
  say("getUserMapRes");
  EXPECT_FALSE(finishedTask(lord, kGather));
  say("doUserMapResCollect", Json::array({1}));
  EXPECT_TRUE(finishedTask(lord, kGather));
}

TEST_F(TaskChain, ATownThatHisStateTakesIsAGoalReached) {
  constexpr int kCamp = 100005, kLevel = 2, kLongest = 7200;             // the town may lie far away
  lord.world.set("tasks", Json::array({kCamp}));
  say("createUinfo", Json::array({0, 0, 1}));
  const Json state = lord.data("getPlayerInfo")["ustate"];
  for (const Json& place : server::Realm{lord}.places())
    if (const Land town{place}; town.type() == LandType::TOWN && town.level() == kLevel && town.state() != state.whole() && !town.isProtected()) {
      EXPECT_FALSE(finishedTask(lord, kCamp));
      say("createAtkGroup", Json::array({town.castleId()}));
      break;
    }
  wait(kLongest);
  EXPECT_TRUE(finishedTask(lord, kCamp));
}

}  // namespace
