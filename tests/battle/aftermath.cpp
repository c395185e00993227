// What fights leave behind: with whom they were fought, what his heroes take home, and who stands on the wall the next time.
#include "server/commands/battle/aftermath.h"

#include "engine/time.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/player/player_ids.h"
#include "server/clock.h"
#include "server/commands/battle/city_fights.h"
#include "server/commands/battle/fights.h"
#include "server/commands/march/attacks.h"
#include "server/commands/march/raids.h"
#include "server/people.h"
#include "server/pieces.h"
#include "server/purse.h"
#include "tests/stage.h"

namespace {

using namespace server;

constexpr int64_t kArcher = 2000304, kFoot = 2000306, kGeneral = 1000201, kGuard = 2000308, kWoundedGuard = 2000205;

class Aftermath : public Stage {
 protected:
  Aftermath() { lord.everybody = &everybody; }
  Json hero(int64_t id) const { return rows::find(lord.world["heroes"], "h_id", id); }
  void change(int64_t id, const char* field, const Json& value) {
    Json all = lord.world["heroes"], row = hero(id);
    row.set(field, value);
    rows::put(all, "h_id", row);
    lord.world.set("heroes", all);
  }

  Player everybody{0, "everybody"}, lord{1001, "rich"};
};

TEST_F(Aftermath, HisHeroesTakeHomeWhatTheReportSays) {
  Troops own = troopsOf(lord, {kGeneral, kArcher});
  for (const Json& friendly : troopsOf(person(lord, 2001)).heroes) own.heroes.add(friendly);           // his first is an archer of that name, too
  Json log = fight("wild", own, troopsOf(person(lord, 2002)), 3);
  const Json fought = log["hero_info"]["atk_hero"], before[] = {hero(kGeneral), hero(kArcher)};
  const int64_t prestige = held(lord, PRESTIGE);
  const Json report = takeHome(lord, log);
  EXPECT_EQ(hero(kGeneral)["h_blood"], fought.el(1)["h_blood"]);
  EXPECT_EQ(hero(kArcher)["h_blood"], fought.el(2)["h_blood"]);
  EXPECT_EQ(held(lord, PRESTIGE) - prestige, fought.el(1)["getFace"].whole() + fought.el(2)["getFace"].whole());
  EXPECT_GT(held(lord, PRESTIGE), prestige);
  EXPECT_EQ(log["rob_info"].size(), 2);                    // what each of them has learned
  EXPECT_GT(hero(kArcher)["h_exp"].whole(), before[1]["h_exp"].whole());
  EXPECT_EQ(before[0]["loyalty"].whole() - hero(kGeneral)["loyalty"].whole(), report["state_hero_loy"][std::to_string(kGeneral)].whole());
  for (const bool won : {true, false}) {                   // only a defeat makes him less loyal
    log.set("win", won ? 1 : 0);
    EXPECT_EQ(takeHome(lord, log)["state_hero_loy"].size(), won ? 0 : 1);
  }
}

TEST_F(Aftermath, AGeneralWithoutLoyaltyGoesButNothingOfHisIsLost) {
  change(kGeneral, "loyalty", 26);
  change(kGeneral, "in_attack", 0);
  const size_t worn = pieces(lord, EQUIPMENT).size();
  changePiece(lord, EQUIPMENT, addPiece(lord, EQUIPMENT, 131)["ue_id"].whole(), [](Json& piece) { piece.set("hero_id", kGeneral); });
  Json log = fight("wild", troopsOf(lord, {kGeneral}), troopsOf(person(lord, 2002)), 3);
  log.set("win", 0);
  takeHome(lord, log);
  for (int day = 0; hero(kGeneral) && day < 60; ++day) Time::advance(86400), workOff(lord);
  EXPECT_FALSE(hero(kGeneral));
  EXPECT_EQ(pieces(lord, EQUIPMENT).size(), worn + 1);
  EXPECT_EQ(pieces(lord, EQUIPMENT, kGeneral).size(), 0);
}

TEST_F(Aftermath, DefendersStandInTheirOrder) {
  change(kArcher, "in_defend", 2);
  change(kFoot, "in_defend", 1);
  std::vector<int64_t> order;
  for (const Json& defender : garrison(lord).heroes)
    if (const int64_t id = defender["h_id"].whole(); id > kGeneral + 10000) order.push_back(id);        // no guards of the wall
  const Json guests = lord.world["guests"];
  EXPECT_EQ(order, (std::vector<int64_t>{kFoot, kArcher, kGuard, guests.el(1)["hid"].whole(), guests.el(2)["hid"].whole()}))
      << "and the other one of the guards' office lacks soldiers: " << kWoundedGuard;
}

TEST_F(Aftermath, ReportsOutlastTheCampaignAndAWeekOfRaids) {
  constexpr int kRaids = 150, kMissions = 60;
  const Troops ours = troopsOf(lord, {kArcher}), theirs = troopsOf(person(lord, 2040));
  const int64_t first = nextFight(lord);
  for (int raid = 0; raid < kRaids; ++raid) keepFight(lord, nextFight(lord), fight("castle", theirs, ours, raid));
  const int64_t last = nextFight(lord) - 1;
  for (int mission = 0; mission < kMissions; ++mission) keepFight(lord, nextFight(lord), fight("pve", ours, theirs, mission));
  EXPECT_EQ(nextFight(lord), last + 1 + kMissions);        // each has its own luck
  EXPECT_TRUE(foughtBefore(lord, first));
  EXPECT_TRUE((*Command::find("getBattleLog"))(lord, Json::array({last})).el(2));
  EXPECT_FALSE((*Command::find("getBattleLog"))(lord, Json::array({last - 20})).el(1).flag());
}

TEST_F(Aftermath, WithoutAnOrderTheBestStandFirstAsTheWallSays) {
  change(kArcher, "h_lv", 100);                            // then the other one is higher, though his number is not the lowest
  std::vector<int64_t> order;
  for (const Json& defender : garrison(lord).heroes)
    if (const int64_t id = defender["h_id"].whole(); id == kArcher || id == kFoot) order.push_back(id);
  EXPECT_EQ(order[0], kFoot);
}

TEST_F(Aftermath, AFamousGeneralFitsTheLordAndLosesLevels) {
  const Land camp{Json::map({{"land_type", LandType::FIRST_GENERAL}, {"land_lv", 1}, {"pos_x", 250}, {"pos_y", 250}, {"castle_id", 1250250}})};
  const int64_t level = lord.data("getPlayerInfo")["ulevel"].whole();
  const Json general = defendersOf(lord, camp).heroes.el(1);
  EXPECT_EQ(std::pair(general["h_name"].text(), general["h_lv"].whole()), std::pair(std::string("曹远征"), level));
  beatCamp(lord, camp);
  EXPECT_EQ(defendersOf(lord, camp).heroes.el(1)["h_lv"].whole(), level - 5);
}

TEST_F(Aftermath, AFlagKeepsSomeOfThemAway) {
  const Troops enemies = troopsOf(person(lord, 2002));
  const int64_t all = enemies.heroes.el(1)["h_blood"].whole();
  EXPECT_EQ(thinned(lord, enemies).heroes.el(1)["h_blood"].whole(), all);
  give(lord, "47|1");
  EXPECT_EQ(thinned(lord, enemies).heroes.el(1)["h_blood"].whole(), all * 8 / 10);
}

}  // namespace
