// Several items that were gained; a touch sends each of them into the bag.
#include "engine/ui/layout.h"
#include "game/config/screen.h"
#include "game/items/item_flights.h"
#include "game/ui/dialog.h"
#include "game/ui/screen_fit.h"

namespace {

class GetNewToys2 : public Dialog {
 public:
  GetNewToys2() {
    ui["shade"].onTap([this] { collect(); });
    ui["btn_confirm"].onTap([this] { collect(); });
  }

 private:
  // The items, columns, whether counts and names show, what follows, the activity and what it says.
  void open(const Args& given) override {
    items = getRewardTable(given.el(1));
    then = given.call(5);
    // At least 1, because the places below divide by it.
    const int columns = std::max(1, given.el(2).as<int>());
    const Widget list = ui["pnl_list"];
    list.clear();
    for (int i = 0; const Item& item : items) {
      const NodePtr cell = layouts::make("item_props");
      drawItem(Widget(cell), item, {.count = given.el(3).flag(), .name = given.el(4).flag(), .bright = true, .tip = false});
      cell->setAnchor({0.5f, 0.5f});
      // Rows are centred on 0, 150 apart, and go down by 160. With 4 columns, i = 0 stands at
      // (-225, 250) and i = 5, the second of the second row, at (-75, 90).
      cell->setPosition({150 * (static_cast<float>(i % columns) - static_cast<float>(columns - 1) / 2), 250 - 160 * static_cast<float>(i / columns)});
      list.add(cell);
      ++i;
    }
    const float lines = std::ceil(static_cast<float>(items.size()) / static_cast<float>(columns));
    // The button takes the height at which the next row would stand: 6 items in 4 columns make 2
    // lines, so 250 - 320 = -70.
    ui["btn_confirm"].node()->setSlot({Side::Middle, Side::Middle, {.bottom = 250 - 160 * lines}});
    // Only the activity 421 names something bought; otherwise Label_8 shows and open() ends early.
    const Items bought = given.el(6).whole() == 421 ? getRewardTable(given.el(7)["act421_ten"]) : Items();
    ui["Label_8"].show(bought.empty());
    ui["Label_9"].show(!bought.empty());
    if (bought.empty()) return;
    const ItemView view = getItemInfo(bought.front());
    ui["Label_9"].text(tr("购买获得{1}*{2}，获赠：", {view.name, view.count}));
  }

  void collect() {
    const auto list = ui["pnl_list"].node();
    // open() added the cells in the order of items, so one index fits both; the smaller size keeps
    // it within either.
    for (size_t i = 0; i < std::min(items.size(), list->children().size()); ++i) {
      const Point from = list->toWorld(list->children()[i]->position());
      MessageManager::showItemMoveOne(items[i], {.from = from - Point{0, windowDrop()}, .count = true});
    }
    // With items and then emptied, a further tap sends nothing into the bag and calls nothing
    // twice.
    items.clear();
    const auto next = std::exchange(then, {});
    close();
    if (next) next({});
  }

  Items items;
  std::function<void(const Json&)> then;
};

const DialogEntry<GetNewToys2> entry{
    "when_getNewToys2", {.layout = "when_getNewToys_2", .presents = true, .sample = {"6005|12,14008|5,402|2,901|305,11002|1,10|200", 4, true, true}}};

}  // namespace
