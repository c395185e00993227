// Goods for points of friendship.
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/items/gain.h"
#include "game/items/item_flights.h"
#include "game/items/items.h"
#include "game/player/gate.h"
#include "game/player/player_ids.h"
#include "game/shop/choose_count.h"
#include "game/ui/managers.h"
#include "game/ui/message_manager.h"

namespace {

struct Good {
  Json row{};
  Item item() const { return Item::of(row); }
  int64_t price() const { return row["need_point"].whole(); }
  int64_t limit() const { return row["limit_count"].whole(); }
};
// The balance is kept in Uinfo and not in the dialog; both requests renew it through keepPoints()
// from the third element of the reply.
int64_t points() { return Uinfo::getExtItemNum(ExtItems::SCORE); }
void keepPoints(const Reply& reply) { Uinfo::setExtItemNum(ExtItems::SCORE, reply.el(3).whole()); }

// Draws at once with the goods it holds, and again when the server's list is there. After a
// purchase it changes its own copy of the row instead of asking for the list again.
class ScoreShop : public Dialog {
  void open(const Args&) override {
    refresh();
    ask(shown, Request("getPointShopInfo").store(keepPoints), [this](const Reply& reply) {
      goods = reply.el(2);
      refresh();
    });
  }

  void refresh() override {
    constexpr Color kIce{150, 248, 249};
    write(ui["pnl_tip"], runs("您当前拥有的积分：|{1}", {kIce, DarkWindowTxtColor::GREEN}, {points()}, 22), kCentred);
    fillGrid(ui["list_shop"], "shop_item", goods, [this](const Widget& cell, const Json& row) { draw(cell, {row}); });
  }

  void draw(const Widget& cell, const Good& good) {
    const ItemView view = getItemInfo(good.item());
    const int64_t level = good.row["need_ulv"].whole();
    // Below the needed level the tip takes the place of the button. The price panel is hidden
    // because the button itself names the price.
    const bool isOpen = allowed({.level = static_cast<int>(level)}, Tell::Silent);
    drawItem(cell["cell"], good.item(), {.count = good.item().count > 1});
    cell["lbl_name"].text(view.name).color(DarkWindowTxtColorByQua[view.quality]);
    cell["lbl_tip"].show(!isOpen).text(tr("主公{1}级可购买", {level}));
    cell["pnl_price"].hide();
    cell["btn_buy"].show(isOpen).text(tr("积分{1}", {numberFormat(good.price())})).grey(points() < good.price()).onTap([this, good] {
      choose(good);
    });
  }

  void choose(const Good& good) {
    // Goods with a limit are sold one at a time, without the chooser.
    if (good.limit() > 0) return buy(good, 1);
    const auto cost = [price = good.price()](int64_t count) { return pointsCost(times(price, count), points()); };
    // 1000 points at 300 each allow 3. The inner floor of 1 keeps a price of 0 from dividing by
    // zero.
    const int64_t most = points() / std::max<int64_t>(1, good.price());
    chooseCount(shown,
                {.item = good.item().id, .most = std::max<int64_t>(1, most), .cost = cost, .buy = [this, good](int64_t count) { buy(good, count); }});
  }

  void buy(const Good& good, int64_t count) {
    // Needed although choose() works out a maximum: that is never below 1, even when the points
    // don't cover one piece.
    if (points() < times(good.price(), count)) return tell(Tell::Window, runs("积分不足"));
    Request request("buyPointShopItemByCount", good.row["id"], count);
    ask(shown, request.tell(Tell::Toast).store(keepPoints).store(gained(2)), [this, good, count](const Reply& reply) {
      MessageManager::showItemMoveBulk(getRewardTable(reply.el(2)));
      Json row = good.row;
      row.set("buy_count", row["buy_count"].whole() + count);
      // With a limit of 5 and 4 bought, one more removes the row. A limit of 0 means none, so such
      // goods stay.
      const bool isSoldOut = good.limit() > 0 && row["buy_count"].whole() >= good.limit();
      if (isSoldOut)
        rows::remove(goods, "id", row["id"].whole());
      else
        rows::put(goods, "id", row);
      refresh();
    });
  }

  Json goods;
};
const DialogEntry<ScoreShop> entry{"ScoreShop", {.layout = "ScoreShop", .title = "积分商店"}};

}  // namespace
