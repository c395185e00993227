// What a harvest of the campaign would bring, before it is opened for gold.
#include "game/campaign/harvest.h"
#include "game/config/config_data.h"
#include "game/config/pictures.h"
#include "game/core/amount.h"
#include "game/items/items.h"
#include "game/ui/managers.h"

namespace {

class MapPveRes : public Dialog {
 public:
  MapPveRes() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_cfm"].onTap([this] {
      // The function is copied out first, so the call after close doesn't depend on what is left
      // of the dialog's members.
      const auto go = act;
      close();
      go({});
    });
  }

 private:
  void open(const Args& given) override {                  // with the mission's record, and what opens it
    // This is the raw row. It is wrapped in Harvest where the harvest's fields are needed, while
    // need_gold is read from it directly.
    mission = given.el(1);
    act = given.call(2);
    refresh();
  }

  void refresh() override {
    ui["lbl_title"].text(ConfigData::find("mission", Harvest{mission}.id().whole())["mname"].text());
    Runs text = runs("攻打副本累计可获得", {LightWindowTxtColor::CUSTOM}, {}, 24);
    // The yield is that of one time, so it is multiplied: with kSample 4200 * 5 = 21000.
    for (const Item& item : getRewardTable(Harvest{mission}.yield())) {
      const int64_t count = times(item.count, Harvest{mission}.times());
      text = text + runs(" {1}*{2}", {LightWindowTxtColor::GREEN}, {getItemInfo(item).name, numberFormat(count)}, 24);
    }
    write(ui["pnl_desc"], text, kCentred);
    ui["img_res"].picture(getItemPath(Harvest{mission}.resource()));
    ui["gold_cost"].text(mission["need_gold"].text());
  }

  Json mission;
  // Begins as a function that does nothing, because calling an empty std::function throws.
  std::function<void(const Json&)> act = [](const Json&) {};
};

const Json kSample = Json::map({{"mrid", 60008}, {"m_type", 2}, {"m_get", "2|4200"}, {"m_get_count", 5}, {"need_gold", 20}});
const DialogEntry<MapPveRes> entry{"MapPveRes", {.layout = "MapPveRes", .sample = {kSample}}};

}  // namespace
