// Who is hired, and who is worth more.
#include "game/buildings/hires.h"

#include "tests/stage.h"

namespace {

class Hires : public Stage {};

TEST_F(Hires, AreReadAndCompared) {
  // The second hire has its numbers as strings, which must read the same. A hire is active while
  // ts lies beyond ser_time: 101 against 100 is, 100 against 100 no longer.
  const std::vector<Hire> all = readHires(Json::parse(R"([{"talent_type": 1, "talent_id": 1002, "ts": 100, "ser_time": 100},
      {"talent_type": "1", "talent_id": "1003", "ts": "101", "ser_time": "100"}, {"talent_type": 2, "talent_id": 2001, "ts": 50, "ser_time": 100}])"));
  EXPECT_EQ(lastHire(all, 1)->talent, 1002);               // his time is over
  EXPECT_EQ(activeHire(all, 1)->talent, 1003);
  // The second type has had somebody whose time is over, the third nobody at all.
  EXPECT_TRUE(lastHire(all, 2) && !activeHire(all, 2) && !lastHire(all, 3));

  EXPECT_EQ(talentStrength(3002), 600);                    // "1|600,2|600,..."
  // The same talent isn't better than itself, while 1001 beats both 0 and 1999.
  const struct {
    int talent, than;
    bool better;
  } cases[] = {{1002, 1001, true}, {1002, 1002, false}, {3001, 3002, false}, {3002, 3001, true}, {1001, 0, true}, {1001, 1999, true}};
  for (const auto& [talent, than, better] : cases) EXPECT_EQ(isBetterTalent(talent, than), better) << talent << " " << than;
}

}  // namespace
