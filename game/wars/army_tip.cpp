// The heroes of an army of the unrest that attacks a castle.
#include "game/config/lookups.h"
#include "game/core/time_text.h"
#include "game/items/gear.h"
#include "game/player/hero.h"
#include "game/ui/dialog.h"
#include "game/ui/lists.h"

namespace {

class ArmyTip : public Dialog {
  void open(const Args& given) override {                  // the widget above which it stands, and the heroes
    fillList(ui["list_detail"], "CST_CW_DETAIL_ITEM", given.el(2), [](const Widget& cell, const Json& hero, int place) {
      const Hero who{hero};
      cell["lbl_index"].text(std::to_string(place));
      cell["lbl_name"].text(tr("Lv.{1} {2}", {who.level(), ConfigData::getHeroName(who.id())}));
      cell["lbl_blood"].text(countText(who.maxSoldiers()));
    });
    if (const Widget beside = given.widget(1)) standAbove(ui, beside);
  }
};
const DialogEntry<ArmyTip> entry{
    "CityWarDetailTip",
    {.layout = "cst_cw_detail_tip", .host = Host::Tip, .sample = {Json(), Json::parse(R"([{"h_id": 2000304, "h_lv": 30, "h_blood_max": 1200}])")}}};

}  // namespace
