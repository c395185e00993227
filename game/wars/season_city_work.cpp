// One step of work at a city of the imperial season.
#include "engine/ui/layout.h"
#include "game/config/ids.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/core/time_text.h"
#include "game/items/items.h"
#include "game/net/pushes.h"
#include "game/state/state_look.h"
#include "game/ui/managers.h"
#include "game/wars/inner_castle.h"
#include "game/world/land.h"

namespace {

class CityBuilding : public Dialog {
 public:
  CityBuilding() {
    // skip is passed by address; as a member it lasts from one press to the next while the dialog
    // lives.
    ui["btn_build"].onTap([this] { buildUp(shown, castleId, &skip); });
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {
    castleId = given.el(1);
    refresh();
    refreshOn({EventName::TOWN_CHANGED});
    // The text of this event is a list of numbers, taken apart before it is judged.
    shown.on(EventName::CPT_CITY_LV_CHANGE, [this](const Json& levels) { closeWhenFinished(numbers(levels.text())); });
  }

  void closeWhenFinished(const std::vector<int64_t>& levels) {           // its castle id, its level, that of the capital in it
    constexpr int64_t kHighest = 5;
    // Two numbers are enough, as the third isn't read; a shorter list is ignored. For city
    // 1250270, the numbers 1250270, 5, 0 close the dialog, while 1250270, 4, 0 leave it open.
    if (levels.size() > 1 && levels[0] == castleId.whole() && levels[1] == kHighest) close();
  }

  void refresh() override {
    // Read anew from Towns on each refresh, so after TOWN_CHANGED the dialog shows the new numbers
    // without keeping a copy.
    const Json castle = Towns::at(castleId)["new_inner_castle"];
    const int64_t free = castle["build_free"].whole(), done = castle["castle_exp"].whole(), needed = castle["upgrade_exp"].whole();
    const Items price = getRewardTable(castle["normal_stuff"]);
    ui["img_flag"].picture(stateLook(Land{castle}.owner().value_or(0)).town);
    ui["lbl_exp"].text(fmt::format("{}/{}", countText(done), countText(needed)));
    ui["pb_exp"].percent(percentOf(done, needed));
    ui["lbl_free"].show(free > 0).text(tr("免费次数：{1}", {free}));
    // The price shows only when no free turn is left. An empty price table is drawn as 0 gold, so
    // that price[0] is never read from an empty list.
    drawPrice(ui["pnl_price"].show(free <= 0), price.empty() ? Item{GOLD, 0} : price[0]);
    ui["btn_build"].text(tr(free > 0 ? "免费建设" : "元宝建设"));
    layouts::setStyle(*ui["btn_build"].node(), free > 0 ? "button-green" : "button-gold");
    // Silent, because this runs on each refresh and not at the player's wish.
    ui["btn_build"].grey(!mayBuildUp(Tell::Silent));
  }

  Json castleId{};
  Memo skip{shown};
};
const DialogEntry<CityBuilding> entry{"cpt_city_build", {.layout = "cpt_city_build", .sample = {1250270}}};

}  // namespace
