// The smithy: its doors, what is forged, and what is recast.
#include "game/config/ids.h"
#include "game/player/kept.h"
#include "game/player/uinfo.h"
#include "tests/stage.h"

namespace {

using BuildingType::PALACE;

class Smithy : public Stage {
 protected:
  Smithy() { enterCity(); }
  static void levels(int palace, int lord) {
    PropertyInfo::setBuildingLvByType(PALACE, palace);
    changing(InfoType::PLAYER).set("ulevel", lord);
  }
};

TEST_F(Smithy, OpensTheRecastToGrownLords) {
  constexpr struct {
    int palace, lord;
    bool isOpen;
  } kCases[] = {{32, 166, false}, {40, 165, false}, {33, 166, true}};
  for (const auto& [palace, lord, isOpen] : kCases) {
    levels(palace, lord);
    showDialog("ModEquipComb_Preview");
    EXPECT_EQ(cell("list", 1)["pnl_act"].shown(), isOpen) << palace << " " << lord;
    EXPECT_EQ(says("官府33级 主公166级开放"), !isOpen);
    EXPECT_TRUE(cell("list", 2)["btn_enter"].shown());
  }
}

TEST_F(Smithy, HiresWhoServesThere) {
  showDialog("ModEquipComb_Preview");
  pass(0.2);
  const Widget door = cell("list", 2);
  EXPECT_EQ(door["lbl_smith"].text(), "Lv.1 铁匠");
  tap(door["btn_employ"]);
  pass(0.2);
  tap("btn");
  pass(0.5);
  EXPECT_EQ(door["lbl_smith"].text(), "Lv.8 铁匠");
}

}  // namespace
