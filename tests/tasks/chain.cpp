// The way of a new lord through his tasks, by the commands of the local game alone: each can be done when it comes, and is known to be done.
#include <gtest/gtest.h>

#include "engine/time.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/player/hero.h"
#include "game/world/land.h"
#include "server/clock.h"
#include "server/commands/buildings/barracks.h"
#include "server/commands/tasks/progress.h"
#include "server/commands/world/lands.h"
#include "server/fight.h"
#include "server/mail.h"
#include "server/pieces.h"
#include "server/purse.h"
#include "tests/stage.h"

namespace {

class TaskChain : public Stage {
 protected:
  TaskChain() {
    lord.everybody = &everybody;
    everybody.there = [] { return std::vector<server::Player*>(); };
  }

  Json say(std::string_view command, const Json& arguments = Json::array()) {
    const server::Command::Answer* const code = server::Command::find(command);
    const Json reply = code ? (*code)(lord, arguments) : lord.world[command];
    EXPECT_EQ(reply.el(1), Json(1)) << command << arguments.write() << reply.write();
    return reply;
  }
  void wait(int64_t seconds) {
    Time::advance(static_cast<double>(seconds));
    workOff(lord);
  }

  void raise(int64_t pos, int64_t level) {
    constexpr int64_t kPoor = 100, kFirstEvening = 20;
    // Until the twentieth level his tasks have brought what the next one costs; from then on he levies, hour by hour.
    const int patience = lord.data("getPlayerInfo")["ulevel"].whole() < kFirstEvening ? 0 : 48;
    while (true) {
      const char* const list = pos > 100 ? "getAllResBuildingInfo" : "getBuildingInfo";
      if (rows::find(say(list).el(2), "building_pos", pos)["building_level"].whole() >= level || HasFailure()) return;
      for (int hours = 0; (*server::Command::find("doBuildingLvUp"))(lord, Json::array({pos, 0})).el(1).whole() == kPoor; ++hours) {
        ASSERT_LT(hours, patience) << "too dear: " << pos;
        wait(3600), say("doTax");
      }
      wait(rows::find(say("getBuildingTeamInfo").el(2), "building_pos", pos)["finish_left_ts"].whole());
    }
  }
  void recruit(int64_t troop, int64_t count) {
    const int64_t barracks = 20 + troop;
    const double speed = ConfigData::row("lv_barr", lord.world["buildings"][std::to_string(barracks)].whole())["barr_speed"].real();
    const auto minutes = static_cast<int64_t>(std::ceil(static_cast<double>(count) / speed));
    say("doSoldierBuy", Json::array({troop, minutes, barracks}));
    if (hurried) return finishRecruits(barracks, minutes);
  }
  void finishRecruits(int64_t barracks, int64_t minutes) {
    wait(minutes * 60);
    say("gainSoldiers", Json::array({barracks}));
  }
  void research(int64_t tech) {
    const Json plan = ConfigData::row("tech", tech);
    if (rows::find(lord.data("getTechFinishedInfo"), "tid", tech)) return;
    if (plan["tidneed"].whole()) research(plan["tidneed"].whole());
    for (int64_t step = 0; step < plan["totalstep"].whole() && !HasFailure(); ++step) {
      say("addRes2Tech", Json::array({tech}));
      wait(plan["needtime"].whole());
      say("gainTech");
    }
  }
  std::string army() {                                     // at full strength, while the barracks keep room for what a task asks
    constexpr int kFoot = 301, kEnough = 1000, kAsked = 200;
    const int64_t room = server::roomForSoldiers(lord, SoldierType::FOOT) - kAsked;
    if (held(lord, kFoot) < kEnough && room > 0) recruit(SoldierType::FOOT, std::min<int64_t>(room, kEnough));
    std::string ids;
    for (const Json& hero : lord.world["heroes"])
      if (hero["enable"].as<Duty>() == Duty::Army) ids += (ids.empty() ? "" : ",") + hero["h_id"].text();
    say("addHerosSoldier", Json::array({ids}));
    return ids;
  }
  void feed() {                                            // what he has been given, shared out
    for (bool fed = true; fed;) {
      fed = false;
      for (const Json& hero : Json(lord.world["heroes"])) {
        if (held(lord, kPill) == 0) return;
        fed = (*server::Command::find("useItem"))(lord, Json::array({kPill, 1, hero["h_id"]})).el(1).whole() == 1 || fed;
      }
    }
  }
  void march(const std::function<bool(const Json& land)>& wanted) {        // to the nearest of them, and home
    const Spot home = Spot::of(lord.data("getPlayerInfo")["castle_id"]);
    Json best;
    double least = 1e9;
    constexpr int kSight = 30;
    const server::Realm realm{lord};
    for (int x = home.x - kSight; x <= home.x + kSight; ++x)
      for (int y = home.y - kSight; y <= home.y + kSight; ++y) {
        const double away = std::hypot(x - home.x, y - home.y);
        if (away >= least) continue;
        if (const Json land = realm.at({x, y}); land && wanted(land)) best = land, least = away;
      }
    ASSERT_TRUE(best);
    say("doAtkCastle", Json::array({best["castle_id"], army()}));
    for (int hours = 0; lord.world["armies"].size() > 0 && hours < 24; ++hours) wait(3600);
  }

  void grow(int64_t level) {                               // by building whatever can be built, then by beating the same enemies again
    constexpr int64_t kKeepUp[] = {21, 22, 23, 11, 12, 13, 14, 101, 102, 201, 301, 302, 103, 203, 303}, kRest = 3000;
    const auto isThere = [&] { return lord.data("getPlayerInfo")["ulevel"].whole() >= level || HasFailure(); };
    for (int64_t storey = 1; !isThere() && storey <= lord.world["buildings"]["10"].whole(); ++storey)
      for (const int64_t pos : kKeepUp) raise(pos, storey);
    while (!isThere()) {
      wait(kRest);
      say("getPlayerInfo");                                // stamina has come back
      say("atkMission", Json::array({lord.data("getPlayerInfo")["mission"]["umid"].whole() - 1, army()}));
    }
  }

  void work(const Json& task) {
    const std::vector<int64_t> need = numbers(task["typeneed"].text(), '|');
    switch (const int type = task["type"].as<int>()) {
      case 1:
      case 103: return raise(need[0], need[1]);
      case 2: return raise(need[0] * 100 + need[1], 1);
      case 1009: return raise(need[0] * 100 + 1, need[1]);
      case 21:
      case 25: return research(need[0]);
      case 23: {                                           // in place of another, where all are taken
        constexpr int kWeakest = 25;
        const bool isFull = numbers(army()).size() == 3;
        return void(say("doEnableHeroBattle", Json::array({need[0], isFull ? kWeakest : 0, 0})));
      }
      case 28: return grow(need[0]);
      case 30:
        say("combEquip", Json::array({need[0]}));
        wait(3600);
        return void(say("gainCombEquip"));
      case 31: return void(say("putOnEquip", Json::array({need[0], server::pieces(lord, EQUIPMENT).el(1)["ue_id"]})));
      case 104: return void(say("unlockStoryBuilding", Json::array({fmt::format("field_{}_{}", need[0] / 100, need[0] % 100)})));
      case 1002: return recruit(1, 50);
      case 1007: raise(20 + need[0], 1); return recruit(need[0], need[1]);
      case 100003:
        hurried = true;
        say("useAdvaceItem", Json::array({13001, 1, 2, 21}));
        return finishRecruits(21, 60);
      case 100004: return void(say("doTax"));
      case 100027: return void(say("changeUserNameByNewUser", Json::array({"初来乍到", 3, 1})));
      case 1008:
        while (rows::find(lord.world["heroes"], "h_id", need[0])["h_lv"].whole() < need[1] && !HasFailure()) {
          EXPECT_GT(held(lord, kPill), 0) << "none was given just before";
          say("useItem", Json::array({kPill, 1, need[0]}));
        }
        return;
      case 100031: return void(say("doOfficeLvUp"));
      case 34: return march([&](const Json& land) { return land["land_type"].whole() == 201 && land["land_lv"].whole() == need[0]; });
      case 1001: say("createAtkUserGroup", Json::array({need[0], army(), 1})); return wait(3600);
      case 1000: return march([](const Json& land) { return land["land_type"].whole() / 100 == 3; });
      case 5:
        feed();
        while (held(lord, STAMINA) < 10 && !HasFailure()) say("useItem", Json::array({14002, 1, 0}));   // an osmanthus wine
        for (int64_t next = 0; (next = lord.data("getPlayerInfo")["mission"]["umid"].whole()) <= need[0] && !HasFailure();) {
          say("atkMission", Json::array({next, army()}));
          ASSERT_GT(lord.data("getPlayerInfo")["mission"]["umid"].whole(), next) << "a lost fight";
        }
        return;
      case 1015: return branch();
      default: return void(say("finishSpecialTask", Json::array({type})));
    }
  }
  void branch() {                                          // the first that he can have, as any player would
    constexpr int64_t kStores = 1310;
    const std::vector<int64_t> need = numbers(ConfigData::row("guide", kStores)["typeneed"].text(), '|');
    raise(need[0], need[1]);
    say("getBranchTaskReward", Json::array({kStores}));
  }

  Json task() { return rows::find(say("getAllTaskInfo").el(2), "gtype", 0); }
  void follow(const Json& current) {
    SCOPED_TRACE(ConfigData::row("guide", current["step"].whole())["desc"].text());
    work(current);
    pay(lord, fmt::format("{}|{}", kPill, held(lord, kPill)));             // to a hero of whom no task knows
    say("getTaskReward", Json::array({10000, current["step"]}));
  }
  int lostOfAHundred(int64_t mission) {
    const server::Troops own = server::troopsOf(lord, numbers(army()));
    const server::Troops foes = server::troopsOf(Json::map(), ConfigData::row("mission", mission)["monst"].text());
    int lost = 0;
    for (int64_t number = 1; number <= 100; ++number) lost += server::fight("pve", own, foes, number)["win"].flag() ? 0 : 1;
    return lost;
  }

  static constexpr int kPill = 14009;
  server::Player everybody{0, "everybody"}, lord{20001, "new"};
  bool hurried = false;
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
  EXPECT_GT(lostOfAHundred(kMission), 20);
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

TEST_F(TaskChain, BuildersWhoGoOnByThemselvesBeginWithHisTask) {
  constexpr int kMarket = 297;
  lord.world.set("buildings", Json::map({{"10", 9}, {"21", 1}}));
  lord.world.set("tasks", Json::array({kMarket}));
  lord.line = [](int, std::string_view) {};
  give(lord, "1|1000,2|1000,23|30");
  say("getAllTaskInfo");
  say("enableAutoBuildingLvUp");
  EXPECT_FALSE(rows::find(say("getBuildingTeamInfo").el(2), "isused", 1)) << "they save for it";
  give(lord, "1|90000,2|90000");
  wait(30);                                                // they look again, for they are still asked to
  EXPECT_TRUE(rows::find(say("getBuildingTeamInfo").el(2), "building_pos", 15)["isused"].flag());
  raise(15, 1);
  EXPECT_GT(say("getBuildingTeamInfo").el(2).el(1)["building_pos"].whole(), 100) << "then the fields, which nourish the city";
}

TEST_F(TaskChain, BuildersLeaveAloneWhatALordSavesForOverDays) {
  constexpr int kPalace = 692, kBarracks = 21, kSaved = 900'000;
  lord.world.set("buildings", Json::map({{"10", 26}, {"21", 9}}));
  lord.world.set("tasks", Json::array({kPalace}));
  lord.set("getPlayerInfo", "ulevel", 125);
  give(lord, "1|1000000,2|1000000,23|30");
  say("getAllTaskInfo");
  say("doBuildingLvUp", Json::array({kBarracks, 0}));
  say("enableAutoBuildingLvUp");
  wait(86400);
  EXPECT_EQ(lord.levelOf(kBarracks), 10);
  EXPECT_GT(held(lord, SILVER), kSaved);
}

TEST_F(TaskChain, WhatGrownLordsAreAskedForNextLiesNear) {
  constexpr int64_t kTasks = 40, kLevels = 6;              // of the lord, some days
  for (const char* const kind : {"rich", "season", "war"}) {
    const server::Player grown{20002, kind};
    const int64_t first = grown.world["tasks"].el(1).whole();
    int64_t level = grown.profile().level(), palace = grown.levelOf(BuildingType::PALACE), left = kTasks;
    for (const Json& guide : ConfigData::rows("guide")) {
      if (guide["gtype"].whole() != 0 || guide["step"].whole() < first || left-- <= 0) continue;
      SCOPED_TRACE(fmt::format("{}: {}", kind, guide["desc"].text()));
      const std::vector<int64_t> need = numbers(guide["typeneed"].text(), '|');
      int64_t& own = guide["type"].whole() == 28 ? level : palace;
      if (guide["type"].whole() != 28 && guide["type"].whole() != 103) continue;
      EXPECT_LE(need.back(), own + (&own == &level ? kLevels : 1));
      own = std::max(own, need.back());
    }
  }
}

TEST_F(TaskChain, GoesOnForWhoLacksTheHeroThatATaskNames) {
  constexpr int kOfHisHero = 193, kOnTheMap = 100000;
  lord.world.set("tasks", Json::array({kOfHisHero, kOnTheMap}));
  lord.world.set("heroes", Json::parse(R"([{"h_id": 25, "h_lv": 9}])"));
  EXPECT_FALSE(task()["finished"].flag());
  lord.world.set("heroes", Json::parse(R"([{"h_id": 25, "h_lv": 10}])"));
  say("getTaskReward", Json::array({10000, kOfHisHero}));
  EXPECT_EQ(std::ranges::count(lord.world["tasks"], Json(kOnTheMap)), 1) << "a line that he is on begins anew";
}

TEST_F(TaskChain, WhatLiesAroundHisCastleIsGatheredAsWell) {
  constexpr int kGather = 300;
  lord.world.set("tasks", Json::array({kGather}));
  say("getUserMapRes");
  EXPECT_FALSE(finishedTask(lord, kGather));
  say("doUserMapResCollect", Json::array({1}));
  EXPECT_TRUE(finishedTask(lord, kGather));
}

TEST_F(TaskChain, StraySoldiersJoinWhoRecruitsNobody) {
  constexpr int kFoot = 301;
  lord.world.set(
      "places",
      Json::parse(R"([{"pindex": 1, "land_type": 512, "resid": 4, "output": "56|1", "cost": "", "is_collect": 1, "end_ts": 0, "need_ts": 0}])"));
  const int64_t before = held(lord, kFoot);
  say("gainUserMapResCollect", Json::array({1}));
  EXPECT_GT(held(lord, kFoot), before);
}

TEST_F(TaskChain, ATownThatHisStateTakesIsAGoalReached) {
  constexpr int kCamp = 100005, kLevel = 2, kLongest = 7200;             // the town may lie far away
  lord.world.set("tasks", Json::array({kCamp}));
  say("createUinfo", Json::array({0, 0, 1}));
  lord.set("getPlayerInfo", "ulevel", 45);                 // younger ones may not go
  const Json state = lord.data("getPlayerInfo")["ustate"];
  for (const Json& place : server::Realm{lord}.places())
    if (const Land town{place}; town.type() == LandType::TOWN && town.level() == kLevel && town.state() != state.whole() && !town.isProtected()) {
      EXPECT_FALSE(finishedTask(lord, kCamp));
      lord.world.set("heroes", Json::parse(R"([{"h_id": 25, "h_lv": 1, "enable": 1}])"));
      say("addToGroup", Json::array({say("createAtkGroup", Json::array({town.castleId()})).el(2), "25"}));
      break;
    }
  wait(kLongest);
  EXPECT_TRUE(finishedTask(lord, kCamp));
}

}  // namespace
