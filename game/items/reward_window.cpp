// What was gained, in a window: the caller has booked it already.
#include "game/items/items.h"
#include "game/ui/dialog.h"
#include "game/ui/lists.h"

namespace {

constexpr float kCell = 116, kGap = 14, kMostLines = 4.5f;

class RewardWindow : public Dialog {
 public:
  RewardWindow() {
    for (const char* button : {"btn_ok", "btn_close"}) {
      ui[button].onTap([this] {
        // Taken out before closing, so either button calls it once at most.
        const auto then = std::exchange(done, {});
        close();
        if (then) then({});
      });
    }
  }

 private:
  void open(const Args& given) override {
    const Items items = getRewardTable(given.el(1));
    const Json counts = given.el(2);
    done = given.call(3);
    const Widget list = ui["sl_rewards"];
    // Four items to a line, and the height leaves out the last gap: 5 items make 2 lines, 2 * 130
    // - 14 = 246. From 17 items on it stays at 4.5 lines, 571, and the cut line shows that there
    // is more. No items still give one line.
    const float lines = std::clamp(std::ceil(static_cast<float>(items.size()) / 4), 1.f, kMostLines);
    list.size({list.size().width, lines * (kCell + kGap) - kGap});
    const int columns = std::clamp(static_cast<int>(items.size()), 1, 4);   // a short line stands in the middle
    // Counts show unless the caller passes a second argument that is false.
    fillItems(list, items, {.count = !counts || counts.flag()}, {.columns = columns});
    scrollTo(list, 1, 1);
  }

  std::function<void(const Json&)> done;
};

const DialogEntry<RewardWindow> entry{
    "RewardWindow",
    {.layout = "RewardWindow",
     .presents = true,
     .sample = {"1|120000,2|45000,10|300,14008|5,100|125,200|2000001,250|9,700|502,402|1,800|20,901|305,11002|2,3009|10,6005|18"}}};

}  // namespace
