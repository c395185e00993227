// It stands in for the main screen that is still to be built.
#include "game/shell/game_ui.h"

namespace {

class ScreenToCome : public Dialog {
 public:
  ScreenToCome() {
    for (const char* other : {"City", "MapModNext"}) ui[other].onTap([other] { GameUI::switchUI(other); });
    ui["btn_logout"].onTap(GameUI::logout);
  }
};
const DialogEntry<ScreenToCome> battle{"Battle", {.layout = "battle_to_come", .host = Host::Main}};

}  // namespace
