// The adviser shows a building that the player has just got, or says what to do in one.
#include "game/city/building_guides.h"
#include "game/config/building_look.h"
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/core/rows.h"
#include "game/ui/managers.h"
#include "game/ui/runs.h"

namespace {

class NewFocusGuide : public Dialog {
 public:
  NewFocusGuide() {
    ui["root"].onTap([this] {
      close();
      std::exchange(then, [](const Json&) {})({});
    });
  }

 private:
  void open(const Args& given) override {                  // 1 with a building, 2 with a guide and its step; what follows
    constexpr int kBuilding = 1;
    constexpr float kSize = 30;
    constexpr Color kInk{75, 52, 35};
    const auto about = numbers<2>(given.el(3).text());
    const bool isBuilding = given.el(1).whole() == kBuilding;
    const int64_t guide = isBuilding ? guideOf(static_cast<int>(about[0])) : about[0], step = isBuilding ? 1 : about[1];
    then = given.call(4);
    ui["pnl_guide_info"].show(isBuilding);
    if (isBuilding) ui["img_building"].picture(BuildingLook::of(static_cast<int>(about[0])).picture());
    const std::string tip = guide ? ConfigData::row("guide2", guide, step)["tip"].text() : "";
    write(ui["pnl_guide_text"], {RTE(tr(tip), kSize, kInk)});
  }
  std::function<void(const Json&)> then = [](const Json&) {};
};
const DialogEntry<NewFocusGuide> entry{"NewFocusGuide", {.layout = "NewFocusGuide", .sample = {1, "恭喜主公", "15,0"}}};

}  // namespace
