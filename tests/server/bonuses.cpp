// What runs for a day changes what a lord does in the local game.
#include "server/bonuses.h"

#include "game/config/ids.h"
#include "server/commands/battle/city_fights.h"
#include "server/commands/city/fields.h"
#include "tests/stage.h"

namespace {

using namespace server;

struct BonusTest : Stage {
  Player everybody{0, "everybody"};

  std::unique_ptr<Player> lordOn(int64_t activity) {       // it runs on every day of his week
    auto lord = std::make_unique<Player>(1, "rich");
    Json week = Json::array();
    for (int day = 0; day < 7; ++day) week.add(Json::array({activity}));
    lord->world.set("bonusesOfTheWeek", week);
    lord->everybody = &everybody;
    return lord;
  }
  static constexpr int64_t kArcher = 2000304, kRider = 2000305, kFoot = 2000306;
  static Json fightOver(const Player& lord, const std::vector<int64_t>& army, int64_t number) {
    const Troops own = troopsOf(lord, army);
    return cityFight(lord, "castle", own, {Json::map({{"t", 1}}), own.heroes, own.rows}, number);   // a garrison as strong, whom no bonus helps
  }
  static int64_t success(const Player& lord, const std::vector<int64_t>& army) {      // in first rounds, where luck is the same
    int64_t sum = 0;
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
  for (const auto& [activity, resource] : {std::pair(131, 3), {132, 1}, {133, 2}, {134, 4}})
    EXPECT_EQ(yieldOfALevy(*lordOn(activity)).el(resource).whole(), before.el(resource).whole() + base[std::to_string(resource)].whole()) << activity;
  EXPECT_DOUBLE_EQ(hiringRate(*lordOn(140), SoldierType::FOOT), hiringRate(*usual, SoldierType::FOOT) + 1);
}

TEST_F(BonusTest, OfADayHelpInFightsOverCities) {
  const std::unique_ptr<Player> usual = lordOn(0);
  const std::pair<int, std::vector<int64_t>> kHelped[] = {{340, {kRider}}, {341, {kFoot}}, {342, {kArcher}}, {343, {kArcher, kRider, kFoot}}};
  for (const auto& [activity, army] : kHelped) EXPECT_GT(success(*lordOn(activity), army), success(*usual, army)) << activity;
  EXPECT_GT(leftOf(*lordOn(344)), leftOf(*usual));
  EXPECT_NE(fightOver(*lordOn(345), {kArcher, kFoot}, 7).write(), fightOver(*usual, {kArcher, kFoot}, 7).write());
}
