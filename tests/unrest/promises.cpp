// What those who have fought against the unrest of the land are promised for it.
#include <set>

#include "engine/time.h"
#include "game/config/mail_types.h"
#include "game/core/rows.h"
#include "game/world/land.h"
#include "server/clock.h"
#include "server/commands/march/attacks.h"
#include "server/commands/unrest/unrest.h"
#include "server/commands/world/lands.h"
#include "server/game_time.h"
#include "server/mail.h"
#include "server/marches.h"
#include "server/purse.h"
#include "server/states.h"
#include "tests/stage.h"

namespace {

using namespace server;
constexpr int64_t kHour = 3600;

// Lords without clients, who come when the unrest begins.
class UnrestPromises : public Stage {
 protected:
  void SetUp() override {
    everybody.there = [this] {
      std::vector<Player*> all;
      for (const auto& one : lords) all.push_back(one.get());
      return all;
    };
    come();
  }
  Player& come(const Json& kept = {}) {
    lords.push_back(std::make_unique<Player>(20000 + std::ssize(lords), "rich", kept));
    Player& lord = *lords.back();
    lord.everybody = &everybody;
    workOff(lord);
    followUnrest(lord);
    enlist(lord);
    return lord;
  }
  void comeBack(int64_t seconds) {                         // the first one, when the game was off meanwhile
    const Json kept = lords[0]->kept();
    lords.clear();
    Time::advance(static_cast<double>(seconds));
    come(kept);
  }
  Json ask(std::string_view command, const Json& arguments = Json::array()) { return (*Command::find(command))(*lords[0], arguments); }
  static std::string letters(const Player& lord, std::string_view title) {   // what they brought, the latest first
    std::string all;
    for (const Json& mail : mailsOf(lord))
      if (mail["title"].text() == title) all += mail["content2"].text() + " ";
    return all;
  }

  Player everybody{0, "everybody"};
  std::vector<std::unique_ptr<Player>> lords;
};

TEST_F(UnrestPromises, PlacesAndGoalsArePaidOnceWhenAllIsOver) {
  score(*lords[0], Unrest::Traitors, 100000);
  score(*lords[0], Unrest::South, 100000);
  comeBack(kHour);                                         // it goes on as if he had stayed
  EXPECT_EQ(ask("getAct198RankInfo").el(3)["rank"].whole(), 1);
  EXPECT_EQ(ask("gainAct184StateReward", Json::array({1})).el(1).whole(), 1);
  EXPECT_EQ(letters(*lords[0], "叛军来袭") + letters(*lords[0], "南蛮入侵"), "");
  const auto paid = [this] {
    EXPECT_EQ(letters(*lords[0], "叛军来袭"), "10|500,16005|1 ");
    EXPECT_EQ(letters(*lords[0], "南蛮入侵"), "10|300,16005|1 10|100,16002|1,10|150,16003|1,10|200,16004|1 ");
  };
  comeBack(2 * kHour + 60);
  paid();
  EXPECT_NE(ask("gainAct184StateReward", Json::array({2})).el(1).whole(), 1);
  comeBack(60);
  paid();
  comeBack(24 * kHour);                                    // they have come again, and know nothing of him
  EXPECT_LT(scoreOf(*lords[0], Unrest::Traitors), 100);
  EXPECT_TRUE(unrestNow(*lords[0], Unrest::South).row);
  paid();
}

TEST_F(UnrestPromises, AllOfTheStateThatBeatsTheTyrantAreRewarded) {
  Player &fighter = *lords[0], &friendly = come(), &foreign = come();
  foreign.set("getPlayerInfo", "ustate", stateOf(fighter) % 3 + 1);
  enlist(foreign);
  Time::advance(kHour);
  hasKilled(fighter, 39999);
  EXPECT_EQ(letters(fighter, "董卓之乱"), "");
  hasKilled(fighter, 1);
  hasKilled(fighter, 40000);                               // and himself
  const std::string both = "16005|1,11017|10,14008|1,6009|3,10|300 16004|1,11017|5,14007|2,10|100 ";
  EXPECT_EQ(letters(fighter, "董卓之乱"), both);
  EXPECT_EQ(letters(friendly, "董卓之乱"), both);
  EXPECT_EQ(letters(foreign, "董卓之乱"), "");
  hasKilled(friendly, 40000);                              // there is nobody left
  EXPECT_EQ(letters(fighter, "董卓之乱"), both);
  score(foreign, Unrest::Tyrant, 100000);
  EXPECT_EQ(ask("getAct179Rank").el(2).el(1)["uid"].whole(), foreign.uid);
}

TEST_F(UnrestPromises, AllMeetOneTyrantAndNewLordsOnceTheyHaveGrown) {
  lords.push_back(std::make_unique<Player>(20001, "new"));
  Player &strong = *lords[0], &young = *lords[1];
  young.everybody = &everybody;
  const auto step = [&young] { return followUnrest(young), unrestNow(young, Unrest::Tyrant).step(); };
  Time::advance(kHour);
  hasKilled(strong, 40000);
  EXPECT_FALSE(unrestNow(young, Unrest::Tyrant).row);
  young.set("getPlayerInfo", "ulevel", 30);
  EXPECT_EQ(step(), TyrantStep::Master);                   // others have beaten the vanguard
  hasKilled(young, 39999);
  hasKilled(strong, 1);
  EXPECT_EQ(step(), TyrantStep::Slain);
}

TEST_F(UnrestPromises, TokensThatNoShopTakesAreExchangedInTheEnd) {
  give(*lords[0], "72|12,21|3,3000002|1");
  comeBack(3 * kHour + 60);
  const std::string letters = UnrestPromises::letters(*lords[0], "活动兑换");
  for (const char* reward : {"16003|2 ", "16003|3 ", "16003|1 "}) EXPECT_NE(letters.find(reward), std::string::npos) << reward << letters;
  EXPECT_EQ(held(*lords[0], 72), 2);                       // too few for one more
}

TEST_F(UnrestPromises, NobodyIsPaidForWhatHeDidTheLastTime) {
  comeBack(3 * kHour + 60);
  const std::string first = letters(*lords[0], "叛军来袭");
  EXPECT_NE(first, "");
  comeBack(24 * kHour);                                    // they have come again, and he has done nothing
  comeBack(4 * kHour);
  EXPECT_EQ(letters(*lords[0], "叛军来袭"), first);
}

TEST_F(UnrestPromises, HisCastleIsAttackedAFewTimesADay) {
  constexpr int kDays = 4, kQuarters = 16, kMost = 6;
  std::set<int64_t> reports;
  const auto fresh = [&] {
    const auto before = std::ssize(reports);
    for (const Json& mail : mailsOf(*lords[0])) {
      if (mail["mtype"].as<int>() == MailType::BATTLE_CITY) reports.insert(mail["mid"].whole());
      if (mail["topinfo"]["land_type_atk"].as<int>() != LandType::TYRANT) continue;
      EXPECT_TRUE(mail["topinfo"]["land_lv_atk"].whole() >= 1 && mail["topinfo"]["land_lv_atk"].whole() <= 4) << "a wave, by which it has a name";
    }
    return std::ssize(reports) - before;
  };
  fresh();
  for (int day = 0; day < kDays; ++day) {
    for (int visit = 0; visit < 2; ++visit) {              // of four hours
      for (int quarter = 0; quarter < kQuarters; ++quarter) {
        ask("getAllActivity");
        for (int wave = 0; wave < 3; ++wave) {
          for (const Json& attack : lords[0]->data("getCastleDefInfo")["act139"])
            EXPECT_LT(attack["end_ts"].whole(), stepEnds(*lords[0], Unrest::Bandits)) << "announced, but never comes";
          Time::advance(300);
          workOff(*lords[0]);
        }
      }
      comeBack(8 * kHour);
    }
    const auto attacks = fresh();
    EXPECT_GE(attacks, 2);
    EXPECT_LE(attacks, kMost);
  }
}

TEST_F(UnrestPromises, TheTyrantFallsToTheStateThatHasDoneMost) {
  Player &strong = *lords[0], &foreign = come();
  foreign.set("getPlayerInfo", "ustate", stateOf(strong) % 3 + 1);
  enlist(foreign);
  score(strong, Unrest::Tyrant, 100'000'000);
  Time::advance(9000 - 60);
  for (Player* const lord : {&strong, &foreign}) workOff(*lord);
  EXPECT_EQ(letters(strong, "董卓之乱"), "");
  Time::advance(120);
  for (Player* const lord : {&strong, &foreign}) workOff(*lord);
  EXPECT_EQ(letters(strong, "董卓之乱"), "16005|1,11017|10,14008|1,6009|3,10|300 ");
  EXPECT_EQ(letters(foreign, "董卓之乱"), "");
}

TEST_F(UnrestPromises, SpellsDoWhatTheirTextsSay) {
  constexpr int kLeastCentre = 200, kMostCentre = 300;
  const Land camp{Json::map({{"land_type", LandType::SOUTHERNERS}, {"land_lv", 1}})};
  const struct {
    std::vector<int> spells;
    int64_t pieces;
    double tokens, flee;
  } kCases[] = {{{}, 5, 1, 0.3},       {{18401}, 5, 1, 0},     {{18402}, 5, 1, 0.6},       {{18401, 18402}, 5, 1, 0.3},
                {{18403}, 10, 2, 0.3}, {{18404}, 3, 0.5, 0.3}, {{18403, 18404}, 5, 1, 0.3}};
  for (const auto& [spells, pieces, tokens, flee] : kCases) {
    SCOPED_TRACE(fmt::format("{}", fmt::join(spells, " ")));
    Player& lord = come();
    for (const int spell : spells) give(lord, fmt::format("500|{}", spell));
    constexpr int kTries = 400;
    int64_t found = 0, fled = 0, all = 0;
    for (int time = 0; time < kTries; ++time)
      for (const std::string& one : fields(lootOf(lord, camp), ','))
        if (const std::vector<int64_t> item = numbers(one, '|'); item[0] == 72) found += item[1];
    EXPECT_NEAR(static_cast<double>(found) / kTries, tokens, 0.15);
    for (int x = kLeastCentre; x < kMostCentre; ++x)
      for (int y = kLeastCentre; y < kMostCentre; ++y) ++all, fled += hasFled(lord, LandType::SOUTHERN_ELITE, {x, y});
    EXPECT_NEAR(static_cast<double>(fled) / static_cast<double>(all), flee, 0.02);
    EXPECT_FALSE(hasFled(lord, LandType::BANDITS, {kLeastCentre, kLeastCentre}));
    const int64_t before = scoreOf(lord, Unrest::South);
    hasBeaten(lord, LandType::SOUTHERNERS);
    EXPECT_EQ(scoreOf(lord, Unrest::South), before + pieces);
  }
}

TEST_F(UnrestPromises, VictoryOverTheSouthHelpsAndDefeatHinders) {
  Player& lord = *lords[0];
  hasBeaten(lord, LandType::SOUTHERNERS);
  EXPECT_EQ(southernSpell(lord), 1);
  EXPECT_TRUE(bewitch(lord));
  EXPECT_EQ(southernSpell(lord), 2);
  Time::advance(301);
  EXPECT_EQ(southernSpell(lord), 0);
  Time::advance(2 * kHour);
  EXPECT_FALSE(bewitch(lord));                             // they have gone
}

TEST_F(UnrestPromises, AnArmyComesHomeFromACampThatHasFled) {
  Player& lord = *lords[0];
  const Spot home = Spot::of(lord.data("getPlayerInfo")["castle_id"]);
  Spot camp{};
  for (int x = home.x - 15; x < home.x + 15 && !camp.x; ++x)
    for (int y = home.y - 15; y < home.y + 15 && !camp.x; ++y)
      if (const int type = Land{Realm{lord}.at({x, y})}.type(); hasFled(lord, type, {x, y})) camp = {x, y};
  ASSERT_TRUE(camp.x);
  ASSERT_EQ(ask("doAtkCastle", Json::array({camp.castleId(), "2000304,2000306"})).el(1).whole(), 1);
  const int64_t before = scoreOf(lord, Unrest::South);
  for (int minute = 0; minute < 20; ++minute) Time::advance(60), workOff(lord);
  EXPECT_NE(letters(lord, "南蛮军已逃跑"), "");
  EXPECT_EQ(scoreOf(lord, Unrest::South), before);
  EXPECT_TRUE(std::ranges::none_of(armies(lord), [camp](const Army& army) { return Spot::of(army.aim()) == camp; }));
  EXPECT_FALSE(Realm{lord}.at(camp));
}

}  // namespace
