// Rewards for the gold that he has spent since the activity began, step by step.
#include "game/activities/page.h"
#include "game/core/rows.h"
#include "game/items/gain.h"
#include "game/items/reward_ladder.h"
#include "game/ui/hold.h"

namespace {

std::vector<Tier> readSteps(const Json& info) {
  std::vector<Tier> all;
  for (const Json& row : info["cfg"]) {
    const int id = row["id"].as<int>();
    const Claim claim = rows::has(info["received"], id) ? Claim::Taken : rows::has(info["enable"], id) ? Claim::Ready : Claim::Open;
    all.push_back(
        {.id = id, .have = info["cost_gold"].whole(), .need = row["gold"].whole(), .claim = claim, .reward = getRewardTable(row["reward"])});
  }
  std::ranges::sort(all, readyFirst);
  return all;
}

class Spending : public ActivityPage {
 private:
  void load() override {
    clock(ui["lbl_time"]);
    fillList(ui["list_reward"], "reward_row", steps = {}, [](const Widget&, const Tier&) {});
    ask(shown, Request("getAct124Info").tell(Tell::Toast), [this](const Reply& reply) { show(reply.el(2)); });
  }
  void show(const Json& info) {
    if (info && info.size() == 0) return allClaimed();
    steps = readSteps(info);
    refresh();
    scrollTo(ui["list_reward"], 1, static_cast<int>(steps.size()));
  }

  void refresh() override {
    fillList(ui["list_reward"], "reward_row", steps, [this](const Widget& cell, const Tier& step, int place) {
      namespace Ink = LightWindowTxtColor;
      write(cell["pnl_text"],
            runs("累计消费{1}元宝|  {2}|/{3}", {Ink::CUSTOM, step.claim == Claim::Open ? Ink::RED : Ink::GREEN, Ink::CUSTOM},
                 {step.need, step.have, step.need}),
            kLeft);
      fillItems(cell["pnl_reward"], step.reward, {.cell = "item_small"});
      cell["img_get"].show(step.claim == Claim::Taken);
      cell["btn_get"].show(step.claim != Claim::Taken).onTap([this, id = step.id, place] { claim(id, place); });
      drawClaim(cell["btn_get"], step.claim, {.ready = "领取奖励"});
    });
  }

  void claim(int id, int place) {
    ask(shown, Request("getAct124Reward", id).store(gained(2)), [this, place](const Reply& reply) {
      constexpr double kScroll = 0.5;                      // the claimed row moves away before all take their new order
      const Json info = reply.el(3);
      setRedSpot(aid, std::ranges::count(readSteps(info), Claim::Ready, &Tier::claim) > 0);
      scrollTo(ui["list_reward"], std::min<int>(place + 1, static_cast<int>(steps.size())), static_cast<int>(steps.size()), kScroll);
      shown.after(kScroll, [this, info, hold = holdTouches()] { show(info); });
    });
  }

  std::vector<Tier> steps;
};
const DialogEntry<Spending> entry{"Activity124", {.layout = "Activity124", .host = Host::Page, .sample = {124}}};

}  // namespace
