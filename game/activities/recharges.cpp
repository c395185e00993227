// Rewards for the gold that he has bought since an activity began, step by step.
#include "game/activities/page.h"
#include "game/core/rows.h"
#include "game/items/gain.h"
#include "game/items/reward_ladder.h"

namespace {

// Where an activity's record says what has been claimed, and who books what a step brings.
struct Plan {
  // The two requests must answer in the same form: a record with "charge" and "reward" in the
  // second element, and the items gained there after a claim.
  const char *info, *claim;
  Claim (*claimOf)(const Json& record, const Json& step);
  bool isBookedByServer;
};
// Here the server has worked out the state of each step itself.
constexpr Plan kAnniversary{"getAct189Info", "gainAct189Reward", [](const Json&, const Json& step) { return claimOf(step["is_gain"].whole()); },
                            true};
// Here it is worked out from the record: with a charge of 600, a step of 500 is taken if its id is
// among the cid values in info, and ready if not.
constexpr Plan kSpring{"getAct605Info", "gainAct605Reward",
                       [](const Json& record, const Json& step) {
                         const bool isTaken{rows::find(record["info"], "cid", step["id"].whole())};
                         return claimOf(isTaken, record["charge"].whole() >= step["gold"].whole());
                       },
                       false};

class Recharges : public ActivityPage {
 public:
  explicit Recharges(const Plan& itsPlan) : plan(itsPlan) {
    ui["btn_charge"].onTap([this] {
      recharge();
      DialogManager.closeDialogByName("SpringFestivalList");               // the other list waits below
    });
  }

 private:
  void load() override {
    timeLeft(ui["lbl_time"]);
    ask(shown, Request(plan.info).tell(Tell::Toast), [this](const Reply& reply) {
      const Json record = reply.el(2);
      Tiers all;
      for (const Json& row : record["reward"])
        all.push_back({.id = row["id"].as<int>(),
                       .have = record["charge"].whole(),
                       .need = row["gold"].whole(),
                       .claim = plan.claimOf(record, row),
                       .reward = getRewardTable(row["reward"])});
      ui["lbl_sum"].text(record["charge"].text());
      steps.show(std::move(all));
      // The point in the list follows the steps just shown, and is set again after a claim.
      setRedSpot(aid, anyReady(steps.tiers()));
    });
  }

  void draw(const Widget& row, const Tier& step) {
    namespace Ink = LightWindowTxtColor;
    // Red marks a sum that is still too low. Ready and taken steps are both green.
    const Color sum = step.claim == Claim::Open ? Ink::RED : Ink::GREEN;
    drawTier(row, step, runs("累计充值{1}元宝 |{2}|/{3}", {Ink::CUSTOM, sum, Ink::CUSTOM}, {step.need, step.have, step.need}, 22));
    row["btn_get"].onTap([this, id = step.id] { claim(id); });
  }
  // Where the server books the items, they are fetched from it and merely announced here, because
  // adding them as well would count them twice. Otherwise gained() books them from the reply.
  void claim(int id) {
    const auto fetch = [](const Reply& reply) {
      refetchGains();
      showAddItemsMessage(getRewardTable(reply.el(2)));
    };
    // The steps are not asked for again after a claim, so the point is worked out from those that
    // the ladder holds.
    steps.claim(id, Request(plan.claim, id).tell(Tell::Toast).store(plan.isBookedByServer ? OnReply(fetch) : gained(2, Show::Toys)), {},
                [this] { setRedSpot(aid, anyReady(steps.tiers())); });
  }

  // Held by reference, so a plan must outlive its page, as the two constants above do.
  const Plan& plan;
  RewardLadder steps{shown, ui["list_reward"], "reward_row", [this](const Widget& row, const Tier& step) { draw(row, step); }};
};
const DialogEntry<Recharges> anniversary{"Activity189", {.layout = "Activity177", .host = Host::Page, .sample = {189}}, kAnniversary};
const DialogEntry<Recharges> spring{"Activity605", {.layout = "Activity605", .host = Host::Page, .sample = {605}}, kSpring};

}  // namespace
