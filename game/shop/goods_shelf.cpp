// The goods of the shop, some cheaper for a time, and the robes of heroes.
#include "game/config/config_data.h"
#include "game/core/amount.h"
#include "game/items/bag_item.h"
#include "game/items/spend.h"
#include "game/shop/choose_count.h"
#include "game/shop/shelves.h"
#include "game/ui/effects.h"

namespace {

// Items that are to be used at once are gained without a show, because useItem() follows when the
// reply is stored; otherwise their gain is shown.
void buyGoods(ShopVisit& visit, const Json& good, int64_t count, bool uses) {
  const int item = Item::of(good).id;
  Request request("buyGoldShopSellsByCount", item, count);
  request.tell(Tell::Toast).store(spentOf(GOLD, 3)).store(gained(2, uses ? Show::None : Show::Toy));
  if (uses) request.store([item, count](const Reply&) { useItem({item, count}); });
  spend(visit.shown, {.cost = gold(times(good["price"].whole(), count)), .source = sourceFor({}, {}, item)}, request);
}

void drawDiscount(const Widget& badge, int64_t off) {      // what is left of the price, as two digits
  // At 25 off, 75 is left: the digits 7 and 5 give nub_120 and nub_118. At 95 off the first digit
  // is 0, which is nub_113.
  const int64_t rest = 100 - off;
  // Outside of 1 to 99 the badge is hidden, so the digits set below don't matter; 0 off would
  // leave 100, which has no room in two.
  badge.show(off > 0 && off < 100);
  badge["img_num_1"].picture(fmt::format("ui/icon/nub_{}.png", 113 + rest / 10 % 10));
  badge["img_num_2"].picture(fmt::format("ui/icon/nub_{}.png", 113 + rest % 10));
}

void drawGood(ShopVisit& visit, const Widget& cell, const Json& good) {
  const int item = Item::of(good).id;
  const ItemView view = getItemInfo({item, 1});
  drawItem(cell["cell"], {item, good["count"].whole()}, {.count = good["count"].whole() > 1});
  cell["lbl_name"].text(view.name).color(DarkWindowTxtColorByQua[view.quality]);
  drawPrice(cell, {GOLD, good["price"].whole()});
  drawDiscount(cell["img_off"], good["discount"].whole());
  // The good is copied into the taps, but the visit is held by reference and has to outlive them.
  cell["btn_buy"].onTap([&visit, good, item] {
    chooseCount(visit.shown, {.item = item,
                              .most = mostAtOnce(item),
                              .cost = [price = good["price"].whole()](int64_t count) { return goldCost(times(price, count)); },
                              .buy = [&visit, good](int64_t count) { buyGoods(visit, good, count, false); },
                              .buyAndUse = [&visit, good](int64_t count) { buyGoods(visit, good, count, true); }});
  });
}

// The order matters: the values 0, 1 and 2 are compared with the number in the row's "owner".
enum Owner { ForSale, Owned, LacksHero };                  // of a robe

void buyRobe(ShopVisit& visit, const Json& robe) {
  const Items price = getRewardTable(robe["price"]);
  // The price must not be empty from here on, as front() is taken from it.
  if (robe["owner"].whole() == LacksHero || price.empty()) return tell(Tell::Toast, runs("未拥有此武将"));
  const Item& cost = price.front();
  const std::string name = getItemInfo({HERO_SKIN, robe["count"].whole()}).name, money = getItemInfo(cost).name;
  yesno(visit.shown, {.text = runs("是否花费{1}{2}购买{3}皮肤", {}, {cost.count, money, name}), .skip = &visit.skip}, [&visit, robe, price, money] {
    // Checked after the question is answered, so what he holds at that moment counts.
    if (firstShort(price)) return tell(Tell::Toast, runs("所需{1}不足", {}, {money}));
    Request request("buyHeroSkin", robe["count"]);
    // The button's state is read from the robe's row, so the rows have to be loaded again before
    // the robe shows as owned.
    ask(visit.shown, request.tell(Tell::Toast).store(spent(price)).store(gained(2, Show::Toy)), [&visit](const Reply&) { visit.reload(); });
  });
}

void drawRobe(ShopVisit& visit, const Widget& cell, const Json& robe) {
  const Item item{HERO_SKIN, robe["count"].whole()};
  const ItemView view = getItemInfo(item);
  const int64_t owner = robe["owner"].whole();
  drawItem(cell["cell"], item, {.count = false});
  cell["lbl_name"].text(view.name).color(DarkWindowTxtColorByQua[view.quality]);
  cell["img_off"].hide();
  for (const Item& price : getRewardTable(robe["price"])) {
    drawPrice(cell, price);
    // Plain digits replace whatever form drawPrice() gave the number.
    cell["lbl_price"].text(std::to_string(price.count));
    if (price.id != GOLD) cell["img_price"].picture("ui_hp/icon/icon_084.png");
  }
  cell["pnl_price"].show(owner != Owned);
  // An owned robe can't be tapped. One whose hero he lacks is only grey and still takes the tap,
  // so that buyRobe() can tell him why.
  cell["btn_buy"].text(owner == Owned ? tr("已拥有") : "").enable(owner != Owned).grey(owner == LacksHero).onTap([&visit, robe] {
    buyRobe(visit, robe);
  });
  highlight(cell["cell"], ButtonEffect::RECT, owner != Owned && visit.goal["type"].text() == "skin" && visit.goal["id"] == robe["count"]);
}

}  // namespace

void drawGoods(ShopVisit& visit, const Json& goods) {
  fillGrid(visit.ui["sv_list"], "shop_item", goods, [&visit](const Widget& cell, const Json& good) { drawGood(visit, cell, good); });
  if (visit.arrives) scrollTo(visit.ui["sv_list"], 1, 1);
}

void drawRobes(ShopVisit& visit, const Json& robes) {
  constexpr int kColumns = 3;
  const Json all = robes["skinShopcfg"];
  const Widget list = visit.ui["skin_list"];
  visit.ui["lbl_token"].text(robes["count"].text());
  fillGrid(list, "shop_item", all, [&visit](const Widget& cell, const Json& robe) { drawRobe(visit, cell, robe); });
  if (!visit.arrives) return;
  const auto goal = std::find_if(all.begin(), all.end(), [&](const Json& robe) { return robe["count"] == visit.goal["id"]; });
  const bool isWanted = goal != all.end() && visit.goal["type"].text() == "skin";
  // Places count from 0 and rows from 1: place 7 is in row 3. The number of columns has to match
  // that of the grid.
  const auto row = [](auto place) { return static_cast<int>(place) / kColumns + 1; };
  // For an empty list the last place is -1, which the division turns into 0 and so into row 1.
  scrollTo(list, isWanted ? row(std::distance(all.begin(), goal)) : 1, row(all.size() - 1));
}
