// Three ways to a higher level: to build, to do tasks, to fight in the campaign.
#include "game/city/building_team.h"
#include "game/shell/game_ui.h"
#include "game/tasks/routes.h"
#include "game/ui/managers.h"

namespace {

class PlayerGuider : public Dialog {
 public:
  PlayerGuider() {
    ui["btn_close"].onTap([this] { close(); });
    lead("btn_1", [] {
      GameUI::switchUI("City");
      BuildingTeam::gotoRandomBuilding_public();
    });
    lead("btn_2", [] { goTo(Place::Tasks); });
    lead("btn_3", [] { goTo(Place::Campaign); });
  }

 private:
  void lead(const char* button, Fn there) {
    ui[button].onTap([this, there = std::move(there)] {
      close();
      there();
    });
  }
};
const DialogEntry<PlayerGuider> entry{"PlayerGuider", {.layout = "PlayerGuider"}};

}  // namespace
