// The centre of the world, which opens ring by ring in an imperial season.
#include "game/core/server_time.h"
#include "game/shell/game_ui.h"
#include "game/state/season.h"
#include "game/world/overlays.h"
#include "game/world/regions.h"
#include "tests/stage.h"

namespace {

Land town(int x, int y, int64_t opens) {
  return {Json::map({{"land_type", 5101}, {"pos_x", x}, {"pos_y", y}, {"castle_id", Spot{x, y}.castleId()}, {"unlock_ts", opens}})};
}

TEST(Centre, OpensFromItsEdge) {
  const struct {
    std::vector<Land> towns;
    int first, last;
    int64_t opens;
  } kCases[] = {
      {{town(250, 250, 90), town(230, 270, 70), town(210, 250, 50), town(290, 290, 60)}, 201, 300, 50},
      {{town(250, 250, 90), town(230, 270, 70), town(210, 250, 10)}, 221, 280, 70},
      {{town(250, 250, 90), town(220, 250, 80)}, 241, 260, 90},
      {{town(250, 250, 10)}, 0, 0, 0},
  };
  for (const auto& [towns, first, last, opens] : kCases) {
    const ClosedRing ring = closedRing(towns, 20).value_or(ClosedRing{});
    EXPECT_EQ(ring.first, first);
    EXPECT_EQ(ring.last, last);
    EXPECT_EQ(ring.opens, opens);
  }
}

TEST_F(Stage, TheClosedRingHasABorderUntilItOpens) {
  logIn("season");
  const auto tell = [this](int64_t opens) {
    answer("getCenterAreaMap", Json::array({1, Json::array(), town(250, 250, 0).row, Json::array(), Json::array({town(250, 250, opens).row})}));
  };
  const auto border = [] { return static_cast<bool>(overlays::find("ring 255 260 lr", {})); };
  tell(getSvcTime() + 60);
  enterCity();
  EXPECT_TRUE(BattleSeasonOperate::isImperialCity());
  GameUI::switchUI("MapModNext");
  pass(0.5);
  EXPECT_TRUE(border());
  tell(0);
  pass(62);
  EXPECT_FALSE(border());
}

}  // namespace
