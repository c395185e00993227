// A session from its loading to the logout.
#include "game/core/game_state.h"
#include "game/ui/GameUI.h"
#include "tests/stage.h"

namespace {

class Shell : public Stage {
 protected:
  void load() {
    setGameState(GameState::LOADING);
    GameUI::load();
  }
};

TEST_F(Shell, LoadsUpToTheCity) {
  load();
  pass(5);
  EXPECT_EQ(getGameState(), GameState::IN_GAME);
  EXPECT_EQ(GameUI::getCurUIName(), "City");
  EXPECT_FALSE(part("loadingbar"));
  tap("MapModNext");
  EXPECT_EQ(GameUI::getCurUIName(), "MapModNext");
  tap("btn_logout");
  tap("btn_yes");
  pass(0.1);
  EXPECT_EQ(getGameState(), GameState::LOGIN);
  EXPECT_EQ(GameUI::getCurUIName(), "");
}

}  // namespace
