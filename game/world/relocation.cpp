#include "game/world/relocation.h"

#include "game/config/lookups.h"
#include "game/core/session.h"
#include "game/heroes/marches.h"
#include "game/items/castle_move.h"
#include "game/items/item_select.h"
#include "game/player/building.h"
#include "game/player/lord.h"
#include "game/ui/managers.h"
#include "game/world/land.h"
#include "game/world/land_look.h"

namespace {

using namespace CastleMove;

constexpr Way kWays[] = {FirstTime, Anywhere, There};      // of the three orders

// Before the castle moves: what it costs, and where to.
class WarpDrive : public Dialog {
 public:
  WarpDrive() {
    ui["btn_cfm"].onTap([this] { move(); });
    ui["btn_cnl"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {
    way = given.el(1) ? given.el(1).as<Way>() : Anywhere;
    payment = given.el(2).as<Payment>();
    to = {given.el(3).as<int>(), given.el(4).as<int>()};
    const int order = given.el(5).as<int>();
    const bool isFree = given.el(6).whole() != 0;
    const auto all = prices();
    const auto price = all.find(order);
    ui["title"].text(order && !isFree ? tr("你确定要消耗{1}x{2}迁至", {ConfigData::getItemName(order), price == all.end() ? 1 : price->second})
                                      : tr("您确定要迁城至"));
    ui["btn_cfm"].enable();
    refresh();
  }

  void refresh() override {
    const bool isChosen = way == There;
    ui["desc"]
        .text(isChosen ? fmt::format("{},{}", to.x, to.y) : tr("随机位置"))
        .color(isChosen ? LightWindowTxtColor::PURPLE : LightWindowTxtColor::CUSTOM);
    const Json castle =
        Json::map({{"land_type", LandType::CASTLE}, {"land_lv", Uinfo::getBuildingLvByType(BuildingType::PALACE)}, {"state", Uinfo::getUState()}});
    drawLand(ui["place"], {castle});
  }

  void move() {
    ui["btn_cfm"].enable(false);
    ui["title"].text(tr("城池迁移中，请主公稍等..."));
    ask(life, request(way, payment, to).wait(Wait::Box).tell(Tell::Toast).ended([this](bool) { close(); }),
        [](const Reply&) { tell(Tell::Toast, runs("迁城成功")); });
  }

  Way way{};
  Payment payment{};
  Spot to{};
};

const DialogEntry<WarpDrive> entry{"WarpDrive", {.layout = "WarpDrivePanel", .sample = {There, Held, 262, 264, kOrderThere, 0}}};

const Loads attacked{Loads::WORLD, [] { isAttacked() = [] { return !attacks().empty(); }; }};

}  // namespace

void chooseRelocation(Scope& scope, Spot to) {
  const auto confirm = [to](int slot, Payment payment, int order, int freeType) {
    openDialog("WarpDrive", kWays[slot - 1], payment, to.x, to.y, order, freeType);
  };
  ItemSelect::show(scope, {.items = {kFirstOrder, kOrder, kOrderThere},
                           .title = tr("迁城准备"),
                           .use = [confirm](int slot, int order, int freeType) { confirm(slot, Held, order, freeType); },
                           .buy = [confirm](int slot) { confirm(slot, Bought, 0, 0); },
                           .costs = prices(),
                           .source = {.screen = UI_TYPE::WORLD, .way = WAY_TYPE::BUY_LONG_WARP_ITEM}});
}
