// The special offers of the shop: for a voucher, free, at the price of the player's VIP level, or at one that rises.
#include "game/city/auto_helpers.h"
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/items/bag_item.h"
#include "game/items/spend.h"
#include "game/player/local_cache.h"
#include "game/player/player_ids.h"
#include "game/player/vip.h"
#include "game/shop/choose_count.h"
#include "game/shop/sale.h"
#include "game/shop/shelves.h"
#include "game/ui/effects.h"

namespace {

// The first is compared with the id of an offer, the second with the item that an offer sells.
constexpr int kAutoBuild = 100, kAutoDefence = 39;         // an offer, an item

// Closures take it by value, so a tap or a late reply works on the terms that were drawn, even if
// the shelf has been drawn again since.
struct Sale {
  Json offer{}, row{};                                     // as the server says, and the configuration
  SaleTerms terms{};
  int item() const { return Item::of(row).id; }
  int voucher() const { return row["free_buy_itemid"].as<int>(); }
  bool runs() const { return SaleOffer{offer}.runs(); }
};

Sale saleOf(const ShopVisit& visit, const Json& offer) {
  const Json row = ConfigData::row("vip_shop", SaleOffer{offer}.id());
  // With gold first the vouchers count as 0, so saleTerms() passes over the voucher and goes on to
  // the free piece or a price.
  const int64_t vouchers = visit.goldFirst ? 0 : getItemNum(row["free_buy_itemid"].as<int>());
  return {offer, row, saleTerms(offer, Uinfo::getUserVip(), vouchers)};
}

// The server's row of the offer, as it is after the purchase.
OnReply keptOffer(int64_t count) {
  return [count](const Reply& reply) {
    Json offer = reply.el(4), all = LocalCache::get(Cache::VIP_SHOP_INFO), offers = all.el(2);
    // The reply counts what the whole purchase brought, but the shelf shows what one piece brings:
    // 3 pieces that gave 30 are kept as 10. So count must not be 0.
    offer.set("count", reply.el(2)["count"].whole() / count);
    rows::put(offers, "id", offer);
    all.set("2", offers);
    LocalCache::setData(Cache::VIP_SHOP_INFO, all);
  };
}

// Sends the purchase, books what it cost and brought, then draws the shelf anew. With uses the
// items are put to use at once, and no toast tells of the gain.
void buy(ShopVisit& visit, const Sale& sale, int64_t count, bool uses) {
  // Voucher and free terms both carry the price 0 and share one request; the vouchers are taken
  // off below in voucher mode only.
  const bool isFree = sale.terms.price == 0;
  Request request(isFree ? "buyVipShopItemFree" : "buyVipShopItemGold", sale.offer["id"], count);
  request.store(spentOf(GOLD, 3)).store(keptOffer(count));
  // A talent lies in no bag, so there is nothing to book as gained.
  if (!isTalent(sale.item())) request.store(gained(2, uses ? Show::None : Show::Toast));
  if (sale.terms.mode == SaleMode::Voucher) request.store(spent({{sale.voucher(), count}}));
  // Taken now, because opening the shop again replaces visit.wish, perhaps before the reply is
  // there.
  const Fn then = visit.shown.guard(visit.wish.then);
  request.store([item = sale.item(), count, uses, then](const Reply&) {
    if (item == kAutoDefence) AutoDefense.refreshWishServer();
    // Here the follow-up is handed to useItem(); the handler below calls it only when nothing is
    // used, so it isn't started from both places.
    if (uses) useItem({item, count}, then);
  });
  ask(visit.shown, request.pays(), [&visit, item = sale.item(), uses, then](const Reply&) {
    visit.reload();
    if (item == VIP_TALENT_TYPE::EMPLY_SPEED) scrollTo(visit.ui["lv_list"], 2, 2);         // where the talents stand
    if (!uses) then();
  });
}

// What is left of the automatic building is lost with the next purchase.
void buyOverRest(ShopVisit& visit, const Sale& sale, int64_t count) {
  // For any other offer nothing counts as left, and the purchase goes straight through.
  const int64_t left = SaleOffer{sale.offer}.id() == kAutoBuild ? AutoBuild.getLeftCount() : 0;
  if (left == 0) return buy(visit, sale, count, false);
  // With an offer of 10, a rest of 10 or more is refused, while a rest of 4 only brings up the
  // question.
  if (left >= sale.offer["count"].whole()) return tell(Tell::Toast, runs("当前仍有自动升级x{1}，无法继续购买", {}, {left}));
  yesno(visit.shown, {.text = runs("当前仍有自动升级x{1}，再次购买将会覆盖，是否确认购买？", {}, {left}), .yes = "确认"},
        [&visit, sale, count] { buy(visit, sale, count, false); });
}

// A free piece is bought at once and singly. For the others the player chooses a number first, and
// the closures given to the chooser work out the cost and buy.
void choose(ShopVisit& visit, const Sale& sale) {
  if (sale.terms.mode == SaleMode::Free) return buy(visit, sale, 1, false);
  CountOffer offer{.item = sale.item(), .most = mostAtOnce(sale.item())};
  if (sale.terms.mode == SaleMode::Voucher) {
    // Bounded twice: by what may be bought at once and by the vouchers he has.
    offer.most = std::min(offer.most, sale.terms.left);
    offer.cost = [name = ConfigData::getItemName(sale.voucher())](int64_t count) {
      return Runs{RTE(amountText(name, count, '*'), 27, DarkWindowTxtColor::CUSTOM)};
    };
    offer.buy = [&visit, sale](int64_t count) { buy(visit, sale, count, false); };
    offer.buyAndUse = [&visit, sale](int64_t count) { buy(visit, sale, count, true); };
    return chooseCount(visit.shown, std::move(offer));
  }
  const Source source = sourceFor(visit.wish, visit.goal, sale.item());
  // Checks the price of a single piece, so that the chooser doesn't open for one who can't pay
  // even that.
  if (!checkRes(gold(sale.terms.price), source)) return;
  // The price isn't count times the first one, as it rises once the VIP allowance is used up; so
  // it is summed anew for each count, at the VIP level of that moment.
  const auto price = [row = sale.offer](int64_t count) { return vipPriceFunc(row, count, Uinfo::getUserVip()); };
  offer.cost = [price](int64_t count) { return goldCost(price(count)); };
  offer.buy = [&visit, sale, source, price](int64_t count) {
    // Checked again, now for the number chosen: gold enough for one piece may not do for ten.
    if (checkRes(gold(price(count)), source)) buyOverRest(visit, sale, count);
  };
  offer.buyAndUse = [&visit, sale, source, price](int64_t count) {
    if (checkRes(gold(price(count)), source)) buy(visit, sale, count, true);
  };
  chooseCount(visit.shown, std::move(offer));
}

// Below the price: what it is instead of.
Runs noteOf(const Sale& sale) {
  constexpr float kSize = 20;
  constexpr Color kBark{122, 88, 56};
  const std::string time = timeText(sale.row["item_effect_time"].whole(), TimeText::LargestWord);
  switch (sale.terms.mode) {
    case SaleMode::Voucher: return {RTE(tr("{1}({2})", {ConfigData::getItemName(sale.voucher()), sale.terms.left}), kSize, kBark)};
    case SaleMode::Free: return runs("VIP免费({1})", {kBark}, {sale.terms.left}, kSize);
    // max_gold is the ceiling of the rising price; draw() strikes this note through.
    case SaleMode::VipPrice: return runs("原价{1}元宝", {kBark}, {sale.row["max_gold"]}, kSize);
    case SaleMode::Talent: return runs(sale.runs() ? "续费{1}" : "激活{1}", {kBark}, {time}, kSize);
    default: return {};
  }
}

Runs textOf(const Sale& sale) {
  constexpr float kSize = 21;                              // most of them take one line then
  constexpr Color kGreen = LightWindowTxtColor::GREEN;
  Runs text{RTE(sale.row["desc"].text() + "\n", kSize, LightWindowTxtColor::CUSTOM)};
  const int vip = Uinfo::getUserVip();
  // The allowance is 0 when the list ends before the next level, and then the line that advertises
  // that level is left out.
  const int64_t next = vipAllowance(sale.row, vip + 1), price = sale.row["vip_gold"].whole();
  if (sale.terms.mode == SaleMode::VipPrice)
    text = text + runs("当前VIP还可|{1}元宝|购买|{2}|次\n", {kGreen, kGreen, kGreen, kGreen, kGreen}, {price, sale.terms.left}, kSize);
  if (sale.terms.mode == SaleMode::Normal && next > 0)
    text = text + runs("提升到VIP{1}可|{2}元宝|购买{3}次\n", {kGreen, kGreen, kGreen}, {vip + 1, price, next}, kSize);
  if (sale.runs()) text = text + runs("剩余时效{1}", {kGreen}, {timeText(SaleOffer{sale.offer}.end() - getSvcTime(), TimeText::RoughWords)}, kSize);
  return text;
}

// For the type "res" the goal's id names an item, otherwise an offer. Ids of skins belong to
// another shelf and could match an offer by chance, so they are ruled out first.
bool isGoal(const ShopVisit& visit, const Sale& sale) {
  const std::string type = visit.goal["type"].text();
  if (!visit.goal || type == "skin") return false;
  return visit.goal["id"].whole() == (type == "res" ? sale.item() : SaleOffer{sale.offer}.id());
}

void draw(ShopVisit& visit, const Widget& cell, const Json& offer) {
  const Sale sale = saleOf(visit, offer);
  const Json& row = sale.row;
  const bool isHelp = isTalent(sale.item());
  drawItem(cell["cell"], {sale.item(), offer["count"].whole()}, {.count = !isHelp});
  const std::string count = numberFormat(offer["count"].whole());
  cell["lbl_name"].text(!isHelp ? amountText(row["name"].text(), count) : sale.runs() ? tr("{1}(效果已激活)", {row["name"]}) : row["name"].text());
  write(cell["pnl_desc"], textOf(sale));
  const Runs note = noteOf(sale);
  write(cell["lbl_info"], note, kCentred);
  // The line is as wide as the measured note, so it crosses out the text and not the whole label.
  cell["strike"].show(sale.terms.mode == SaleMode::VipPrice).size({textSize(note, cell["lbl_info"].size().width).width, 2});
  cell["pnl_price"].show(sale.terms.price > 0);
  cell["lbl_price"].text(std::to_string(sale.terms.price));
  cell["lbl_free"].show(sale.terms.price == 0);
  // The sale is copied into the tap, while the visit is held by reference and has to outlive the
  // cell.
  cell["btn_buy"].onTap([&visit, sale] { choose(visit, sale); });
  highlight(cell, ButtonEffect::RECT, isGoal(visit, sale));
}

void keepTalents(const std::vector<Json>& offers) {        // until when each kind helps
  std::map<int, int64_t> ends;
  for (const Json& offer : offers)
    if (const int item = Item::of(ConfigData::row("vip_shop", SaleOffer{offer}.id())).id; isTalent(item))
      ends[item] = std::max(ends[item], SaleOffer{offer}.end());
  for (const auto& [item, end] : ends) UinfoInterface::setVipTalentTs(item, end);
}

}  // namespace

void drawSale(ShopVisit& visit, const Json& all) {
  std::vector<Json> offers = offersFor(all, Uinfo::getUserVip());
  // Goes first, since everything below reads the configuration row, and an offer without one has
  // no item, text or price.
  std::erase_if(offers, [](const Json& offer) { return !ConfigData::find("vip_shop", SaleOffer{offer}.id()); });
  keepTalents(offers);
  const Widget list = visit.ui["lv_list"];
  fillList(list, "vip_shop_daoju", offers, [&visit](const Widget& cell, const Json& offer) { draw(visit, cell, offer); });
  // Only the first drawing after a shelf is opened scrolls to the goal; one that follows a
  // purchase ends here.
  if (!visit.arrives) return;
  const auto goal = std::ranges::find_if(offers, [&](const Json& offer) { return isGoal(visit, saleOf(visit, offer)); });
  // Places count from 1: a goal at index 2 is place 3, and without a goal the list goes to its
  // top.
  const int place = goal == offers.end() ? 1 : static_cast<int>(goal - offers.begin()) + 1;
  scrollTo(list, place, static_cast<int>(offers.size()), place == 1 ? 0 : 0.5);
}
