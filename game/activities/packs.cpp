// Packs for real money run by; below them stands what the one in sight holds.
#include "game/activities/page.h"
#include "game/core/amount.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/info_tip.h"
#include "game/net/ask.h"
#include "game/platform/platform.h"
#include "game/platform/user.h"
#include "game/shop/offer_banner.h"
#include "game/ui/countdown.h"

namespace {

// Types count from 201. There are 26 names but only 21 pictures, so types 222 to 226 share the
// picture of 221.
constexpr int kFirst = 201, kPictures = 21;
constexpr const char* kNames[] = {"新手礼包", "新手升级", "绿甲礼包", "绿符礼包", "绿盔礼包", "绿印礼包", "新手成长", "讨伐礼包", "粮食礼包",
                                  "银币礼包", "木材礼包", "镔铁礼包", "郡城礼包", "州城礼包", "洗炼礼包", "武将经验", "建设加速", "好友积分",
                                  "升级礼包", "成长礼包", "材料礼包", "材料礼包", "材料礼包", "材料礼包", "材料礼包", "材料礼包"};
// Type 201 takes the first name and 226 the last; a type outside that range gets an empty name
// instead of reading past the table.
std::string nameOf(int type) { return type >= kFirst && type < kFirst + std::ssize(kNames) ? tr(kNames[type - kFirst]) : ""; }
// Unlike the name, the picture has no empty case: the clamp gives types below 201 the first
// picture and those above 221 the last.
std::string pictureOf(int type) { return fmt::format("ui_hp/img_activity/img_activity_07_0{}.jpg", std::clamp(type - kFirst, 0, kPictures - 1) + 2); }

// How a pack can be bought now.
enum class Sale { Open, Later, SoldOut, Over };
Sale saleOf(const Json& pack, int64_t now) {
  constexpr int kOnceForAll = 1;
  // The limit is checked before the end, so a pack bought 3 times out of 3 is sold out or due
  // later even when its time is over. An open_type of 1 makes it sold out for good; with another
  // one it can be bought again later.
  if (pack["buy_num_limit"].whole() <= pack["buy_num"].whole()) return pack["open_type"].whole() == kOnceForAll ? Sale::SoldOut : Sale::Later;
  return PackOffer{pack}.end() <= now ? Sale::Over : Sale::Open;
}

class Packs : public ActivityPage {
 public:
  Packs() {
    ui["btn_buy"].onTap([this] { buy(); });
  }

 private:
  void load() override {
    for (const char* part : {"pnl_p1", "pnl_p2"}) ui[part].hide();
    // renews() is read now, when the question goes out, and its value is kept for the answer.
    banner.open(detail.as<int>(), [this, isNextDay = renews()] {
      if (isNextDay) banner.settle();
      refresh();
    });
  }

  // Pages count from 1 and offers from 0. Page 0 or one past the last offer gives null, and a
  // negative page becomes huge in the cast and fails the upper bound. The pointer leads into the
  // banner's offers, so use it at once and don't keep it for a later answer.
  const PackOffer* chosen() const {
    const size_t place = static_cast<size_t>(banner.page());
    return place >= 1 && place <= banner.offers().size() ? &banner.offers()[place - 1] : nullptr;
  }
  void refresh() override {
    const PackOffer* const offer = chosen();
    ui["pnl_p1"].show(offer);
    ui["pnl_p2"].show(!offer);
    if (!offer) return;
    const Json& pack = offer->row;
    ui["lbl_giftName"].text(nameOf(offer->type()));
    ui["btn_buy"].text(banner.prices().text(offer->price.money));
    ui["lbl_max_price"].text(banner.prices().text(offer->price.full));
    drawReward(getRewardTable(pack["reward"]));
    drawSale(pack);
    // Serves both a pack that has already ended and one that ends in sight. It must come after
    // drawSale, which may have shown pnl_buy.
    const auto over = [this] {
      ui["txt_time"].text(tr("已超过购买截止日期"));
      ui["pnl_buy"].hide();
    };
    if (offer->end() <= getSvcTime()) return over();
    countdown(shown, ui["txt_time"], {.end = offer->end(), .style = TimeText::AllWords}, over);
  }
  void drawReward(const Items& reward) {
    fillGrid(ui["list_reward"], "Activity1003_item", reward, [this](const Widget& cell, const Item& item) {
      drawItem(cell, item, {.tip = false});
      cell.onTap([this, cell, item] {
        // The banner rests while the tip is open, so the pack doesn't change under it; closing the
        // tip lets it go on.
        banner.rest(true);
        InfoTip::showCommonItem(item, cell, shown.guard([this] { banner.rest(false); }));
      });
    });
  }
  void drawSale(const Json& pack) {
    namespace Ink = LightWindowTxtColor;
    constexpr float kSize = 24;
    const Sale sale = saleOf(pack, getSvcTime());
    // With a limit of 5 and 2 bought, left is 3 and the panel reads "3/5".
    const int64_t limit = pack["buy_num_limit"].whole(), left = limit - pack["buy_num"].whole();
    ui["pnl_buy"].show(sale == Sale::Open);
    // The two panels take turns: the wait for the next purchase replaces the number left.
    ui["pnl_last_num"].show(sale != Sale::Later);
    ui["pnl_last_num_time"].show(sale == Sale::Later);
    write(ui["pnl_last_num"],
          sale == Sale::SoldOut ? runs("该礼包已售完", {Ink::GREEN}, {}, kSize)
                                : runs("剩余购买次数：|{1}/{2}", {Ink::CUSTOM, Ink::GREEN}, {left, limit}, kSize),
          kCentred);
    if (sale == Sale::Later)
      countdown(shown, ui["pnl_last_num_time"],
                {.end = pack["buy_ts"].whole(), .pattern = runs("{1}后可再次购买", {Ink::GREEN}, {}, kSize), .stand = kCentred});
  }

  void buy() {
    constexpr int kTenths = 10;                            // orders count gold in them
    const PackOffer* const offer = chosen();
    // While the banner isn't settled, the pack in sight may not be the chosen one yet, so the tap
    // does nothing.
    if (!offer || !banner.isSettled()) return;
    banner.rest(true);
    // The type is copied here and the price in the capture below, because the offer may be gone
    // when the answer comes.
    const int type = offer->type();
    // Gold goes out in tenths: 60 gold is ordered as 600.
    ask(shown,
        Request("getAct1004TradeCode", Platform::getPlatformName() + "|" + Platform::getChannel(), times(offer->gold(), kTenths), User::serverId(),
                type),
        [this, type, money = static_cast<double>(offer->price.money)](const Reply& reply) {
          const int64_t tradeCode = reply.el(2).whole();
          // Listens before the payment starts, so its success can't slip by. The listener belongs
          // to the session and holds only the code, because the page closes once paid. The
          // comparison leaves out payments of other orders.
          session().on(EventName::PAY_SUCCESS, [tradeCode](const Json& paid) {
            if (paid["cpid"].whole() == tradeCode) confirm(tradeCode);
          });
          Platform::doPay(shown, {.tradeCode = tradeCode, .money = money, .payType = type, .product = nameOf(type)}, [this](bool paid) {
            if (paid) close();
          });
        });
  }
  static void confirm(int64_t tradeCode) {                 // he may have come back to the page by then
    ask(session(), Request("doPayPreSucceed", tradeCode).wait(Wait::Box).tell(Tell::Toast), [](const Reply&) {
      // Looks the page up anew instead of keeping a pointer. The cast holds only as long as
      // "Activity1004" is registered for Packs, as it is below.
      if (auto* const page = static_cast<Packs*>(DialogList::shown("Activity1004"))) page->banner.open();
    });
  }

  OfferBanner banner{
      shown,
      ui["pv_gifts"],
      ui["pnl_redpoints"],
      {.question = "getAct1004Info", .page = "actRollItem", .picture = pictureOf, .turned = [this] { refresh(); }, .below = ui["pnl_p1"]}};
};
const DialogEntry<Packs> entry{"Activity1004", {.layout = "Activity1003", .host = Host::Page, .sample = {1004}}};

}  // namespace
