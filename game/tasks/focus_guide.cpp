// The adviser shows a building that the player has just got, or says what to do in one.
#include "game/city/building_guides.h"
#include "game/config/building_look.h"
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/ui/managers.h"
#include "game/ui/runs.h"

namespace {

class NewFocusGuide : public Dialog {
 public:
  NewFocusGuide() {
    ui["root"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {                  // a building; or nothing, a guide and its step
    constexpr float kSize = 30;
    constexpr Color kInk{75, 52, 35};
    const int building = given.el(1).as<int>();
    const int64_t guide = building ? guideOf(building) : given.el(2).whole(), step = building ? 1 : given.el(3).whole();
    ui["pnl_guide_info"].show(building != 0);
    if (building) ui["img_building"].picture(BuildingLook::of(building).picture());
    const std::string tip = guide ? ConfigData::row("guide2", guide, step)["tip"].text() : "";
    write(ui["pnl_guide_text"], {RTE(tr(tip), kSize, kInk)});
  }
};
const DialogEntry<NewFocusGuide> entry{"NewFocusGuide", {.layout = "NewFocusGuide", .sample = {15}}};

}  // namespace
