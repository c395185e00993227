// The storehouse: what lies in it against what it keeps from robbers, and how often a broken home can be built anew.
#include "engine/ui/layout.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/amount.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/player/building.h"
#include "game/player/resources.h"
#include "game/ui/actions.h"
#include "game/ui/dialog.h"
#include "game/ui/help_id.h"

namespace {

class Storage : public Dialog {
 public:
  Storage() { ui["lantern"].node()->run(Actions::getShakeAction(1.6, 4)); }

 private:
  void open(const Args&) override {
    refresh();
    ask(shown, Request("getStoreBuildingInfo").wait(Wait::Box),
        [this](const Reply& reply) { ui["rebuild_num"].text(tr("高级重建家园次数x{1}", {reply.el(2).whole()})); });
  }

  void refresh() override {
    title({PropertyInfo::getBuildingLvByType(BuildingType::WAREHOUSE)});
    for (const int item : {SILVER, WOOD, FOOD}) draw(ui[fmt::format("res_{}", item)], item);
  }

  static void draw(const Widget& row, int item) {
    constexpr Color kBark{91, 70, 48}, kCinnabar{140, 36, 19};
    const int64_t held = getItemNum(item), room = std::llround(PropertyInfo::getMaxResStore(item));
    const bool isFull = held >= room;
    row["img_icon"].picture(getItemPath(item));
    row["lbl_name"].text(ConfigData::getItemName(item));
    row["lbl_num"].text(tr(isFull ? "{1}/{2}(满)" : "{1}/{2}", {numberFormat(held), numberFormat(room)})).color(isFull ? kCinnabar : kBark);
    layouts::setStyle(*row["pb"].node(), isFull ? "bar-red" : "bar-green");
    row["pb"].percent(isFull ? 100 : percentOf(held, room));
  }
};
const DialogEntry<Storage> entry{"Storage", {.layout = "Storage", .title = "仓库{1}级", .help = HelpID::STORAGE, .full = true}};

}  // namespace
