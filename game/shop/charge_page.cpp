/*
 * Lists what can be bought for money and hands a tapped row to the platform. The constructor fills
 * the grid once from the PriceList, while open() sets the goal, plays the opening and asks for the
 * days left on the month card. The goal is read when a button is tapped, so a purchase goes with
 * the latest open().
 */
#include "game/shop/charge_page.h"

#include "game/net/ask.h"
#include "game/platform/platform.h"
#include "game/shop/price_list.h"
#include "game/ui/actions.h"
#include "game/ui/colors.h"
#include "game/ui/lists.h"

namespace {

// The more gold, the larger the heap.
std::string pictureOf(const Json& row, const std::vector<Json>& all) {
  constexpr int64_t kGold = 1, kLargest = 6;
  if (row.el(2).whole() == kMonthCard) return "item/00_7.png";
  // The picture number is how many rows other than month cards cost less: gold for 6, 30 and 98
  // gets 0, 1 and 2, and from the seventh price on it stays at 6.
  const auto isSmaller = [&](const Json& other) { return other.el(2).whole() != kMonthCard && other.el(1).whole() < row.el(1).whole(); };
  return fmt::format("item/00_{}.png", row.el(2).whole() == kGold ? std::min<int64_t>(kLargest, std::ranges::count_if(all, isSmaller)) : 0);
}

}  // namespace

ChargePage::ChargePage(Widget page, Scope& itsShown) : ui(std::move(page)), shown(itsShown) {
  const PriceList prices;
  const std::vector<Json> all = prices.gold();
  fillGrid(ui["scr_list"], "Charge_Item", all, [this, prices, all](const Widget& cell, const Json& row) {
    const bool isCard = row.el(2).whole() == kMonthCard;
    cell["icon"].picture(pictureOf(row, all));
    cell["qua"].picture(isCard ? "look/frame-6.png" : "look/frame-4.png");
    cell["count"].hide();
    cell["txt_item_des"].text(isCard ? tr("月卡") : tr("{1}元宝", {row.el(3)}));
    cell["txt_hb_num"].text(prices.text(row.el(1).whole()));
    cell["btn_buy"].onTap([this, row] { Platform::buyItem(row, goal); });
  });
}

void ChargePage::open(int64_t navigation) {
  goal = navigation;
  const Widget list = ui["scr_list"];
  Actions::dialogAction(shown, ui["Panel"], DIALOG_ACTION::SCALE, 0.2, {list}, [list] { Actions::listFadeInItem(list); });
  tellDaysLeft();
}

void ChargePage::tellWish() const {
  if (goal == 0) return;
  ask(shown, Request("doForwardShopByNavigation", goal).refused([](const Reply& reply) {
    if (reply.el(1) == Json(0)) tell(Tell::Toast, {RTE(CommonUtil::trasnlateSvcStr(reply.el(2).text()), 25, Colors::GREEN)});
  }));
}

void ChargePage::tellDaysLeft() const {
  const auto draw = [label = ui["lbl_mcard_info"]](int64_t days) {
    label.text(days > 0 ? tr("月卡:每天可领取100元宝,再次购买延长30天.当前剩余{1}天", {days}) : tr("月卡:每天可领取100元宝,持续30天"));
  };
  // A refusal is drawn as no days left, without a message, so the label gets its text in both
  // cases.
  ask(shown, Request("getMcardLeftDay").wait(Wait::Box).tell(Tell::Silent).refused([draw](const Reply&) { draw(0); }),
      [draw](const Reply& reply) { draw(reply.el(2).whole()); });
}
