// What runs for a day changes what a lord does in the local game.
#include "server/bonuses.h"

#include "game/config/ids.h"
#include "server/commands/battle/city_fights.h"
#include "server/commands/city/fields.h"
#include "server/commands/march/attacks.h"
#include "server/commands/wars/levies.h"
#include "tests/stage.h"

namespace {

using namespace server;

// Compares lords whose worlds are alike but for the activity in their calendar, with activity 0 as
// the measure for the others. Harvests, hiring, fights, loot, town output and prestige are asked
// straight from the server's functions, without a client between. Fights compared with one another
// share their number, so a difference comes from the activity and not from luck. The last test
// leaves the calendar alone and asks a command for the bonuses a lord has of his own.
struct BonusTest : Stage {
  Player everybody{0, "everybody"};

  std::unique_ptr<Player> lordOn(int64_t activity) {       // it runs alone, and for ever
    auto lord = std::make_unique<Player>(1, "rich");
    lord->world.set("runningAtFirst", Json::array());
    lord->world.set("calendar", Json::array({Json::array({activity, 0, 0, 0})}));
    // The lord keeps a bare pointer to a member of the fixture, so he must not outlive the test.
    lord->everybody = &everybody;
    return lord;
  }
  static constexpr int64_t kArcher = 2000304, kRider = 2000305, kFoot = 2000306;
  static Json fightOver(const Player& lord, const std::vector<int64_t>& army, int64_t number) {
    const Troops own = troopsOf(lord, army);
    return cityFight(lord, "castle", own, {Json::map({{"t", 1}}), own.heroes}, number);   // a garrison as strong, whom no bonus helps
  }
  static int64_t success(const Player& lord, const std::vector<int64_t>& army) {      // in first rounds, where luck is the same
    int64_t sum = 0;
    // The attackers' first values count up and the defenders' down: 120 against 100 adds 20.
    // Twenty fights are summed so that a single one does not decide.
    for (int64_t number = 1; number <= 20; ++number) {
      const Json round = fightOver(lord, army, number)["roundInfos"].el(1);
      for (const auto& [side, sign] : {std::pair("atk", 1), {"def", -1}}) sum += sign * round[side]["moveInfo"].el(1)["info"]["value"].whole();
    }
    return sum;
  }
  static int64_t leftOf(const Player& lord) {
    int64_t left = 0;
    for (const Json& hero : fightOver(lord, {kArcher, kFoot}, 7)["hero_info"]["atk_hero"]) left += hero["h_blood"].whole();
    return left;
  }
};

}  // namespace

TEST_F(BonusTest, OfADayMakeHarvestsAndRecruitsMore) {
  const std::unique_ptr<Player> usual = lordOn(0);
  const Json before = yieldOfALevy(*usual), base = outputSources(*usual).el(1)["base"];
  // The bonus is one more base on top of the usual yield, whatever else that contains: a base of
  // 100 in a yield of 130 gives 230, not 260.
  for (const auto& [activity, resource] : {std::pair(131, 3), {132, 1}, {133, 2}, {134, 4}})
    EXPECT_EQ(yieldOfALevy(*lordOn(activity)).el(resource).whole(), before.el(resource).whole() + base[std::to_string(resource)].whole()) << activity;
  EXPECT_DOUBLE_EQ(hiringRate(*lordOn(140), SoldierType::FOOT), hiringRate(*usual, SoldierType::FOOT) + 1);
}

TEST_F(BonusTest, OfADayHelpInFightsOverCities) {
  const std::unique_ptr<Player> usual = lordOn(0);
  // The armies are the soldiers that the activity is for; 343 is tried with the three kinds at
  // once.
  const std::pair<int, std::vector<int64_t>> kHelped[] = {{340, {kRider}}, {341, {kFoot}}, {342, {kArcher}}, {343, {kArcher, kRider, kFoot}}};
  for (const auto& [activity, army] : kHelped) EXPECT_GT(success(*lordOn(activity), army), success(*usual, army)) << activity;
  EXPECT_GT(leftOf(*lordOn(344)), leftOf(*usual));
  // For 345 no direction is checked, just that the written record of fight 7 is no longer the
  // same.
  EXPECT_NE(fightOver(*lordOn(345), {kArcher, kFoot}, 7).write(), fightOver(*usual, {kArcher, kFoot}, 7).write());
}

TEST_F(BonusTest, OfADayBringWhatTheyAnnounce) {
  const Land camp{Json::map({{"land_type", LandType::BANDITS}, {"land_lv", 6}})};        // certain: silver and wood; now and then a blueprint
  const auto loot = [&](int64_t activity) {
    std::string all;
    // The comma ends an entry, so that "1|2400," cannot be found in "1|24000,". Sixty draws give
    // the blueprint, which comes by chance, room to turn up.
    for (int time = 0; time < 60; ++time) all += lootOf(*lordOn(activity), camp) + ",";
    return all;
  };
  const auto brings = [](const std::string& all, const char* item) { return all.find(item) != std::string::npos; };
  const std::string usual = loot(0), resources = loot(201), plans = loot(202);
  EXPECT_TRUE(brings(usual, "1|2400,") && brings(usual, "2001|1,") && !brings(usual, "11001|1"));
  EXPECT_TRUE(brings(resources, "1|4800,") && !brings(resources, "1|2400,") && brings(resources, "2001|1,"));
  EXPECT_TRUE(brings(plans, "1|2400,") && brings(plans, "2001|2,") && !brings(plans, "2001|1,"));
  EXPECT_TRUE(brings(loot(203), "11001|1"));

  const auto makes = [this](int64_t activity) {            // how long a town works on its goods
    Json record = Json::map();
    addOutput(*lordOn(activity), {Json::map({{"land_type", LandType::TOWN}, {"land_lv", 3}, {"castle_id", 1250250}})}, record);
    return record["end_ts"].whole() - record["start_ts"].whole();
  };
  // Half the time: a town that usually takes 7200 seconds would need 3600.
  EXPECT_EQ(2 * makes(116), makes(0));

  const auto prestige = [this](int64_t activity) {
    const std::unique_ptr<Player> lord = lordOn(activity);
    const Troops own = troopsOf(*lord, {lord->world["heroes"].el(1)["h_id"].whole()});
    return stateFight(*lord, "city", own, own, 7)["hero_info"]["atk_hero"].el(1)["getFace"].whole();
  };
  // Without this the next check would also hold for two zeros.
  EXPECT_GT(prestige(0), 0);
  EXPECT_EQ(prestige(190), 2 * prestige(0));
}

TEST_F(BonusTest, OfHisOwnAreToldWhileTheyLast) {
  const std::unique_ptr<Player> lord = lordOn(0);
  // The first ends at this very second and counts as over; the second has nine seconds left and is
  // told.
  lord->setData("getUserBuffInfo",
                Json::array({Json::map({{"type", 18403}, {"end_ts", lord->now()}}), Json::map({{"type", 1}, {"end_ts", lord->now() + 9}})}));
  const Json told = (*Command::find("getUserBuffInfo"))(*lord, {}).el(2);
  ASSERT_EQ(told.size(), 1);
  EXPECT_EQ(told.el(1)["type"].whole(), 1);
}
