// The lord's rank of nobility: what the next one brings, and what it costs.
#include "engine/ui/layout.h"
#include "game/buildings/conditions.h"
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"
#include "game/state/state_info.h"
#include "game/ui/managers.h"

namespace {

int64_t attackAt(const Json& rank) {                       // "atk|20;def|20;blood|60"
  for (const std::string& gain : fields(rank["hero_stat"].text(), ';'))
    if (const std::vector<std::string> parts = fields(gain); parts.size() == 2 && parts[0] == "atk") return Json(parts[1]).whole();
  return 0;
}

class StateOfficeUp : public Dialog {
 public:
  StateOfficeUp() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_up"].onTap([this] { rise(); });
  }

 private:
  void open(const Args&) override {
    refreshOn({EventName::INFO_CHANGED});
    refresh();
  }
  void refresh() override {
    const int rank = Uinfo::getOfficeLv();
    const Json now = ConfigData::row("lv_office", rank), next = ConfigData::find("lv_office", rank + 1);
    if (!next) {
      tell(Tell::Toast, runs("爵位已提升至最高等级"));
      return close();
    }
    constexpr int kHats = 13;                              // the highest share one
    const auto hat = [=](int of) { return fmt::format("court/office-{}.png", std::min(of, kHats)); };
    ui["img_office"].picture(hat(rank));
    ui["img_next"].picture(hat(rank + 1));
    ui["lbl_office"].text(tr(now["office_name"].text()));
    ui["lbl_next"].text(tr(next["office_name"].text()));
    ui["lbl_desc"].text(tr(next["office_desc"].text()));
    ui["lbl_atk"].text(std::to_string(attackAt(now)));
    ui["lbl_atk_next"].text(std::to_string(attackAt(next)));
    std::vector<Condition> costs;
    for (const Item& item : StateInfo::officeCost()) {
      costs.push_back(needsItems(item, {.screen = UI_TYPE::STATE_OFFICE, .item = item.id, .way = WAY_TYPE::OFFICE_UP}));
      if (item.id != PRESTIGE && !isSupplied(item.id)) costs.back().button = "";
    }
    fillConditions(ui["costs"], costs, {LightWindowTxtColor::CUSTOM, LightWindowTxtColor::RED, LightWindowTxtColor::GREEN});
    layouts::setStyle(*ui["btn_up"].node(), std::ranges::all_of(costs, &Condition::met) ? "to-gold" : "to-grey");
  }
  void rise() {
    const auto risen = [](const Reply&) { refetch(session(), {InfoType::PLAYER}, [](bool) { StateInfo::tellOwnRedPoints(); }); };
    ask(shown, Request("doOfficeLvUp").tell(Tell::Toast).store(spentOf(PRESTIGE, 2)).store(spent(3)).store(risen));
  }
};
const DialogEntry<StateOfficeUp> entry{"StateOfficeUp", {.layout = "state_office_up"}};

}  // namespace
