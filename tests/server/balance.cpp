// Who wins is foretold by the power that everybody reads, and nobody is so strong that nothing is left to fight. tools/bench fights tells more.
#include "engine/time.h"
#include "game/core/rows.h"
#include "game/world/land.h"
#include "server/commands/march/attacks.h"
#include "server/commands/wars/sides.h"
#include "server/commands/world/lands.h"
#include "server/fight.h"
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
  static constexpr std::pair<int64_t, double> kLords[] = {{5, 1500}, {20, 6000}, {60, 28000}, {125, 180000}};
};

TEST_F(Balance, PowerTellsWhoWins) {
  constexpr struct {
    double more;
    int least, most;
  } kCases[] = {{1, 35, 65}, {1.1, 60, 92}, {1.5, 97, 100}};
  for (const auto& [level, power] : kLords)
    for (const auto& [more, least, most] : kCases) {
      SCOPED_TRACE(fmt::format("level {}, {} times the power", level, more));
      const int won = wins(army(level, power * more, 3), army(level, power, 3));
      EXPECT_GE(won, least);
      EXPECT_LE(won, most);
    }
}

TEST_F(Balance, WhoIsTwiceAsStrongIsWornDown) {
  for (const auto& [level, power] : kLords) {
    SCOPED_TRACE(level);
    const Troops strong = army(level, 2 * power, 1);
    EXPECT_EQ(wins(strong, army(level, power, 1)), 100);
    EXPECT_GE(wins(strong, army(level, 2 * power, 2)), 85);
    EXPECT_LE(wins(strong, army(level, 4 * power, 4)), 30);
  }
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

TEST_F(Balance, StatesDefendTheirTownsOfTheSeason) {
  enterCity("season");
  asPlayer([](Player& player) {
    const auto ask = [&player](const char* command, const Json& castle) { return (*Command::find(command))(player, Json::array({castle})); };
    for (const Json& place : Realm{player}.places()) {
      const Land town{place};
      if (town.type() != LandType::NEW_FAMOUS || town.state() <= 0 || town.state() == player.profile().state()) continue;
      if (ask("createAtkGroup", town.castleId()).el(1).whole() != 1) continue;
      constexpr int kMinutes = 4;
      Time::advance(60 * kMinutes);
      const Json war = ask("getGroupInfoDetailByPos", town.castleId()).el(2).el(1);
      EXPECT_GT(war["def_blood"].whole(), 2 * soldiersOf(defendersOf(player, town).heroes));
      EXPECT_GT(war["def_force"].whole(), war["atk_force"].whole()) << "nobody has joined him";
      return;
    }
    ADD_FAILURE() << "no state holds one";
  });
}

}  // namespace
