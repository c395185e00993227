// Equipment: how it is drawn, put on and broken up.
#include "engine/ui/layout.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/items/gear.h"
#include "game/items/items.h"
#include "game/player/hero_operate.h"
#include "game/player/kept.h"
#include "game/player/uinfo.h"
#include "tests/stage.h"

namespace {

class GearTest : public Stage {
 protected:
  void SetUp() override { enterCity(); }
  Json inBag(int quality) const { return rows::find(Uinfo::getInfoFromLocal(InfoType::BAG), "e_qua", quality); }
};

TEST_F(GearTest, StarsAndRecastLevelAreDrawn) {
  const struct {
    const char *washed, *stars;                            // "-" hidden, "o" open, "x" full
    int quality, recast;
    const char* level;
  } kCases[] = {{"", "----", 4, 0, ""}, {"1|3,2|5", "ox--", 4, 7, "+7"}, {"0|0,2|5", "-x--", 4, 10, "+10"}, {"1|3", "----", 1, 0, ""}};
  const NodePtr node = layouts::make("bag_item_one");      // the same cell for all of them
  const Widget cell(node);
  for (const auto& [washed, stars, quality, recast, level] : kCases) {
    drawGear(cell, {Json::map({{"e_id", 125}, {"e_qua", quality}, {"wash_info", washed}, {"e_max_star_level", 5}, {"e_recast", recast}})});
    for (int place = 1; place <= 4; ++place)
      EXPECT_EQ(cell[fmt::format("star_{}", place)].shown(), stars[place - 1] != '-') << washed << " " << place;
    EXPECT_EQ(cell["recast"].text(), level);
  }
}

TEST_F(GearTest, TheRecastAddsByLevels) {
  const auto piece = [](int id, int level) { return Gear{Json::map({{"ue_id", 1}, {"e_id", id}, {"e_recast", level}, {"e_val", 30}})}; };
  EXPECT_EQ(nextRecastValue(piece(125, 0)), 100);
  EXPECT_EQ(nextRecastValue(piece(125, 4)), 100);
  EXPECT_EQ(nextRecastValue(piece(125, 10)), std::nullopt);
  EXPECT_EQ(nextRecastValue(piece(101, 0)), std::nullopt) << "white pieces are never recast";
  EXPECT_EQ(recastText(piece(125, 3)), "攻击+330");
  EXPECT_EQ(piece(125, 3).name(), "破军戟 +3");
  EXPECT_EQ(othersOfItsMake(piece(125, 0)).size(), 2u);
}

}  // namespace
