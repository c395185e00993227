// Rewards for the gold that he has spent since the activity began, step by step.
#include "game/activities/page.h"
#include "game/core/rows.h"
#include "game/items/gain.h"
#include "game/items/reward_ladder.h"

namespace {

Tiers readSteps(const Json& info) {
  Tiers all;
  for (const Json& row : info["cfg"]) {
    const int id = row["id"].as<int>();
    // The received list is asked first, so a step that stands in both lists counts as taken; one
    // in neither is still open.
    const Claim claim = rows::has(info["received"], id) ? Claim::Taken : rows::has(info["enable"], id) ? Claim::Ready : Claim::Open;
    all.push_back(
        {.id = id, .have = info["cost_gold"].whole(), .need = row["gold"].whole(), .claim = claim, .reward = getRewardTable(row["reward"])});
  }
  return all;
}

class Spending : public ActivityPage {
 private:
  void load() override {
    clock(ui["lbl_time"]);
    // Empties the ladder before asking, so no earlier steps stand there while the reply is under
    // way.
    ladder.show({});
    ask(shown, Request("getAct124Info").tell(Tell::Toast), [this](const Reply& reply) {
      // Info that is there but empty means that nothing is left to claim. Missing info does not
      // count as that and goes on to the ladder.
      if (const Json info = reply.el(2); info && info.size() == 0) return allClaimed();
      ladder.show(readSteps(reply.el(2)));
    });
  }
  void draw(const Widget& cell, const Tier& step) {
    namespace Ink = LightWindowTxtColor;
    drawTier(cell, step,
             runs("累计消费{1}元宝|  {2}|/{3}", {Ink::CUSTOM, step.claim == Claim::Open ? Ink::RED : Ink::GREEN, Ink::CUSTOM},
                  {step.need, step.have, step.need}),
             {.ready = "领取奖励"});
    // The answer to a claim carries the new steps in its third place, so the ladder is rebuilt
    // without loading again. The red spot is then set from those steps, and if none are left the
    // page changes to its final state half a second later.
    cell["btn_get"].onTap([this, id = step.id] {
      ladder.claim(
          id, Request("getAct124Reward", id).store(gained(2)), [](const Reply& reply) { return readSteps(reply.el(3)); },
          [this] {
            setRedSpot(aid, anyReady(ladder.tiers()));
            if (ladder.tiers().empty()) shown.after(0.5, [this] { allClaimed(); });
          });
    });
  }

  RewardLadder ladder{shown, ui["list_reward"], "reward_row", [this](const Widget& cell, const Tier& step) { draw(cell, step); }};
};
const DialogEntry<Spending> entry{"Activity124", {.layout = "Activity124", .host = Host::Page, .sample = {124}}};

}  // namespace
