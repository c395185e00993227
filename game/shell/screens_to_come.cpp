// They stand in for the main screens that are still to be built.
#include "game/shell/game_ui.h"

namespace {

class ScreenToCome : public Dialog {
 public:
  ScreenToCome() {
    for (const char* other : {"City", "MapModNext"}) ui[other].onTap([other] { GameUI::switchUI(other); });
    ui["btn_logout"].onTap(GameUI::logout);
  }
};
class WorldToCome : public ScreenToCome {
 public:
  WorldToCome() {
    for (const char* part : {"btn_logout", "foot"}) ui[part].hide();   // the main bar has them
  }
};
const DialogEntry<ScreenToCome> battle{"Battle", {.layout = "battle_to_come", .host = Host::Main}};
const DialogEntry<WorldToCome> world{"MapModNext", {.layout = "world_to_come", .host = Host::Main}};

}  // namespace
