// The wash shop: the doors to the washing of equipment and of season treasures.
#include "game/buildings/door_screen.h"
#include "game/core/texts.h"
#include "game/heroes/gear_picker.h"
#include "game/net/ask.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"

namespace {

// The doors are drawn from two counters, free and most, which the reply to getWashInfo overwrites;
// doors() is asked again by the refresh() that follows.
class WashShop : public DoorScreen {
 public:
  WashShop() : DoorScreen("scene/washhouse.png") {}

 private:
  void open(const Args&) override {
    shown.on(EventName::DIALOG_CLOSE, [this](const Json& dialog) {
      // Washing can change the counters, so they are fetched anew when that dialog closes; other
      // dialogs are ignored.
      if (dialog.text() == "ModWash") fetch();
    });
    // Draws with the counters as they stand, without waiting for the reply that fetch() draws
    // again with.
    refresh();
    fetch();
  }

  void fetch() {
    ask(shown, Request("getWashInfo").wait(Wait::Box).tell(Tell::Toast), [this](const Reply& reply) {
      free = reply.el(2)["w_cur_num"].whole();
      most = reply.el(2)["w_max_num"].whole();
      refresh();
    });
  }

  std::vector<Door> doors() override {
    // kind is copied into the inner function, which runs at a tap, after wash() has returned.
    const auto wash = [](EQUIPTYPE::Id kind) { return [kind] { openDialog("ModWash", GearPicker::kFirst, GearPicker::kFirst, kind); }; };
    const auto count = [this](const Widget& door) { door["lbl_count"].text(tr("免费次数 {1}/{2}", {free, most})); };
    // Just the first door is given count.
    return {{"装备洗炼", "ui_hp/images/img_0460.jpg", "洗练装备可以修改和升级装备的附加属性", 2, wash(EQUIPTYPE::EQUIP), "", count},
            {"宝物精炼", "ui_hp/images/img_0461.jpg", "精炼宝物可以提升宝物的附加属性", 6, wash(EQUIPTYPE::SEASONTREASURE),
             treasuresOpen() ? "" : tr("赛季中开启宝物精炼")}};
  }

  int64_t free = 0, most = 12;
};
const DialogEntry<WashShop> entry{"ModWash_Preview", {.layout = "Cabinet", .title = "洗炼铺", .help = HelpID::WASH}};

}  // namespace
