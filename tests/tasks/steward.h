#pragma once
#include <gtest/gtest.h>

#include "engine/time.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/player/hero.h"
#include "server/bonuses.h"
#include "server/clock.h"
#include "server/commands/world/lands.h"
#include "server/pieces.h"
#include "server/purse.h"

// Does the tasks of a new lord by the commands of the local game alone.
class Steward {
 public:
  explicit Steward(server::Player& whose) : lord(whose) {}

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
      if (rows::find(say(list).el(2), "building_pos", pos)["building_level"].whole() >= level || testing::Test::HasFailure()) return;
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
    for (int64_t step = 0; step < plan["totalstep"].whole() && !testing::Test::HasFailure(); ++step) {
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
    const auto isThere = [&] { return lord.data("getPlayerInfo")["ulevel"].whole() >= level || testing::Test::HasFailure(); };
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
        const std::vector<int64_t> serving = numbers(army());
        if (std::ranges::count(serving, need[0])) return;
        return void(say("doEnableHeroBattle", Json::array({need[0], serving.size() == 3 ? kWeakest : 0, 0})));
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
        while (rows::find(lord.world["heroes"], "h_id", need[0])["h_lv"].whole() < need[1] && !testing::Test::HasFailure()) {
          EXPECT_GT(held(lord, kPill), 0) << "none was given just before";
          say("useItem", Json::array({kPill, 1, need[0]}));
        }
        return;
      case 100030: return void(say("doOfficeLvUp"));
      case 34: return march([&](const Json& land) { return land["land_type"].whole() == 201 && land["land_lv"].whole() == need[0]; });
      case 1001: say("createAtkUserGroup", Json::array({need[0], army(), 1})); return wait(3600);
      case 1000: return march([](const Json& land) { return land["land_type"].whole() / 100 == 3; });
      case 5:
        feed();
        while (held(lord, STAMINA) < 10 && !testing::Test::HasFailure()) say("useItem", Json::array({14002, 1, 0}));   // an osmanthus wine
        for (int64_t next = 0; (next = lord.data("getPlayerInfo")["mission"]["umid"].whole()) <= need[0] && !testing::Test::HasFailure();) {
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
  void enlist() {                                          // who has joined him, as long as a place is free: his window offers it
    for (const Json& hero : Json(lord.world["heroes"]))
      if (Hero{hero}.duty() == Duty::Free) (*server::Command::find("doEnableHeroBattle"))(lord, Json::array({hero["h_id"], 0, 0}));
  }
  void follow(const Json& current) {
    SCOPED_TRACE(ConfigData::row("guide", current["step"].whole())["desc"].text());
    enlist();
    work(current);
    pay(lord, fmt::format("{}|{}", kPill, held(lord, kPill)));             // to a hero of whom no task knows
    say("getTaskReward", Json::array({10000, current["step"]}));
  }
  // His tasks up to the one that reads so, which is his next.
  void leadTo(std::string_view description) {
    constexpr int kMost = 100;
    for (int tasks = 0; tasks < kMost && !testing::Test::HasFailure(); ++tasks) {
      const Json next = task();
      if (ConfigData::row("guide", next["step"].whole())["desc"].text() == description) return;
      follow(next);
    }
    ADD_FAILURE() << "no task reads " << description;
  }

  server::Player& lord;

 private:
  static constexpr int kPill = 14009;
  bool hurried = false;
};
