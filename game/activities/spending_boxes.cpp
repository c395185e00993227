// Boxes along a way of spending; those that he has reached can be opened.
#include "game/activities/page.h"
#include "game/items/gain.h"
#include "game/items/reward_ladder.h"

namespace {

class SpendingBoxes : public ActivityPage {
 public:
  SpendingBoxes() {
    ui["btn_left"].onTap([this] { scrollPage(ui["list_boxs"], -1); });
    ui["btn_right"].onTap([this] { scrollPage(ui["list_boxs"], 1); });
  }

 private:
  // The amount spent goes straight to a label and not into the tiers; whether a box is ready comes
  // from the server's is_gain.
  void load() override {
    timeLeft(ui["lbl_time"]);
    ask(shown, Request("getAct188Info").tell(Tell::Toast), [this](const Reply& reply) {
      Tiers all;
      for (const Json& row : reply.el(2))
        all.push_back({.id = row["id"].as<int>(),
                       .need = row["consume"].whole(),
                       .claim = claimOf(row["is_gain"].whole()),
                       .reward = getRewardTable(row["reward"])});
      ui["lbl_cost_num"].text(reply.el(3).text());
      ui["lbl_get_num"].text(reply.el(4).text());
      boxes.show(std::move(all));
      // Read back from the ladder, so it must follow show, which takes the list over.
      setRedSpot(aid, anyReady(boxes.tiers()));
    });
  }

  void draw(const Widget& cell, const Tier& box) {
    // Indexed by the claim's own value, so the order must match that of Claim.
    constexpr Color kInks[] = {{215, 203, 183}, {248, 211, 122}, {107, 107, 107}};           // open, ready, taken
    constexpr int kClosed = 539, kShining = 544, kPictures = 5;
    const bool isReady = box.claim == Claim::Ready, isTaken = box.claim == Claim::Taken;
    // Closed boxes use pictures 540 to 544 and shining ones 545 to 549. Box 2 gets 541, or 546
    // when ready; ids below 1 or above 5 take the nearest picture, so a sixth box looks like the
    // fifth.
    const int picture = (isReady ? kShining : kClosed) + std::clamp(box.id, 1, kPictures);
    cell["lbl_num"].text(std::to_string(box.need)).color(kInks[static_cast<int>(box.claim)]);
    cell["btn_box"].picture(fmt::format("ui_hp/button/btn_0{}.png", picture)).grey(isTaken);
    cell["img_hasGet"].show(isTaken);
    // A ready box is claimed; any other only shows what it holds. The box is captured by value, so
    // the tap does not depend on the tier passed in.
    cell["btn_box"].onTap([this, isReady, box] {
      if (isReady)
        claim(box.id);
      else
        openDialog("RewardWindow", rewardList(box.reward));
    });
  }
  // Loads everything again after a claim, which renews the two numbers above the boxes as well as
  // the boxes and the red spot.
  void claim(int id) {
    boxes.claim(id, Request("gainAct188Reward", id).tell(Tell::Toast).store(gained(2, Show::Toasts)), {}, [this] { load(); });
  }

  RewardLadder boxes{shown, ui["list_boxs"], "Activity188_item", [this](const Widget& cell, const Tier& box) { draw(cell, box); }, nullptr};
};
const DialogEntry<SpendingBoxes> entry{"Activity188", {.layout = "Activity188", .host = Host::Page, .sample = {188}}};

}  // namespace
