// Gifts for the time that he stays, one after the other.
#include <optional>

#include "game/activities/page.h"
#include "game/items/gain.h"
#include "game/items/reward_ladder.h"
#include "game/ui/countdown.h"

namespace {

Tiers readGifts(const Json& rows, const Json& progress) {
  // The answer names only the gift that is due next; the state of the others follows from their
  // ids.
  const int64_t next = progress["id"].whole();             // absent when he has had all
  Tiers all;
  for (const Json& row : rows) {
    const int id = row["id"].as<int>();
    // With id 3 and rests 0, gifts 1 and 2 are taken, 3 is ready and 4 is open. With rests 40,
    // gift 3 is open as well.
    const Claim claim = claimOf(next == 0 || id < next, id == next && progress["rests"].whole() <= 0);
    all.push_back({.id = id, .need = row["time"].whole(), .claim = claim, .reward = getRewardTable(row["reward"])});
  }
  // After this a gift's place says nothing about its id, so refresh finds the next one by id.
  std::ranges::sort(all, readyFirst);
  return all;
}

class OnlineGifts : public ActivityPage {
 private:
  void load() override {
    // Must exist before the first answer, which sets its time. When that time comes, it fetches
    // again and the gift turns ready.
    next.emplace(shown, [this] { fetch(); });
    fetch();
  }
  void fetch() {
    ask(shown, Request("getAct146Info").tell(Tell::Toast), [this](const Reply& reply) {
      progress = reply.el(3);
      gifts = readGifts(reply.el(2), progress);
      // Sets the end of the wait only while time is left, and 0 otherwise.
      next->due(progress["rests"].whole() > 0 ? progress["endts"].whole() : 0);
      refresh();
      setRedSpot(aid, anyReady(gifts));
    });
  }

  void refresh() override {
    constexpr int kMinute = 60;
    ui["lbl_day"].text(tr("第{1}天", {progress["day"]}));
    fillList(ui["list_reward"], "Activity146_item", gifts, [this](const Widget& cell, const Tier& gift) {
      // The gift being waited for shows a countdown in place of its button.
      const bool isNext = gift.claim == Claim::Open && gift.id == progress["id"].whole();
      // The need is in seconds: 1800 reads as 30 minutes.
      cell["lbl_desc"].text(tr("在线时间{1}分钟", {gift.need / kMinute}));
      fillItems(cell["pnl_reward"], gift.reward, {.cell = "item_small"});
      cell["img_get"].show(gift.claim == Claim::Taken);
      cell["btn_get"].show(gift.claim != Claim::Taken && !isNext).onTap([this] { claim(); });
      drawClaim(cell["btn_get"], gift.claim, {.open = "未开始"});
      cell["lbl_time"].text("").show(isNext);
      if (isNext) countdown(shown, cell["lbl_time"], {.end = progress["endts"].whole(), .pattern = runs("领奖倒计时\n{1}")});
    });
  }
  void claim() {
    // The claim names no gift, and the fetch afterwards learns which one is next.
    ask(shown, Request("gainAct146Reward").store(gained(2)), [this](const Reply&) { fetch(); });
  }

  Json progress;
  Tiers gifts;
  std::optional<Deadline> next;
};
const DialogEntry<OnlineGifts> entry{"Activity146", {.layout = "Activity146", .host = Host::Page, .sample = {146}}};

}  // namespace
