/*
 * Offers up to four items in a dialog and carries out the use or purchase of the marked one. show
 * guards the caller's callbacks, opens the dialog and hands over the choice, which choose stores
 * and draws. All later steps work from two shared members, choice and chosen: select decides which
 * of the two buttons is seen, and use or buy leads on to the callbacks and closes the dialog.
 */
#include "game/items/item_select.h"

#include "game/config/config_data.h"
#include "game/config/item_kind.h"
#include "game/config/screen.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/player/lord.h"
#include "game/ui/managers.h"
#include "game/ui/message_manager.h"

namespace {

// The layout must have a part img_1 to img_4 for these; slots count from 1.
constexpr int kSlots = 4;

class ItemSelectDialog : public Dialog {
 public:
  ItemSelectDialog() {
    for (int slot = 1; slot <= kSlots; ++slot) part(slot).onTap([this, slot] { select(slot); });
    ui["btn_use"].onTap([this] { use(); });
    ui["btn_buy"].onTap([this] { buy(); });
    ui["btn_close"].onTap([this] { close(); });
  }

  void choose(ItemChoice next) {
    choice = std::move(next);
    ui["lbl_info"].text(choice.title);
    refresh();
  }

 private:
  void open(const Args& given) override {
    ui.node()->setOrder(ZORDER::ITEM_SELECT);
    chosen = 1;
    ItemChoice sample{.title = given.el(1).text()};
    for (const int64_t item : numbers(given.el(2).text())) sample.items.push_back(static_cast<int>(item));
    choose(sample);
  }

  void refresh() override {
    for (int slot = 1; slot <= kSlots; ++slot) {
      const int item = itemAt(slot);
      part(slot).show(item);
      if (item) drawItem(part(slot), {item, getItemNum(item)}, {.tip = false});
    }
    select(chosen);
  }

  void select(int slot) {
    // Hiding comes first, so that selecting the marked slot again leaves it marked.
    part(chosen)["img_select"].hide();
    part(slot)["img_select"].show();
    // Must be set before the lines below, as cost and freeUse look up the item of the chosen slot.
    chosen = slot;
    const int item = itemAt(slot);
    if (!item) return;
    const Json row = ConfigData::find("item", item);
    const std::string name = row["name"].text();
    const auto text = choice.texts.find(item);
    const int64_t free = freeUse().left, held = getItemNum(item);
    ui["lbl_tip"].text(row ? tr("{1}:{2}", {name, text == choice.texts.end() ? ItemKind{row}.effect() : text->second}) : "");
    const std::string price = free > 0 ? tr("剩余免费次数:{1}", {free}) : tr("消耗{1}个{2}", {cost(), name});
    ui["lbl_useInfo"].text(row ? price : "");
    // With a cost of 3, two held and no free use left, only the button to buy is shown.
    const bool usable = free > 0 || held >= cost();
    ui["btn_use"].show(usable);
    ui["btn_buy"].show(!usable);
  }

  void use() {
    const int item = itemAt(chosen), type = freeUse().left > 0 ? freeUse().type : 0;
    finish([this, item, type] {
      if (choice.use) choice.use(chosen, item, type);
    });
  }

  void buy() {
    const int item = itemAt(chosen);
    const Json row = ConfigData::find("item", item);
    if (!row["price"]) {
      MessageManager::show(tr("无法购买"));
      return close();
    }
    // Where a use has a cost of its own, only the lacking ones are bought: a cost of 5 with 2 held
    // gives 3, at a price of 10 each 30 gold. The button shows only when too few are held, so the
    // count is at least 1.
    const int64_t count = cost() - (choice.costs.contains(item) ? getItemNum(item) : 0), price = times(row["price"].whole(), count);
    const Question question{.text = runs("是否用{1}元宝购买{2}个[{3}]并使用?", {}, {price, count, row["name"]})};
    // Item, count and price are copied, so what is paid is what the question named.
    yesno(shown, question, [=, this] { pay(item, count, price); });
  }

  void pay(int item, int64_t count, int64_t price) {
    choice.source.item = item;
    if (!checkRes(gold(price), choice.source)) return close();
    // A caller with its own buy does the purchase himself; this dialog then sends nothing.
    if (choice.buy || !choice.use)
      return finish([this] {
        if (choice.buy) choice.buy(chosen);
      });
    Request request("buyGoldShopSellsByCount", item, count);
    request.tell(Tell::Toast).store([](const Reply& reply) { Uinfo::setGold(reply.el(3).whole(), Uinfo::Cost); });
    // Slot and callback are copied, so the reply does not depend on what the dialog holds by then.
    // The type is 0, since the bought item is used up.
    request.store([use = choice.use, slot = chosen, item](const Reply&) { use(slot, item, 0); });
    ask(shown, request.pays().ended([this](bool) { close(); }));
  }

  void finish(const Fn& act) {
    act();
    close();
  }

  Widget part(int slot) const { return ui[fmt::format("img_{}", slot)]; }
  // 0 stands for an empty slot: with three items, slot 4 gives 0 and refresh hides it.
  int itemAt(int slot) const { return slot <= static_cast<int>(choice.items.size()) ? choice.items[static_cast<size_t>(slot - 1)] : 0; }
  int64_t cost() const {
    const auto found = choice.costs.find(itemAt(chosen));
    return found == choice.costs.end() ? 1 : found->second;
  }
  ItemChoice::Free freeUse() const {
    const auto found = choice.free.find(itemAt(chosen));
    return found == choice.free.end() ? ItemChoice::Free() : found->second;
  }

  ItemChoice choice;
  int chosen = 1;
};

const DialogEntry<ItemSelectDialog> entry{"ItemSelect", {.layout = "ItemSelect", .sample = {"迁城准备", "11000,11001,11002"}}};

}  // namespace

void ItemSelect::show(Scope& owner, ItemChoice choice) {
  // An empty callback stays empty, because use and pay test for that to choose their way.
  if (choice.use) choice.use = owner.guard(choice.use);
  if (choice.buy) choice.buy = owner.guard(choice.buy);
  if (auto* const chooser = entry.open()) chooser->choose(std::move(choice));
}

void ItemSelect::close() { DialogManager.closeDialogByName("ItemSelect"); }
