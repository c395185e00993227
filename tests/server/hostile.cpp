// Clients that ask for what no screen of ours would.
#include <set>

#include "engine/time.h"
#include "game/core/rows.h"
#include "tests/server/asking.h"

namespace {

using Hostile = AskingStage;
// Sends commands with unusual places and timings and checks the answers, whose first element is 1
// if accepted and 0 if refused. A field is named by one number, 1000000 + 1000 * x + y. The two
// war tests take whichever fields the server accepts, leap ahead in time and then ask who owns a
// field or who fights there.
constexpr int kRow = 262;                                  // of the centre, where states fight for each field

TEST_F(Hostile, PlacesThatDontExistAreRefusedEverywhere) {
  constexpr int64_t kPlaces[] = {1150750, 1750150, 1000000, 1501001, 2256263, -1250250, 0};        // the first two once counted as the centre
  logIn("season");
  for (const int64_t place : kPlaces) {
    SCOPED_TRACE(place);
    for (const char* const command : {"getResLandDetail", "createAtkGroup", "createAreaBattle", "diggingInCenter", "returnArea", "ACSummons"})
      EXPECT_EQ(ask(command, place).el(1), Json(0)) << command;
    for (const char* const command : {"heroHelpDefend", "doAtkCastle", "createAtkUserGroup", "createAtkUserAct193Group"})
      EXPECT_EQ(ask(command, place, "2000304", 1).el(1), Json(0)) << command;
  }
  // The same place as 1150750 above, given as x and y.
  EXPECT_EQ(ask("getTargetInfo", 150, 750, 1).el(1), Json(0));
}

TEST_F(Hostile, AWarThatNobodyGoesToIsLost) {
  logIn("season");
  const auto owner = [this](int x) { return ask("getLocalMapByPos", fmt::format("{}|{}", x, kRow), 0, "").el(2).el(1)["state_owner"].whole(); };
  struct Field {
    int x;
    int64_t owner, war;
  };
  std::vector<Field> fields;
  // The owner is noted while the war is still open, to compare with after it.
  for (int x = 201; x <= 300; ++x)
    if (const Json war = ask("createAreaBattle", 1000000 + 1000 * x + kRow); war.el(1) == Json(1)) fields.push_back({x, owner(x), war.el(2).whole()});
  // With few fields or none, the loop over them below would prove little.
  ASSERT_GT(fields.size(), 20u);
  const Field joined = fields.front();
  ASSERT_EQ(ask("addHeroToAreaBattle", joined.war, "2000304,2000306", 1).el(1), Json(1));
  Time::advance(1200);
  pass(1);
  for (const Field& field : fields)
    if (field.x != joined.x) EXPECT_EQ(owner(field.x), field.owner) << field.x;
  EXPECT_EQ(owner(joined.x), ask("getPlayerInfo").el(2)["ustate"].whole());
}

TEST_F(Hostile, NoMadeUpLordFightsInTwoWarsAtOnce) {
  constexpr const char* kHeroes[] = {"2000304", "2000306"};
  std::vector<int64_t> wars;
  for (int x = 201; x <= 300 && wars.size() < std::size(kHeroes); ++x)
    for (int y = 201; y <= 300 && wars.size() < std::size(kHeroes); ++y)
      if (const Json war = ask("createAtkGroup", 1000000 + 1000 * x + y); war.el(1) == Json(1)) {
        // The two wars run at the same time, so they get different heroes.
        ASSERT_EQ(ask("addToGroup", war.el(2), kHeroes[wars.size()]).el(1), Json(1)) << x << "," << y;
        wars.push_back(war.el(2).whole());
      }
  Time::advance(240);
  // Lords of the wars looked at so far. Those of one war are gathered in a set of their own first,
  // because a lord may have several heroes in it.
  std::set<int64_t> seen;
  for (const int64_t war : wars) {
    std::set<int64_t> here;
    const Json sides = ask("getGroupInfoDetail", war).el(2);
    for (const char* const side : {"atk_heros", "def_heros"})
      for (const Json& hero : sides[side])
        if (const int64_t uid = hero["lord"]["uid"].whole(); uid > 2000) here.insert(uid);
    for (const int64_t uid : here) EXPECT_TRUE(seen.insert(uid).second) << uid;
  }
  // Two wars without such lords would pass the loop above unnoticed.
  EXPECT_FALSE(seen.empty());
}

}  // namespace
