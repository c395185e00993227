// Rewards of every kind: what the local game gives lies in the client's hands as the local game has it.
#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/player/kept.h"
#include "game/player/refetch.h"
#include "server/commands/tasks/progress.h"
#include "server/pieces.h"
#include "server/purse.h"
#include "tests/stage.h"

namespace {

using namespace server;

// The ids of all records in there, whatever else they hold. Robes that he lacks are there as well.
std::string idsIn(const Json& value) {
  std::vector<std::string> found;
  const auto look = [&](const auto& self, const Json& record) -> void {
    for (const char* field : {"ue_id", "umb_id", "uhsid", "h_id", "fhid", "skid", "uphoto"})
      if (record[field]) return found.push_back(record[field].text() + (record["isEnterShop"] ? " lacking" : ""));
    for (const Json& inside : record) self(self, inside);
  };
  look(look, value);
  std::ranges::sort(found);
  return fmt::format("{}: {}", found.size(), fmt::join(found, ","));
}

}  // namespace

TEST_F(Stage, RewardsAreTheSameOnBothSides) {
  using namespace InfoType;
  const struct {
    const char* reward;
    Id place, fetched;
  } cases[] = {{"100|102", BAG, BAG},
               {"110|5", SEASONTREASURE, SEASONTREASURE},
               {"700|101", HERO_BOOK, ALL_HERO_BOOKS},
               {"901|304", HERO_STAR, HERO_STAR},
               {"200|2000038", DOWN_HERO, DOWN_HERO},
               {"250|3", FEMALE_HERO, FEMALE_HERO},
               {"402|4", HERO_SKINS, HERO_SKINS},
               {"400|17", USER_PHOTO, USER_PHOTO}};
  enterCity();
  for (const auto& each : cases)
    for (const bool inWords : {false, true}) {             // or with the whole records
      SCOPED_TRACE(fmt::format("{} {}", each.reward, inWords));
      server.answer("test", [&](Player& player, const Json&) {
        const Json gained = give(player, each.reward);
        return ok(inWords ? Json(each.reward) : gained);
      });
      const std::string before = idsIn(kept(each.place));
      ask(session(), Request("test").store(gained(2, Show::None)));
      pass(0.3);
      const std::string told = idsIn(kept(each.place));
      refetch(session(), {each.fetched});
      pass(0.3);
      EXPECT_EQ(told, idsIn(kept(each.place)));
      if (!inWords) EXPECT_NE(told, before);
    }
}

TEST(Rewards, UpgradesThatATaskBringsJoinThoseHeHas) {
  constexpr int64_t kBefore = 285, kUpgrades = 23;
  Player everybody{0, "everybody"}, lord{1, "rich"};
  lord.everybody = &everybody;
  const int64_t had = held(lord, kUpgrades);
  endTask(lord, kBefore);
  EXPECT_EQ(held(lord, kUpgrades), had + 30);
}

TEST(Rewards, ASecondRobeOfAKindIsCutUp) {
  constexpr int64_t kBrocade = 68;
  Player everybody{0, "everybody"}, lord{1, "rich"};
  lord.everybody = &everybody;
  const int64_t had = held(lord, kBrocade);
  give(lord, "402|4");
  EXPECT_EQ(held(lord, kBrocade), had);
  EXPECT_EQ(give(lord, "402|4").el(1)["itemid"].whole(), kBrocade);
  EXPECT_EQ(held(lord, kBrocade), had + 10);
}
