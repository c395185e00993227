// What a box holds, shown beside it.
#include "game/config/screen.h"
#include "game/items/items.h"
#include "game/ui/managers.h"

namespace {

class BoxTip : public Dialog {
  void open(const Args& given) override {                  // the box, and its rewards
    fillItems(ui["pnl_rewards"], getRewardTable(given.el(2)), {.cell = "item_small"});
    if (const NodePtr box = given.widget(1).node()) stand(*box);
  }

  // On the side with more room, and away from the nearer edge.
  void stand(const Node& box) const {
    const Size size = box.size(), screen = WIN_SIZE();
    const Point foot = box.toWorld({0, 0}), head = box.toWorld({size.width, size.height});
    const bool isRight = foot.x + head.x < screen.width, isLow = foot.y + head.y < screen.height;
    ui.node()->setAnchor({isRight ? 0.f : 1.f, isLow ? 0.f : 1.f});
    ui.place(ui.node()->parent()->toLocal({isRight ? head.x : foot.x, isLow ? foot.y : head.y}));
    ui["img_tri"].picture(isRight ? "look/arrow-left.png" : "look/arrow-right.png");
    constexpr float kOut = -22, kUp = 8;                   // of the pointer, beyond the side and from the corner
    ui["img_tri"].node()->setSlot(
        {.x = isRight ? Side::Left : Side::Right, .y = isLow ? Side::Bottom : Side::Top, .margin = {kOut, kUp, kOut, kUp}, .apart = true});
  }
};
const DialogEntry<BoxTip> entry{"BoxRewardsTip",
                                {.layout = "BoxRewardsTip", .host = Host::Tip, .sample = {Json(), "10|100,16003|5,13001|3,11004|2"}}};

}  // namespace
