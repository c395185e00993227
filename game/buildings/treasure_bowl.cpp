// The treasure bowl: bags that are opened and bought. Beside them he exchanges resources, and packs them into bales.
#include "engine/action.h"
#include "game/buildings/bowl.h"
#include "game/buildings/bowl_bales.h"
#include "game/buildings/bowl_exchange.h"
#include "game/core/dice.h"
#include "game/core/flow.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/spend.h"
#include "game/player/building.h"
#include "game/ui/choice.h"
#include "game/ui/effects.h"
#include "game/ui/help_id.h"
#include "game/ui/hold.h"
#include "game/ui/managers.h"

namespace {

struct Tab {
  const char *button, *panel, *line;
  int help, level;                                         // level: of the building that opens it
};
constexpr Tab kTabs[] = {{"btn_treasure", "pnl_treasure", "lb_title", HelpID::TREASURE_BOWL, 1},
                         {"btn_change", "pnl_change", "lb_title_2", HelpID::TREASURE_BOWL_CHANGE, 2},
                         {"btn_packet", "pnl_packet", "lb_title_3", HelpID::TREASURE_BOWL_PACKAGE, 3}};
constexpr int kBags = 0, kBales = 2;                       // of the tabs

constexpr int kSlots = 8, kOffer = 9;                      // as the server counts them

void tellBought() { tell(Tell::Toast, runs("主公今日已购买，请您明日再来！")); }

class TreasureBowl : public Dialog {
 public:
  TreasureBowl() : exchange(ui, shown), bales(ui, shown) {
    for (int tab = 0; tab < std::ssize(kTabs); ++tab) ui[kTabs[tab].button].onTap([this, tab] { choose(tab); });
    for (int slot = 1; slot <= kSlots; ++slot)
      for (const Widget& area : {slotAt(slot), button(slot)}) area.onTap([this, slot] { press(slot); });
    button(kOffer).onTap([this] { buyOffer(); });
    ui["btn_buy"].onTap([this] { buy(looked); });
    ui["btn_close_0"].onTap([this] { ui["pnl_apart"].hide(); });
    ui["rays"].node()->run(forever(rotateBy(40, 360)));
  }

 private:
  void open(const Args&) override {
    for (const Tab& tab : kTabs) ui[tab.button].show(tab.level <= std::max(1, Uinfo::getBuildingLvByType(BuildingType::JU_BAO_PEN)));
    ui["pnl_apart"].hide();
    exchange.open();
    bales.reset();
    const int tab = renews() ? tabs.chosen() : kBags;
    tabs.start(kBags);
    choose(tab);
    refresh();
    ask(shown, Request("getTreasureBowlInfo").store([](const Reply& reply) { todaysBowl() = readBowl(reply.el(2)); }),
        [this](const Reply&) { refresh(); });
    shown.every(1, [this] { writeTime(); });
    renewDaily();
  }

  void refresh() override {
    const Bowl& bowl = todaysBowl();
    for (int slot = 1; slot <= std::min<int>(kSlots, std::ssize(bowl.bags)); ++slot) paint(slot);
    if (!bowl.bags.empty()) paintOpen(kOffer, bowl.offer);
    writeTime();
  }

  void choose(int tab) {
    if (tab == kBales)
      bales.fetch([this] { tabs.choose(kBales); });
    else
      tabs.choose(tab);
  }

  void writeTime() {
    constexpr Color kGold{254, 213, 71}, kRed{255, 80, 80};
    const Bowl& bowl = todaysBowl();
    const int64_t left = bowl.opens - getSvcTime();
    const bool allOpen = std::ranges::all_of(bowl.bags, [](const Bowl::Bag& bag) { return bag.state == Bowl::Open; });
    const bool waits = left > 0 && !allOpen && !bowl.tomorrow;
    const Widget line = ui["lb_title"];
    if (waits)
      line.text(tr("打开宝袋CD：{1}", {timeText(left, TimeText::MinuteSecond)}));
    else if (!bowl.bags.empty())
      line.text(tr(bowl.tomorrow ? "明天宝袋福利展示" : "聚宝盆每日限购一次"));
    line.color(waits ? kRed : kGold);
  }

  Widget slotAt(int slot) const { return ui[fmt::format("img_BG{}", slot)]; }
  Widget button(int slot) const { return ui[fmt::format("btn_select{}", slot)]; }

  void paint(int slot) const {
    const Bowl& bowl = todaysBowl();
    const Bowl::Bag bag = bowl.bag(slot);
    if (bowl.tomorrow || bag.state == Bowl::Open) return paintOpen(slot, bag);
    if (bag.state == Bowl::Closed) turn(slot, false);      // a bought one stays as it was
  }
  void turn(int slot, bool open) const {
    const Widget cell = slotAt(slot);
    cell["img_bd"].show(!open);
    for (const char* part : {"Image_115", "pnl_name", "pnl_cost"}) cell[part].show(open);
    button(slot).show(open);
  }
  void paintOpen(int slot, const Bowl::Bag& bag) const {
    if (slot != kOffer) turn(slot, true);
    const Widget cell = slotAt(slot);
    const ItemView view = getItemInfo(bag.item);
    drawItem(cell["Image_115"], bag.item, {.tip = slot == kOffer});        // a touch on a bag buys it
    cell["lb_cost"].text(numberFormat(bag.price));
    if (slot == kOffer)
      write(cell["pnl_name"], {RTE(tr("{1} x{2}", {view.name, view.count}), 29, DarkWindowTxtColor::CUSTOM_YELLOW)}, kLeft);
    else
      write(cell["pnl_name"], {RTE(view.name, 22, kWhite)}, kCentred);
  }

  void press(int slot) {
    const Bowl& bowl = todaysBowl();
    if (slot > std::ssize(bowl.bags)) return;
    if (bowl.bought) return tellBought();
    if (bowl.bag(slot).state == Bowl::Open) return buy(slot);
    if (bowl.canOpen(getSvcTime()))
      openBag(slot);
    else
      look(slot);
  }

  void openBag(int slot) {
    constexpr double kShakes = 1.5;
    const auto keep = [](const Reply& reply) { todaysBowl() = readBowl(reply.el(4)); };
    ask(shown, Request("doDrawCard", slot).tell(Tell::Toast).store(keep), [this, slot](const Reply&) {
      slotAt(slot)["img_bd"].hide();
      playOnce(shown, slotAt(slot), "treasure_bag1");
      writeTime();
      const Step shake = [this](const Fn& done) { shown.after(kShakes, done); };
      const Step open = [this, slot](const Fn& done) {
        paint(slot);
        done();
      };
      play(shown, {shake, open}, [hold = holdTouches()] {});
    });
  }

  // What the closed bags hold, but not which holds what.
  void look(int slot) {
    looked = slot;
    Items inside;
    for (const Bowl::Bag& bag : todaysBowl().bags)
      if (bag.state == Bowl::Closed) inside.push_back(bag.item);
    shuffle(inside);
    for (int place = 1; place <= kSlots; ++place) {
      const Widget cell = ui[fmt::format("img_itemDi_{}", place)];
      cell.show(place <= std::ssize(inside));
      if (cell.shown()) drawItem(cell, inside[static_cast<size_t>(place - 1)]);
    }
    ui["pnl_apart"].show();
  }

  void buy(int slot) {
    ui["pnl_apart"].hide();
    const Bowl::Bag bag = todaysBowl().bag(slot);
    const ItemView view = getItemInfo(bag.item);
    const Runs text = bag.state == Bowl::Open ? runs("聚宝盆每日限购一次，确认消耗{1}银两购买{2}x{3}？", {}, {bag.price, view.name, view.count})
                                              : runs("聚宝盆每日限购一次，确认消耗{1}银币直接购买宝袋？", {}, {bag.price});
    buy(slot, {SILVER, bag.price}, text);
  }
  void buyOffer() {
    if (todaysBowl().bags.empty()) return;
    if (todaysBowl().bought) return tellBought();
    const Bowl::Bag offer = todaysBowl().offer;
    const ItemView view = getItemInfo(offer.item);
    buy(kOffer, {GOLD, offer.price}, runs("聚宝盆每日限购一次，确认消耗{1}元宝购买{2}x{3}？", {}, {offer.price, view.name, view.count}));
  }

  void buy(int slot, const Item& price, const Runs& question) {
    const auto book = [price](const Reply& reply) {
      const Items gain = getRewardTable(reply.el(2));
      addItems(gain, Show::News);
      todaysBowl() = readBowl(reply.el(5));
      todaysBowl().bought = true;
      session().after(price.id == SILVER ? 1 : 0, [gain] { openDialog("when_getNewToys", rewardList(gain)); });
    };
    const Deal deal{.cost = {price},
                    .question = {.text = question, .yes = "确认"},
                    .source = {.screen = UI_TYPE::BUILDING, .building = BuildingType::JU_BAO_PEN, .item = price.id, .way = WAY_TYPE::BUY_PACKET}};
    spend(shown, deal, Request("doBuyCard", slot).tell(Tell::Toast).on(100, remedyOf(3)).store(spentToday({price})).store(book),
          [this](const Reply&) {
            refresh();
            for (int each = 1; each <= kOffer; ++each)
              if (button(each).shown()) playOnce(shown, button(each), "general_upgrade");
          });
  }

  BowlExchange exchange;
  BowlBales bales;
  Choice tabs{[this](int tab, bool on) {
                setTabButtonFontColor(ui[kTabs[tab].button], on);
                for (const char* part : {kTabs[tab].panel, kTabs[tab].line}) ui[part].show(on);
                if (on) help(kTabs[tab].help);
              },
              [](int) {}};
  int looked = 0;                                          // the closed bag that he thinks of buying
};
const DialogEntry<TreasureBowl> entry{"TreasureBowl", {.layout = "TreasureBowl", .title = "聚宝盆", .help = HelpID::TREASURE_BOWL, .full = true}};

}  // namespace
