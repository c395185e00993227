// The way into the wars of the state: from which level on, and once an invitation.
#include "game/core/memo.h"
#include "game/core/texts.h"
#include "game/march/left_menu.h"
#include "game/player/lord.h"
#include "game/ui/managers.h"
#include "game/world/land.h"
#include "game/world/land_look.h"

namespace {

class GuideStateWar : public Dialog {
 public:
  GuideStateWar() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_join"].onTap([this] {
      Memo("state_guide", Keep::Device).set();
      close();
      LeftMenu::turnTo(LeftMenu::Page::Wars);
    });
    drawLand(ui["place_1"], {Json::map({{"land_type", LandType::TOWN}, {"land_lv", 10}})});
    drawLand(ui["place_2"], {Json::map({{"land_type", LandType::CASTLE}, {"land_lv", 1}, {"state", Uinfo::getUState()}})});
  }
  bool escape() override {                                 // he may go there another time
    close();
    return true;
  }

 private:
  void open(const Args& given) override {
    const bool invited = given.el(1).whole() == 2;
    ui["lbl_talk"].text(invited ? tr("主公，现在可前往参加国战！") : tr("主公，45级后可参与国战！"));
    ui["btn_join"].show(invited);
    ui["btn_close"].show(!invited);
  }
};
const DialogEntry<GuideStateWar> entry{"GuideStateWar", {.layout = "GuideStateWar", .sample = {2}}};

}  // namespace
