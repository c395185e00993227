#pragma once
#include "game/shell/game_ui.h"
#include "game/world/world.h"
#include "tests/stage.h"

// The map of the world, looking at a place.
class MapStage : public Stage {
 protected:
  void enterMap(Spot spot) {
    enterCity();
    GameUI::switchUI("MapModNext");
    World::jump(spot, {}, World::Opens::Everything);
    pass(0.5);
    takeLog();
  }
};
