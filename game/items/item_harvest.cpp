// A harvest of items over the city; a touch sends them into the bag.
#include "engine/action.h"
#include "engine/ui/layout.h"
#include "game/config/screen.h"
#include "game/items/gain.h"
#include "game/ui/dialog.h"

namespace {

// A point of the screen; collect converts it into the coordinates of the cells before they move
// there.
constexpr Point kBag{135, 35};
constexpr size_t kInLine = 5, kLines = 3;

// Lays the rewards out in a centred block when opened, and on a tap on the shade shrinks them into
// the bag, reports them and closes.
class GetManyItem : public Dialog {
 public:
  GetManyItem() {
    ui["shade"].onTap([this] { collect(); });
  }

 private:
  void open(const Args& given) override {
    items = getRewardTable(given.el(1));
    // collect leaves this true, so without the reset a second opening would ignore the tap.
    flying = false;
    place();
  }
  void closed() override { ui["cells"].clear(); }

  void place() {
    const Widget cells = ui["cells"];
    cells.clear();
    // Rounds up: 7 items make (7 + 4) / 5 = 2 lines. What exceeds 15 gets no cell, but the message
    // in collect still names it.
    const size_t lines = std::clamp<size_t>((items.size() + kInLine - 1) / kInLine, 1, kLines);
    const float first =
        lines == 1 ? 120 * static_cast<float>(items.size() + 1) / 2 : 360;   // full lines stand centred, the last one begins with them
    for (size_t i = 0; i < std::min(items.size(), kInLine * kLines); ++i) {
      const NodePtr cell = layouts::make("item_props");
      drawItem(Widget(cell), items[i], {.bright = true, .tip = false});
      Widget(cell)["count"].text(std::to_string(getItemInfo(items[i]).count));
      const auto column = static_cast<float>(i % kInLine + 1), line = static_cast<float>(i / kInLine);
      cell->setAnchor({0.5f, 0.5f});
      // Five columns stand from 120 - 360 = -240 to 240; two lines stand at 75 and -75, three at
      // 150, 0 and -150.
      cell->setPosition({120 * column - first, 75 * (static_cast<float>(lines) - 1) - 150 * line});
      cells.add(cell);
    }
  }

  void collect() {
    // Further taps during the flight do nothing, so the message comes once.
    if (std::exchange(flying, true)) return;
    const auto cells = ui["cells"].node();
    for (const NodePtr& cell : cells->children())
      cell->run(sequence(together(moveTo(0.5, cells->toLocal(kBag)), scaleTo(0.5, {0.1f, 0.1f})), hide()));
    shown.after(0.5, [this] {
      showAddItemsMessage(items);
      close();
    });
  }

  Items items;
  bool flying = false;
};

const DialogEntry<GetManyItem> entry{
    "showGetManyItem", {.layout = "showGetManyItem", .presents = true, .sample = {"6001|12,6002|8,6003|5,6004|3,6005|2,6006|1,6007|4"}}};

}  // namespace
