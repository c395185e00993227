// Signing in at the festival: fifteen days, and more after five, ten and fifteen of them.
#include "game/activities/page.h"
#include "game/core/rows.h"
#include "game/items/gain.h"
#include "game/items/info_tip.h"
#include "game/items/reward_ladder.h"

namespace {

// The reward id runs on past the days: ids 1 to 15 are the days, 16, 17 and 18 the extras for 5,
// 10 and 15 days. The same id picks the row of the answer and goes out with the claim.
constexpr int kDays = 15, kExtraDays[] = {5, 10, 15};      // the extra ones follow them by number

// Returns the tiers in id order. refresh splits them at kDays and a tap finds its gift at id - 1,
// so sorting them would break both.
Tiers readGifts(const Json& rows, const Json& state) {
  const int64_t signedIn = state["day"].whole();
  // With day at 4 and is_get unset, days 1 to 4 are taken, day 5 is ready and day 6 stays open.
  // Once is_get is set, day 5 is open too.
  const auto dayClaim = [&](int day) { return claimOf(day <= signedIn, day == signedIn + 1 && !state["is_get"].flag()); };
  const auto extraClaim = [&](int days) {
    const Json record = rows::find(state["extra"], "day", days);
    // Enough days alone don't make an extra ready: without a record it stays open. A record with a
    // get_ts above 0 means taken.
    return days > signedIn || !record ? Claim::Open : record["get_ts"].whole() > 0 ? Claim::Taken : Claim::Ready;
  };
  Tiers all;
  for (int number = 1; number <= kDays + std::ssize(kExtraDays); ++number) {
    // Number 17 gives kExtraDays[17 - 15 - 1], so 10 days.
    const int need = number <= kDays ? number : kExtraDays[number - kDays - 1];
    const Json row = rows.el(number);
    all.push_back({.id = number,
                   .have = signedIn,
                   .need = need,
                   .claim = number <= kDays ? dayClaim(need) : extraClaim(need),
                   .reward = getRewardTable(row["reward"]),
                   .row = row});
  }
  return all;
}

class FestivalSignIn : public ActivityPage {
 private:
  void load() override {
    timeLeft(ui["lbl_time"]);
    fetch([] {});
  }
  // Runs then only after gifts has been replaced and drawn, so a caller can look up its gift in
  // the new answer.
  void fetch(const Fn& then) {
    ask(shown, Request("getAct601Info").tell(Tell::Silent), [this, then](const Reply& reply) {
      gifts = readGifts(reply.el(2), reply.el(3));
      refresh();
      setRedSpot(aid, anyReady(gifts));
      then();
    });
  }

  void refresh() override {
    // Before the first answer there are no tiers, and front() and begin() + kDays below need them.
    if (gifts.empty()) return;
    constexpr Color kStraw{255, 226, 156}, kGreen{66, 254, 52};
    constexpr int kArrows[] = {5, 10};                     // each shows once he has come further
    const int64_t signedIn = gifts.front().have;
    write(ui["pnl_sign_day"], runs("已累计签到|{1}|天", {kStraw, kGreen, kStraw}, {signedIn}, 26), kCentred);
    const auto extra = gifts.begin() + kDays;
    fillGrid(ui["pnl_day"], "activity601_item", std::vector(gifts.begin(), extra),
             [this](const Widget& cell, const Tier& gift) { draw(cell, gift, "第{1}天"); });
    for (int place = 1; place <= std::ssize(kExtraDays); ++place) draw(ui[fmt::format("extra_{}", place)], extra[place - 1], "累计签到{1}次");
    // The comparison is strict: on day 5 the first arrow is still hidden, from day 6 on it shows.
    for (int place = 1; const int days : kArrows) ui[fmt::format("img_arrow_{}", place++)].show(signedIn > days);
  }
  void draw(const Widget& cell, const Tier& gift, const char* name) {
    cell["lbl_name"].text(tr(name, {gift.need}));
    cell["img_getting"].show(gift.claim == Claim::Ready);
    cell["pnl_get"].show(gift.claim == Claim::Taken);
    cell["item"].show(!gift.reward.empty());
    if (gift.reward.empty()) return;
    drawItem(cell["item"], gift.reward.front(), {.tip = false});
    // Keeps the id and not the tier, because the fetch on tap replaces gifts before take looks at
    // the claim.
    cell["item"].onTap([this, number = gift.id, item = cell["item"]] {
      fetch([this, number, item] { take(gifts[number - 1], item); });       // a day may have begun since
    });
  }

  void take(const Tier& gift, const Widget& beside) {
    if (gift.reward.empty()) return;
    if (gift.claim != Claim::Ready) return InfoTip::showCommonItem(gift.reward.front(), beside);
    // What is booked comes from the tier, not from the answer, so it is copied into the callback
    // before a later fetch replaces the tiers.
    const auto book = [reward = gift.reward](const Reply&) { addItems(reward, Show::None); };
    ask(shown, Request("gainAct601Reward", gift.id).store(book), [this, row = gift.row](const Reply&) {
      openDialog("SignInReward150", row);
      fetch([] {});
    });
  }

  Tiers gifts;
};
const DialogEntry<FestivalSignIn> entry{"Activity601", {.layout = "Activity601", .host = Host::Page, .sample = {601}}};

}  // namespace
