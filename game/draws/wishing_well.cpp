// A wish costs gold, and the well gives back a little or a lot.
#include "game/activities/page.h"
#include "game/config/ids.h"
#include "game/items/spend.h"
#include "game/ui/effects.h"
#include "game/ui/hold.h"

namespace {

class WishingWell : public ActivityPage {
 public:
  WishingWell() {
    ui["btn_wish"].onTap([this] { wish(); });
  }

 private:
  void load() override {
    timeLeft(ui["lbl_countdown"]);
    fetch();
  }
  void fetch() {
    price = 0;
    const auto ended = [this](bool ok) {
      if (!ok) ui["btn_wish"].enable();                    // a tap asks again
    };
    ui["btn_wish"].enable(false);
    ask(shown, Request("getAct187Info").tell(Tell::Toast).ended(ended), [this](const Reply& reply) { show(reply); });
  }

  void show(const Reply& reply) {
    const bool hasWish = reply.el(2) && reply.el(3) && reply.el(4);
    price = reply.el(3).whole();
    ui["btn_wish"].enable(hasWish);
    ui["pnl_range"].show(hasWish);
    ui["lbl_one_gold"].text(hasWish ? tr("{1}元宝", {price}) : tr("已没有许愿机会"));
    ui["lbl_gold_count_0"].text(fmt::format("{}-{}", reply.el(4)["lower_bound"].whole(), reply.el(4)["upper_bound"].whole()));
  }

  void wish() {
    if (price == 0) return fetch();
    const auto book = [](const Reply& reply) { addItems(gold(reply.el(2).whole()), Show::None); };
    spend(shown,
          {.cost = gold(price),
           .question = {.text = runs("是否消耗{1}元宝进行许愿", {}, {price}), .skip = &unasked},
           .shortage = Shortage::Window,
           .tooLittle = "元宝数不足"},
          Request("doAct187").tell(Tell::Toast).store(spentToday(gold(price))).store(book), [this](const Reply& reply) {
            playOnce(shown, ui["pnl_ani"], "Wishing_well", [this, won = reply.el(2), hold = holdTouches()] {
              tell(Tell::Toast, runs("获得元宝数X{1}", {}, {won}));
              fetch();
            });
          });
  }

  int64_t price = 0;
  Memo unasked{shown};
};
const DialogEntry<WishingWell> entry{"Activity187", {.layout = "Activity187", .host = Host::Page, .sample = {187}}};

}  // namespace
