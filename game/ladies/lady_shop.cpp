// The shop for those who have many grown ladies: tokens of others, for gold or other things. Each is sold once, and gold brings new ones.
#include "game/config/config_data.h"
#include "game/core/amount.h"
#include "game/core/session.h"
#include "game/items/spend.h"
#include "game/player/lady.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/shop/offers.h"
#include "game/ui/countdown.h"
#include "game/ui/empty_list.h"
#include "game/ui/managers.h"

namespace {

constexpr int kRenewed = 1002;                             // instead of what was wanted: the shop has others by now

std::vector<Offer> readGoods(const Json& list) {
  std::vector<Offer> all;
  for (const Json& row : list)
    all.push_back({.id = row["grid"].as<int>(),
                   .goods = {row["itemid_goods"].as<int>(), row["count"].whole()},
                   .price = {row["itemid_coin"].as<int>(), times(row["count"].whole(), row["chiprate"].whole())},
                   .isSold = row["status"].whole() == 1});
  std::erase_if(all, [](const Offer& offer) { return !ConfigData::find("item", offer.goods.id) || !ConfigData::find("item", offer.price.id); });
  return all;
}

bool mayComeOfTheSeason() {                                // until all whom he has of the season's ladies are grown, their tokens come too
  constexpr int64_t kSeasons = 2, kGrown = 6;
  const Json ladies = Uinfo::getInfoFromLocal(InfoType::FEMALE_HERO);
  return std::any_of(ladies.begin(), ladies.end(), [](const Json& lady) {
    return Lady{lady}.quality() < kGrown && ConfigData::find("female_hero", Lady{lady}.id())["shopstep"].whole() == kSeasons;
  });
}

Runs question(const char* text, std::initializer_list<Json> values) {      // what he pays and what he gets stands out
  namespace Ink = LightWindowTxtColor;
  return runs(text, {Ink::CUSTOM, Ink::YELLOW, Ink::CUSTOM, Ink::YELLOW, Ink::CUSTOM}, values, 28);
}

class FemaleShop : public Dialog {
 public:
  FemaleShop() {
    ui["btn_refresh_infos"].onTap([this] { renew(); });
  }

 private:
  void open(const Args&) override {
    price = 0;
    show({});
    refreshOn({EventName::FEMALE_GET_OPEN_SHOP_NUM_UPDATE});
    next.emplace(shown, [this] { fetch(info().tell(Tell::Silent)); });
    fetch(info().tell(Tell::Toast));
  }
  static Request info() { return Request("getFemaleShopInfo"); }
  void fetch(const Request& request) {
    ask(shown, request, [this](const Reply& reply) {
      renewals = reply.el(3).whole();
      price = reply.el(4).whole();
      next->due(reply.el(5).whole());
      countdown(shown, ui["lbl_time"], {.end = reply.el(5).whole(), .pattern = runs("刷新倒计时:{1}")});
      take(reply.el(2));
    });
  }

  void take(const Json& list) {
    show(readGoods(list));
    if (goods.empty()) tell(Tell::Toast, runs("当前没有符合兑换条件的女将碎片", {Colors::GREEN}, {}, 25));
  }
  void show(std::vector<Offer> offers) {
    goods = std::move(offers);
    refresh();
  }

  void refresh() override {
    ui["pnl_desc"].show(mayComeOfTheSeason());
    ui["lbl_refresh"].text(std::to_string(price));
    ui["btn_refresh_infos"].enable(price > 0);             // before that the shop hasn't told it
    fillGrid(ui["list"], "offer", goods, [this](const Widget& cell, const Offer& offer) {
      drawOffer(cell, offer);
      cell["btn_buy"].onTap([this, offer] { exchange(offer); });
    });
    if (price == 0) sayNothing(ui["list"]);
  }

  void exchange(const Offer& offer) {
    const bool isGold = offer.price.id == GOLD;
    const std::string goodsName = getItemInfo(offer.goods).name, coin = getItemInfo(offer.price).name;
    const auto keep = [price = offer.price, isGold](const Reply& reply) {
      if (reply.el(2).whole() == kRenewed) return;
      if (isGold) reduceItems({price});
      refetch(session(), {InfoType::FEMALE_HERO_PIECE, InfoType::ITEM});
    };
    spend(shown,
          {.cost = {offer.price},
           .question = {.text = question(isGold ? "是否花费|{1}{2}|兑换|{3}个{4}|" : "是否花费|{1}个{2}|兑换|{3}个{4}|",
                                         {offer.price.count, coin, offer.goods.count, goodsName})}},
          Request("doFemaleShopSwap", offer.id).tell(Tell::Toast).store(keep), [this, id = offer.id](const Reply& reply) {
            if (reply.el(2).whole() == kRenewed) {
              renewed();
              return take(reply.el(3));
            }
            if (const auto sold = std::ranges::find(goods, id, &Offer::id); sold != goods.end()) sold->isSold = true;
            refresh();
          });
  }

  void renew() {
    constexpr int64_t kDearer = 50;
    const auto keep = [cost = gold(price)](const Reply& reply) {
      if (reply.el(2).whole() != kRenewed) reduceItems(cost);
    };
    spend(shown, {.cost = gold(price), .question = {.text = question("确定使用|{1}元宝|刷新商店吗？（当天第{2}次刷新）", {price, renewals + 1})}},
          Request("refreshFemaleShop").tell(Tell::Toast).store(keep), [this](const Reply& reply) {
            if (reply.el(2).whole() == kRenewed) {
              renewals = reply.el(3).whole();
              price = reply.el(4).whole();
              renewed();
              return refresh();
            }
            ++renewals;
            price += kDearer;
            take(reply.el(2));
          });
  }
  static void renewed() { tell(Tell::Toast, runs("信息已过期")); }

  std::vector<Offer> goods;
  int64_t price = 0, renewals = 0;                         // of today
  std::optional<Deadline> next;                            // when it has others by itself
};
const DialogEntry<FemaleShop> entry{"FemaleShop", {.layout = "FemaleShop", .title = "女将商店", .full = true}};

}  // namespace
