/*
 * Draws tiers of rewards and the list they stand in, and carries out the claiming of one. show()
 * and claim() both send their tiers through take(), which sorts and stores them and says whether
 * the ids now stand differently; that answer decides whether the list scrolls.
 */
#include "game/items/reward_ladder.h"

#include "engine/ui/layout.h"
#include "game/core/texts.h"
#include "game/ui/hold.h"

void drawClaim(const Widget& button, Claim claim, ClaimLook look) {
  const bool leads = look.leads && claim == Claim::Open;
  button.text(claim == Claim::Taken ? tr("已领取") : tr(claim == Claim::Ready ? look.ready : look.open)).enable(claim == Claim::Ready || leads);
  // Set on each drawing, so a button that once led on goes back to gold.
  if (look.leads) layouts::setStyle(*button.node(), leads ? look.leads : "to-gold");
}

void drawTier(const Widget& row, const Tier& tier, const Runs& aim, ClaimLook look) {
  write(row["pnl_text"], aim, kLeft);
  fillItems(row["pnl_reward"], tier.reward, {.window = look.window, .cell = look.cell});
  row["img_get"].show(tier.claim == Claim::Taken);
  row["btn_get"].show(tier.claim != Claim::Taken);
  drawClaim(row["btn_get"], tier.claim, look);
}

RewardLadder::RewardLadder(Scope& itsShown, Widget itsList, const char* itsCell, Draw itsDraw, Before before)
    : shown(itsShown), list(std::move(itsList)), cell(itsCell), drawCell(std::move(itsDraw)), isBefore(before) {}

bool RewardLadder::take(Tiers now) {
  if (isBefore) std::ranges::stable_sort(now, isBefore);
  // Only ids are compared, before all is replaced: a tier whose claim or amount changed in place
  // counts as the same.
  const bool isSame = std::ranges::equal(all, now, {}, &Tier::id, &Tier::id);
  all = std::move(now);
  return !isSame;
}
void RewardLadder::draw() const { fillList(list, cell, all, drawCell); }

void RewardLadder::show(Tiers now) {
  const bool isNew = take(std::move(now));
  draw();
  if (isNew) scrollTo(list, 1, static_cast<int>(all.size()));
}

void RewardLadder::claim(int id, Request request, std::function<Tiers(const Reply&)> read, Fn done) {
  ask(shown, std::move(request), [this, id, read = std::move(read), done = std::move(done)](const Reply& reply) {
    constexpr double kScroll = 0.5;
    const auto claimed = std::ranges::find(all, id, &Tier::id);
    // scrollTo counts from 1, so the tier after the claimed one is its index + 2: index 3 of 6
    // gives 5. Past the end, min() holds it at count.
    const int next = static_cast<int>(claimed - all.begin()) + 2, count = static_cast<int>(all.size());
    if (claimed != all.end()) claimed->claim = Claim::Taken;
    if (take(read ? read(reply) : all)) {
      scrollTo(list, std::min(next, count), count, kScroll);
      // The old cells stay during the scroll and are redrawn in the new order only afterwards;
      // hold lives as long as this callback.
      shown.after(kScroll, [this, hold = holdTouches()] {
        draw();
        scrollTo(list, 1, static_cast<int>(all.size()));
      });
    } else {
      draw();
    }
    if (done) done();
  });
}
