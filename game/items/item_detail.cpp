// An item of the bag: what it is, how many of it, and whether to use or to sell them.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/item_kind.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/items/bag_item.h"
#include "game/items/castle_move.h"
#include "game/items/gear.h"
#include "game/items/item_lock.h"
#include "game/items/spend.h"
#include "game/player/gate.h"
#include "game/player/kept.h"
#include "game/player/lord.h"
#include "game/player/vip.h"
#include "game/ui/count_steps.h"
#include "game/ui/managers.h"

namespace {

// From this quality on, a sale passes true to unlocked().
constexpr int kPrecious = 4;

bool within(int item, int first, int last) { return item >= first && item <= last; }
// These six, both ends included, get neither a button for use nor one for sale.
bool onlyShown(int item) { return within(item, 5001, 5006); }

// The dialog of one kind of item. The number set in steps applies to both buttons: use() and
// askSale() read it at the moment of the tap.
class ItemDetail : public Dialog {
 public:
  ItemDetail() {
    ui["btn_use"].onTap([this] { use(); });
    ui["btn_sell"].onTap([this] { askSale(); });
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {
    id = given.el(1).as<int>();
    row = ConfigData::row("item", id);
    const std::map<int, int64_t> moves = CastleMove::prices();             // orders to move, as many as one move takes
    // An item listed among the prices of a move passes that price as the second number, the others
    // 1. For the first order 0 is passed in place of the number held.
    steps.start(id == CastleMove::kFirstOrder ? 0 : getItemNum(id), moves.contains(id) ? moves.at(id) : 1);
    refresh();
  }

  void refresh() override {
    const int64_t usage = ItemKind{row}.usage();
    const bool sells = row["issell"].whole() > 0 && !onlyShown(id), uses = usage > 0 && usage != ItemKind::kNoUse && !onlyShown(id);
    describeItem(ui, id);
    ui["lbl_held"].text(fmt::format("x{}", getItemNum(id)));
    // The panel with the count can stay hidden although the item sells: kNoUse and the jade seal
    // rule it out.
    ui["pnl_use"].show((uses || sells) && usage != ItemKind::kNoUse && id != JADE_SEAL);
    ui["btn_use"].show(uses).grey(Uinfo::getUserVip() < limit("vip_limit") || Uinfo::getPlayerLv() < limit("lv_limit"));
    ui["btn_sell"].show(sells);
  }

  int limit(const char* of) const { return ConfigData::find("item_use", id)[of].as<int>(); }
  // VIP is tested before level, so a player who lacks both is told of the VIP level alone.
  // Reaching a limit exactly is enough. Nothing is closed here; the rest lies with useItem().
  void use() {
    const int vip = limit("vip_limit"), level = limit("lv_limit");
    if (Uinfo::getUserVip() < vip) return tell(Tell::Toast, runs("VIP{1},{2}级可使用该道具", {Colors::GREEN}, {vip, level}));
    if (Uinfo::getPlayerLv() < level) return tell(Tell::Toast, runs("{1}级可使用该道具", {Colors::GREEN}, {level}));
    useItem({id, steps.count()});
  }

  void askSale() {
    if (row["issell"].whole() != 1) return tell(Tell::Window, runs("该道具不可出售"));
    // Fixed before the question is asked, so the number the player confirms is the one that is
    // sent, even if steps changes meanwhile.
    const Item sold{id, steps.count()};
    // The gain is number times price: 3 pieces at 200 make 600.
    const Runs text = runs("出售{1}个{2},可获得{3}银币,道具将消失", {}, {sold.count, row["name"], times(sold.count, row["sellcoin"].whole())});
    yesno(shown, {.text = text, .yes = "确认"}, [this, sold] {
      // Called with the password once that is settled. On the reply the sold items are taken off,
      // the second element is booked as gain and the third updates the bag room.
      const auto request = [sold](const std::string& password) {
        const auto room = [](const Reply& reply) { keepBagRoom(reply.el(3)); };
        return Request("sellItem", sold.id, sold.count, password).store(spent({sold})).store(gained(2)).store(room);
      };
      unlocked(shown, row["qua"].whole() >= kPrecious, request, [this](const Reply&) { close(); });
    });
  }

  int id = 0;
  Json row;
  CountSteps steps{ui["pnl_use"]};
};
const DialogEntry<ItemDetail> entry{"BagDetailItem", {.layout = "bag_detail_item", .sample = {11002}}};

// What an item is, anywhere; with a number also how many are needed, and the way to more.
class ItemDescription : public Dialog {
 public:
  ItemDescription() {
    for (const char* part : {"btn_close", "btn_close1", "shade", "frame"}) ui[part].onTap([this] { close(); });
    ui["btn_get"].onTap([this] {
      // Copied before closing, so that what follows does not depend on a member of a closed
      // dialog.
      const Source why = source;
      close();
      openGetResource(why.item, why);
    });
  }

 private:
  // The arguments in order: item, number needed, what to do afterwards, screen and way. The last
  // three are only kept for openGetResource(), so that the player can be led back.
  void open(const Args& given) override {
    constexpr float kLarge = 26;
    const int id = given.el(1).as<int>();
    const int64_t need = given.el(2).whole();
    source = {.screen = given.el(4).as<int>(), .item = id, .way = given.el(5).as<int>()};
    // The callback is optional. It is wrapped because then is called without arguments, while the
    // given one expects a list.
    if (given.calls(3)) source.then = [done = given.call(3)] { done({}); };
    const Json row = ConfigData::row("item", id);
    drawItem(ui["thing"]["cell"], {id, 1}, {.tip = false});
    shine(ui["thing"], row["qua"].whole());
    write(ui["pnl_info1"], {RTE(row["name"].text() + "\n", kLarge, DarkWindowTxtColorByQua[row["qua"].whole()]),
                            RTE(row["desc"].text(), kLarge, DarkWindowTxtColor::CUSTOM)});
    write(ui["pnl_info2"], limitsOf(id, kLarge));
    // The way to more is offered only with a positive need and for the resources from SILVER to
    // IRON or the items 1001 to 1304. The sample, 1001 with 30, shows it; the same item with a
    // need of 0 is merely described.
    const bool canGet = need > 0 && (within(id, SILVER, IRON) || within(id, 1001, 1304));
    ui["pnl_need"].show(canGet);
    ui["btn_get"].show(canGet);
    if (canGet)
      write(ui["pnl_need"],
            runs("需要{1}：", {DarkWindowTxtColor::CUSTOM}, {row["name"]}, kLarge) +
                costRuns({{id, need}}, {.size = kLarge, .digits = Short::ThreeDigits}),
            kCentred);
  }

  // Filled by open() and read when the button is tapped.
  Source source;
};
const DialogEntry<ItemDescription> description{"ItemDetailDesc", {.layout = "item_detail_desc", .sample = {1001, 30}}};

}  // namespace
