// What a tap on a building of the city begins, played to its end against the local game.
#include "engine/time.h"
#include "engine/ui/image.h"
#include "game/city/BuildingManager.h"
#include "game/city/City.h"
#include "game/config/ids.h"
#include "game/core/game_state.h"
#include "game/core/session.h"
#include "game/player/SoldierOperate.h"
#include "game/player/Uinfo.h"
#include "game/ui/GameUI.h"
#include "tests/stage.h"

namespace {

using namespace BuildingType;

class Buildings : public Stage {
 protected:
  Buildings() {
    setGameState(GameState::LOADING);
    GameUI::load();
    pass(5);
    takeLog();
  }
  Widget item(int pos) const { return part(fmt::format("building_{}", pos)); }
  Widget panel(int pos) const { return part(fmt::format("state_{}", pos)); }
  void tapOn(int pos) {                                    // where it has come to the middle
    BuildingManager::gotoBuilding(pos);
    pass(1);
    tap(fmt::format("building_{}", pos));
    pass(0.7);
  }
  std::string opened() {                                   // dialogs that are still to come
    std::string all;
    for (const std::string& line : takeLog())
      if (line.ends_with(" is not built yet")) all += line.substr(0, line.find(' ')) + " ";
    return all;
  }
  bool says(std::string_view words) const { return shownTexts().find(words) != std::string::npos; }
};

TEST_F(Buildings, WorkshopIsCollected) {
  EXPECT_TRUE(item(METERIALS_WORKSHOP)["harvest"].shown());
  const int64_t stones = getItemNum(1101);
  tapOn(METERIALS_WORKSHOP);
  EXPECT_TRUE(isShow("showGetManyItem"));
  EXPECT_EQ(getItemNum(1101), stones + 6);
  EXPECT_FALSE(item(METERIALS_WORKSHOP)["harvest"].shown());
}

}  // namespace
