/*
 * Asks how many of an item to buy, in a window that can be filled anew for another offer.
 * chooseCount() opens it and show() puts the offer in; a change of the count redraws the cost
 * through the offer's own function, and a tap on either button closes the window and passes the
 * count on. The helpers at the end give callers a limit and ready-made costs.
 */
#include "game/shop/choose_count.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/item_kind.h"
#include "game/items/bag_item.h"
#include "game/ui/count_steps.h"
#include "game/ui/managers.h"

namespace {

class ShopCount : public Dialog {
 public:
  ShopCount() {
    ui["shade"].onTap([this] { close(); });
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_buy"].onTap([this] { answer(offer.buy); });
    ui["btn_use"].onTap([this] { answer(offer.buyAndUse); });
  }

  void show(CountOffer next) {
    offer = std::move(next);
    describeItem(ui, offer.item);
    const int64_t usage = ItemKind{ConfigData::row("item", offer.item)}.usage();
    ui["btn_use"].show(offer.buyAndUse && usage > 0 && usage != ItemKind::kNoUse);
    steps.start(offer.most);
    drawCost();
  }

 private:
  void open(const Args& given) override {
    if (const int item = given.el(1).as<int>()) show({.item = item, .most = mostAtOnce(item), .cost = goldCost});          // its sample
  }
  void drawCost() { write(ui["pnl_cost"], offer.cost(steps.count()), kCentred); }
  void answer(const std::function<void(int64_t)>& act) {
    // A copy, since act refers into offer, which show() would replace while the function is still
    // running.
    const auto chosen = act;                               // may open this window anew
    close();
    if (chosen) chosen(steps.count());
  }

  CountOffer offer;
  CountSteps steps{ui, [this] { drawCost(); }};
};
const DialogEntry<ShopCount> entry{"ShopCount", {.layout = "shop_count", .sample = {14002}}};

}  // namespace

void chooseCount(Scope& owner, CountOffer offer) {
  // An empty answer is left empty, because show() tests buyAndUse to decide whether its button
  // appears.
  if (offer.buy) offer.buy = owner.guard(offer.buy);
  if (offer.buyAndUse) offer.buyAndUse = owner.guard(offer.buyAndUse);
  if (auto* const window = entry.open()) window->show(std::move(offer));
}

// A stack of 0 still allows 1, and one of 5000 is cut to 999.
int64_t mostAtOnce(int item) { return std::clamp<int64_t>(ConfigData::row("item", item)["stack"].whole(), 1, 999); }

Runs goldCost(int64_t price) {
  constexpr float kSize = 27;
  return Runs{RIE("look/coin.png", Size{36, 36})} +
         runs(" {1} 元宝", {price > getItemNum(GOLD) ? DarkWindowTxtColor::RED : DarkWindowTxtColor::CUSTOM}, {price}, kSize);
}

Runs pointsCost(int64_t price, int64_t held) {
  return runs("所需购买积分:x{1}", {price > held ? DarkWindowTxtColor::RED : DarkWindowTxtColor::CUSTOM}, {numberFormat(price)}, 22);
}
