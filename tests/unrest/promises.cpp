// What those who have fought against the unrest of the land are promised for it.
#include "engine/time.h"
#include "server/clock.h"
#include "server/commands/unrest/unrest.h"
#include "server/game_time.h"
#include "server/mail.h"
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
      std::vector<const Player*> all;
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
  hasKilled(friendly, 40000);                              // who meets the vanguard only now
  EXPECT_EQ(letters(fighter, "董卓之乱"), both);
}

}  // namespace
