// The shop: special offers, packs, goods and robes, each on a shelf of its own.
#include "game/config/ids.h"
#include "game/player/local_cache.h"
#include "game/player/lord.h"
#include "game/player/records.h"
#include "game/player/vip.h"
#include "game/shop/offer_banner.h"
#include "game/shop/shelves.h"
#include "game/ui/choice.h"
#include "game/ui/countdown.h"
#include "game/ui/help_id.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

// Ties a shelf to its list widget, its cache entry and the function that draws it. Some shelves
// share a list, so a widget alone doesn't tell which shelf is showing.
struct Tab {
  Shelf::Id shelf;
  const char *name, *list;
  Cache::Id goods;
  void (*draw)(ShopVisit&, const Json& goods);
};
// The order here is that of the tabs on screen, and the first is the shelf a new shop starts with.
constexpr Tab kTabs[] = {{Shelf::OFFERS, "特价", "lv_list", Cache::VIP_SHOP_INFO, drawSale},
                         {Shelf::GIFTS, "礼包", "lv_list", Cache::VIP_GIFT_BUY_INFO, drawPacks},
                         {Shelf::MILITARY, "军事", "sv_list", Cache::GOLD_SHOP_SELLS_MILITARY, drawGoods},
                         {Shelf::ROBES, "皮肤", "skin_list", Cache::GOLD_SHOP_SELLS_SKIN, drawRobes},
                         {Shelf::OTHER, "其他", "sv_list", Cache::GOLD_SHOP_SELLS_OTHER, drawGoods}};

std::string pictureOf(int pack) {                          // of the types 101 to 108 and 201 to 226
  constexpr int kFirst = 31, kLast = 52;
  // Type 108 gives 31 + 8 = 39; type 226 would give 57 and is held at 52, the last picture.
  return fmt::format("ui_hp/img_activity/img_34_{}.jpg", std::clamp(kFirst + pack % 100, kFirst + 1, kLast));
}

class Shop : public Dialog {
 public:
  Shop() {
    ui["btn_charge"].onTap([] { openCharge(); });
    ui["btn_use_first"].onTap([this] { changeWay(); });
    // Must be read before drawWay(), which paints the button by it.
    visit.goldFirst = Uinfo::getInfoFromLocal(InfoType::PLAYER)["is_cost_gold"].flag();
    visit.reload = [this] { load(); };
    drawWay();
  }

 private:
  // The order matters: old cache entries are marked before show() loads from them, and wish and
  // goal are set before a shelf is drawn that points at them.
  void open(const Args& given) override {
    banner.open();
    markOld();
    renewDaily(given);
    visit.wish = readSource(given.el(4), given.el(5));
    visit.wish.then = given.calls(2) ? Fn([then = given.call(2)] { then({}); }) : Fn();
    visit.goal = renews() ? Json() : given.el(3);
    // A shelf that isn't in the table leaves the find at the end, and the shop stays on the one it
    // had.
    const auto wanted = std::ranges::find(kTabs, given.el(1).whole(), &Tab::shelf);
    show(renews() || wanted == std::end(kTabs) ? *now : *wanted);
  }

  // What may have changed since the last visit is asked for again.
  void markOld() {
    LocalCache::setDirty(Cache::VIP_SHOP_INFO);
    // exchange() stores the new level while it compares the old one. As both fields start at 0, a
    // first visit with a level above 0 marks these shelves too.
    if (std::exchange(level, Uinfo::getPlayerLv()) != level)
      for (const Cache::Id goods : {Cache::GOLD_SHOP_SELLS_MILITARY, Cache::GOLD_SHOP_SELLS_OTHER}) LocalCache::setDirty(goods);
    if (std::exchange(vip, Uinfo::getUserVip()) != vip) LocalCache::setDirty(Cache::VIP_GIFT_BUY_INFO);
  }

  void show(const Tab& tab) {
    const bool isOpen = tab.shelf != Shelf::ROBES || Uinfo::getPlayerLv() >= kRobes;
    drawTabs(isOpen ? &tab : nullptr);
    if (!isOpen) return tell(Tell::Toast, runs("60级以后开放皮肤商店"));
    now = &tab;
    // Hides the list of every tab; load() shows the right one only when its goods are there, so
    // the goods of the former shelf don't stand under the new tab meanwhile.
    for (const Tab& each : kTabs) ui[each.list].hide();
    ui["pnl_use_gold"].show(tab.shelf == Shelf::OFFERS);
    ui["pnl_skin_token"].show(tab.shelf == Shelf::ROBES);
    // Set before load(), since the goods may be drawn from there, and cleared after the first
    // drawing so that later ones don't scroll.
    visit.arrives = true;
    load();
  }

  void drawTabs(const Tab* chosen) {
    fillList(ui["pnl_tab"], "shop_pageitem", kTabs, [this, chosen](const Widget& cell, const Tab& tab) {
      setTabButtonFontColor(cell, chosen && tab.shelf == chosen->shelf);
      cell.text(tr(tab.name)).fade(tab.shelf == Shelf::ROBES && Uinfo::getPlayerLv() < kRobes ? 150 : 255);
      cell.onTap([this, shelf = tab.shelf] { show(*std::ranges::find(kTabs, shelf, &Tab::shelf)); });
    });
  }

  // Also serves as visit.reload after a purchase. The tab is captured with the request, because
  // now may point elsewhere by the time of the reply.
  void load() {
    LocalCache::safeGet(shown, now->goods, [this, tab = now](const Reply& reply) {
      if (reply.el(1).whole() != 1) return LocalCache::setDirty(tab->goods);               // asked for again next time
      // The player has gone to another tab meanwhile. Drawing would fill a list that the new shelf
      // may share.
      if (tab != now) return;
      ui[tab->list].show();
      tab->draw(visit, reply.el(2));
      visit.arrives = false;
    });
  }

  // Gold or vouchers first: the prices follow at once, and go back when the server refuses.
  void changeWay() {
    // Turned before asking, so the request already carries the new way: from vouchers to gold it
    // sends 1, and a refusal turns it back.
    turnWay();
    ask(life, Request("changWayBuy", visit.goldFirst ? 1 : 0).tell(Tell::Toast).failed([this] { turnWay(); }));
  }
  void turnWay() {
    visit.goldFirst = !visit.goldFirst;
    drawWay();
    // Terms are worked out as the offers are drawn, so that shelf has to be drawn again for the
    // new prices to show.
    if (now->shelf == Shelf::OFFERS) load();
  }
  void drawWay() const { ui["btn_use_first"].picture(visit.goldFirst ? "ui_hp/button/btn_036.png" : "ui_hp/button/btn_035.png"); }

  void drawPack(const Widget& page, const PackOffer& offer) {
    page["lbl_money"].text(fmt::format("X{}", offer.worth()));
    page["btn_buy"].text(banner.prices().text(offer.price.money)).onTap([this] {
      if (banner.isSettled()) openDialog("ActivityList", 1004, banner.page());
    });
    countdown(shown, page["lbl_time"], {.end = offer.end()});
  }

  static constexpr int kRobes = 60;                        // the player's level
  ShopVisit visit{ui, shown};
  OfferBanner banner{shown,
                     ui["pv_gifts"],
                     ui["pnl_redpoints"],
                     {.question = "getActGiftInfo",
                      .page = "shopRollItem",
                      .picture = pictureOf,
                      .seconds = 6,
                      .draw = [this](const Widget& page, const PackOffer& offer) { drawPack(page, offer); }}};
  // Points into kTabs and is never null, so load() and turnWay() use it unchecked.
  const Tab* now = kTabs;
  int level = 0, vip = 0;                                  // at the last visit
};
const DialogEntry<Shop> entry{"Shop", {.layout = "Shop", .title = "商店", .help = HelpID::SHOP, .full = true}};

}  // namespace

Source sourceFor(const Source& wish, const Json& goal, int item) {
  // The wish counts only if there is one, with a screen other than 0, and if the goal, when given,
  // is this very item. Otherwise the purchase is put down to the shop itself.
  const bool isWanted = wish.screen != 0 && (!goal || goal["id"].whole() == item);
  Source source = isWanted ? wish : Source{.screen = UI_TYPE::BUILDING, .building = BuildingType::SHOP, .way = WAY_TYPE::SHOP_NORMAL_BUY};
  source.item = item;
  // The follow-up stays with visit.wish, from where the purchase runs it; a copy left in here
  // could run it a second time.
  source.then = {};
  return source;
}
