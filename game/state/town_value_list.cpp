// What each famous town is worth to the state that holds it in a season.
#include "game/state/town_values.h"
#include "game/ui/dialog.h"
#include "game/ui/lists.h"
#include "game/ui/runs.h"

namespace {

class CptValue : public Dialog {
 public:
  CptValue() {
    constexpr Color kWords{150, 132, 108}, kTimes{69, 232, 31};
    ui["btn_close"].onTap([this] { close(); });
    fillGrid(ui["towns"], "CptValue_item", kTownValues,
             [](const Widget& cell, const TownValue& town) {
               cell["lbl_name"].text(tr(town.name));
               cell["lbl_value"].text(std::to_string(town.value));
             },
             {.columns = 2});
    write(ui["pnl_desc"], runs("赛季进行中，|每天12点和21点|，\n占领名城的国家会获得名城值", {kWords, kTimes, kWords}, {}, 24), kCentredLines);
  }
};
const DialogEntry<CptValue> entry{"CptValue", {.layout = "CptValue"}};

}  // namespace
