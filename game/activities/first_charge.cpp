// The gift of the first recharge, however small.
#include "game/activities/page.h"
#include "game/core/server_time.h"
#include "game/items/gain.h"
#include "game/items/item_flights.h"
#include "game/items/remedy.h"
#include "game/items/reward_ladder.h"
#include "game/ui/countdown.h"
#include "game/ui/effects.h"

namespace {

class FirstCharge : public ActivityPage {
 public:
  FirstCharge() {
    highlight(ui["item_1"], ButtonEffect::RECT2);
    ui["btn_just_do_it"].onTap([this] {
      // Looks at claim when tapped, so one handler serves both uses of the button. show sets claim
      // anew with each answer.
      if (claim == Claim::Ready)
        take();
      else
        recharge();
    });
  }

 private:
  void load() override {
    // Until the answer is in, claim still holds its initial or former value, and the button must
    // not act on it.
    ui["btn_just_do_it"].hide();
    ask(shown, Request("getAct1002Info").refused([this](const Reply&) { leave("活动已关闭"); }), [this](const Reply& reply) { show(reply.el(2)); });
  }

  void show(const Json& info) {
    constexpr ClaimLook kLook{.ready = "领取", .open = "充值"};
    const int64_t end = info["endts"].whole();
    claim = claimOf(info["status"].whole());
    countdown(shown, ui["lbl_time_desc"], {.end = end, .style = TimeText::WordsToMinute, .pattern = runs("活动倒计时 {1}")});
    drawClaim(ui["btn_just_do_it"], claim, kLook);
    // A taken gift leaves the button in sight but disabled. Once the end has passed by server time
    // it is hidden, whatever the claim.
    ui["btn_just_do_it"].enable(claim != Claim::Taken).show(end > getSvcTime());
    drawGift(getRewardTable(info["reward"]));
  }
  void drawGift(const Items& gift) {
    constexpr Color kBark{118, 75, 43}, kPurple{144, 0, 255}, kRed{201, 55, 57};
    constexpr int kPlaces = 3;
    std::vector<std::string> names;
    for (int place = 1; place <= kPlaces; ++place) {
      const Widget cell = ui[fmt::format("item_{}", place)];
      // A gift of two items fills item_1 and item_2 and hides item_3. A fourth item would get
      // neither a cell nor a mention, since names grows in this loop.
      const bool isThere = place <= std::ssize(gift);
      cell.show(isThere);
      if (!isThere) continue;
      const Item& item = gift[place - 1];
      drawItem(cell["cell"], item, {.count = false});
      cell["num"].text(fmt::format("x{}", getItemInfo(item).count));
      names.push_back(getItemInfo(item).name);
    }
    // The bars cut the text into three parts, which take the three colours in turn.
    write(ui["pnl_girl_talk"], runs("充值任意数量元宝 |送:| {1}", {kBark, kPurple, kRed}, {listText(names, "，")}, 30), kCentred);
  }

  void take() {
    // Field 2 of the answer is read twice: gained books it without showing anything, and the
    // animation below shows it. Then load asks again, so the new status comes from the server.
    ask(shown, Request("gainAct1002Reward").store(gained(2, Show::None)), [this](const Reply& reply) {
      UICommon::AniGetItemNationWar(getRewardTable(reply.el(2)));
      setRedSpot(aid, false);
      load();
    });
  }

  Claim claim{};
};
const DialogEntry<FirstCharge> entry{"Activity1002", {.layout = "Activity1002", .host = Host::Page, .sample = {1002}}};

}  // namespace
