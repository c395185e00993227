// The packs of the shop: one for each VIP level, and special ones. Who has bought one sees that it is his until he comes again.
#include "game/config/config_data.h"
#include "game/config/pictures.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/items/spend.h"
#include "game/player/hero.h"
#include "game/player/local_cache.h"
#include "game/player/refetch.h"
#include "game/player/vip.h"
#include "game/shop/shelves.h"
#include "game/ui/managers.h"

namespace {

// Both kinds take their price and gift from row; special decides whether purchase() and source()
// name the pack by the row's id and type or by the level alone.
struct Pack {
  int level = 0;                                           // of VIP; the special ones have a row of the server instead
  Json row{};
  bool special = false, bought = false;
  // A bought pack is not locked, so draw() shows just one of the bought mark, the VIP hint and the
  // button.
  bool locked() const { return !special && !bought && level > Uinfo::getUserVip(); }
  int64_t price() const { return row["gift_price_cost"].whole(); }
  Request purchase() const { return special ? Request("buyVipGift", row["id"], row["type"]) : Request("buyVipGift", level); }
  Source source() const {
    Source source{.screen = UI_TYPE::BUILDING, .building = BuildingType::SHOP, .way = WAY_TYPE::BUY_VIP_SHOP_ITEM, .more = std::to_string(level)};
    if (special) {
      source.way = WAY_TYPE::BUY_VIP_SHOP_OTHER_ITEM;
      source.more = fmt::format("{}?{}", row["id"].text(), row["type"].text());
    }
    return source;
  }
};

// Special packs come first, then the levels from low to high.
std::vector<Pack> packsOf(const Json& bought) {
  constexpr int kAhead = 2;                                // he sees what the next levels would bring
  std::vector<Pack> packs;
  for (const Json& row : bought["boughtGift"])
    if (!row["gift"].text().empty()) packs.push_back({.row = row, .special = true});
  const auto ofLevel = [](int level, bool isBought) { return Pack{.level = level, .row = ConfigData::find("vip", level), .bought = isBought}; };
  // With VIP 3 the levels 0 to 5 are looked at, provided the table has at least five rows.
  const int most = std::min(Uinfo::getUserVip() + kAhead, static_cast<int>(ConfigData::rows("vip").size()));    // whatever the server has sent
  // Levels already bought or without a gift are skipped; a lower level he passed by is still
  // offered.
  for (int level = 0; level <= most; ++level)
    if (const Pack pack = ofLevel(level, false); !rows::has(bought["boughtLvs"], level) && !pack.row["gift"].text().empty()) packs.push_back(pack);
  // Rather than an empty shelf: with nothing left to buy, two levels are shown as bought.
  if (packs.empty()) packs = {ofLevel(13, true), ofLevel(14, true)};
  return packs;
}

// Declared ahead because buy() and draw() need each other: the button buys, and the purchase
// redraws its cell.
void draw(ShopVisit& visit, const Widget& cell, const Pack& pack);

void buy(ShopVisit& visit, const Widget& cell, Pack pack) {
  constexpr Color kText = LightWindowTxtColor::CUSTOM, kPrice = LightWindowTxtColor::YELLOW;
  // The bars part the question into three pieces, one for each colour.
  const Runs question = pack.special ? runs("是否花费|{1}元宝|购买{2}", {kText, kPrice, kText}, {pack.price(), pack.row["desc"]}, 28)
                                     : runs("是否花费|{1}元宝|购买VIP{2}礼包", {kText, kPrice, kText}, {pack.price(), pack.level}, 28);
  const auto refresh = [](const Reply&) {
    refetch(session(), {InfoType::USER_CONST_FUNC});       // some packs open one
    LocalCache::setDirty(Cache::VIP_GIFT_BUY_INFO);
  };
  spend(visit.shown, {.cost = gold(pack.price()), .question = {.text = question}, .source = pack.source(), .checkFirst = true},
        pack.purchase().store(gained(2)).store(spentOf(GOLD, 3)).store(refresh), [&visit, cell, pack](const Reply&) mutable {
          // Only this copy and its cell change. Filling the list anew would drop a level's pack,
          // since packsOf() leaves out those that are bought.
          pack.bought = true;
          draw(visit, cell, pack);
          if (visit.wish.then) visit.wish.then();
        });
}

void draw(ShopVisit& visit, const Widget& cell, const Pack& pack) {
  cell["lbl_title"].text(pack.special ? pack.row["desc"].text() : tr("VIP{1} 超值礼包", {pack.level}));
  cell["lbl_price_show"].text(pack.row["gift_price_show"].text());
  cell["lbl_price"].text(std::to_string(pack.price()));
  cell["lbl_vip"].show(pack.locked()).text(tr("VIP{1}开启", {pack.level}));
  cell["btn_has_buy"].show(pack.bought);
  cell["btn_buy"].show(!pack.bought && !pack.locked()).onTap([&visit, cell, pack] { buy(visit, cell, pack); });
  fillList(cell["list_reward"], "vip_item_gift2", getRewardTable(pack.row["gift"]), drawPackItem);
}

}  // namespace

void drawPackItem(const Widget& cell, const Item& item) {
  drawItem(cell, item);
  const bool isHero = item.id == HERO_CARD;
  cell["hero_type"].show(isHero);
  if (!isHero) return;
  // item.row() is looked up among the heroes, which only makes sense for a hero card, hence the
  // return above.
  cell["hero_type"].picture(getMilitaryTypeByMilitaryVal(Hero{ConfigData::row("hero", item.row())}.troop()));
  cell.onTap([id = item.row()] { openDialog("HeroTip", id); });
}

void drawPacks(ShopVisit& visit, const Json& bought) {
  fillList(visit.ui["lv_list"], "vip_shop_gift", packsOf(bought), [&visit](const Widget& cell, const Pack& pack) { draw(visit, cell, pack); });
  if (visit.arrives) scrollTo(visit.ui["lv_list"], 1, 1);
}
