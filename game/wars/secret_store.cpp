// The secret store of the capital: goods for points of the war over it, and while the tyrant unsettles the land, for those won against him.
#include "game/config/config_data.h"
#include "game/core/amount.h"
#include "game/items/gain.h"
#include "game/player/boss_unrest.h"
#include "game/shop/choose_count.h"
#include "game/ui/managers.h"

namespace {

struct Stock {
  int64_t points = 0;                                      // that he has
  Json goods{};
};

// The two stores differ only in this data: texts, commands, and read, which brings replies of
// different shape into one Stock. The dialog itself is the same for both.
struct Store {
  const char *points, *description;
  const char *question, *purchase;                         // commands
  Stock (*read)(const Reply&);
};
// The war store answers with points and goods as separate parts, the second and third; the
// tyrant's has both inside the second.
constexpr Store kOfWar{"血战积分:", "皇城秘库内可兑换极其稀有的红色图纸，兑换图纸所需血战积分由皇城血战时您的累计杀敌数和最高连杀数赢得！",
                       "getCenterShopInfo", "exchangeCenterItem", [](const Reply& reply) { return Stock{reply.el(2).whole(), reply.el(3)}; }},
    kOfTyrant{"BOSS积分:", "", "getAct179Info", "doAct179swap",
              [](const Reply& reply) { return Stock{reply.el(2)["score"].whole(), reply.el(2)["shop_config"]}; }};

struct Offer {
  Json row{};
  int item() const { return Item::of(row).id; }
  int64_t price() const { return row["score"].whole(); }
  int64_t done() const { return row["done"].whole(); }     // so many he has bought; only the tyrant's store has a limit
  int64_t limit() const { return row["limit"].whole(); }
};

// Up to 99999 the number is written out; above that it is rounded up to thousands: 100000 gives
// 100K, 100001 gives 101K. The text is for show only, and comparisons use the number itself.
std::string pointsText(int64_t points) {
  constexpr int64_t kLong = 99999, kThousand = 1000;
  return points > kLong ? fmt::format("{}K", (points - 1) / kThousand + 1) : std::to_string(points);
}

class SecretStore : public Dialog {
 public:
  SecretStore() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_left"].onTap([this] { turnTo(1); });
    ui["btn_right"].onTap([this] { turnTo(2); });
  }

 private:
  void open(const Args& given) override {                  // anything for the second page
    page = given.el(1) ? 2 : 1;
    // Emptied first, so that the refresh before the reply shows neither old goods nor old points.
    stock = {};
    // Must come before refresh(), as it picks the store whose title and description are then
    // drawn.
    load();
    refresh();
  }
  // A press for the page already open asks nothing. The buttons and goods change only when the
  // reply arrives and refresh() runs.
  void turnTo(int next) {
    if (std::exchange(page, next) != next) load();
  }

  void load() {
    // If the tyrant's store is closed, the second page falls back to the goods of the war, and
    // page remains 2.
    store = page == 2 && Uinfo::checkBossUnrestInfo({.openShop = true}) ? &kOfTyrant : &kOfWar;
    Request question(store->question);
    question.failed([this] { close(); });
    // read is captured with the question, so a reply is taken apart in the shape of the store that
    // was asked, even if store has changed since.
    ask(shown, std::move(question), [this, read = store->read](const Reply& reply) {
      stock = read(reply);
      refresh();
    });
  }

  void refresh() override {
    ui["btn_left"].enable(page == 2);
    ui["btn_right"].enable(page == 1);
    ui["lbl_score_title"].text(tr(store->points));
    ui["lbl_score"].text(pointsText(stock.points));
    ui["lbl_desc"].text(tr(store->description));
    std::vector<Offer> offers;
    // Goods whose item isn't in the configuration are left out, as there would be nothing to draw
    // them from.
    for (const Json& row : stock.goods)
      if (ConfigData::find("item", Item::of(row).id)) offers.push_back({row});
    fillGrid(ui["list_store"], "offer", offers, [this](const Widget& cell, const Offer& offer) { draw(cell, offer); });
  }

  void draw(const Widget& cell, const Offer& offer) {
    const ItemView item = getItemInfo({offer.item(), 1});
    drawItem(cell["cell"], {offer.item(), 1}, {.count = false});
    cell["lbl_name"].text(item.name).color(LightWindowTxtColorByQua[item.quality]);
    cell["img_price"].hide();
    cell["lbl_price"].text(tr("{1}积分", {pointsText(offer.price())}));
    // Grey is a hint only: the tap still leads through choose() to buy(), which gives the reason
    // for a refusal.
    cell["btn_buy"].grey(stock.points < offer.price() || isSoldOut(offer)).onTap([this, offer] { choose(offer); });
  }

  void choose(const Offer& offer) {
    // The inner max keeps a price of 0 from dividing by zero. With 250 points and a price of 100
    // the most is 2; with 50 it would be 0 and is raised to 1, so the choice still opens and buy()
    // then refuses.
    const int64_t most = stock.points / std::max<int64_t>(1, offer.price());
    chooseCount(shown, {.item = offer.item(),
                        .most = std::max<int64_t>(1, most),
                        .cost = [held = stock.points, price = offer.price()](int64_t count) { return pointsCost(times(price, count), held); },
                        .buy = [this, offer](int64_t count) { buy(offer, count); }});
  }

  // The war store has no limit, so its goods are never sold out, whatever their rows say.
  bool isSoldOut(const Offer& offer) const { return store == &kOfTyrant && offer.limit() <= offer.done(); }
  void buy(const Offer& offer, int64_t count) {
    // Refers to one of the two constants, not to the member, so the purchase goes to the store the
    // question was about even if store changes before the answer.
    const Store& from = *store;
    const std::string name = getItemInfo({offer.item(), 1}).name;
    const int64_t price = times(offer.price(), count);
    if (stock.points < offer.price()) return tell(Tell::Window, runs("积分不足"));
    if (isSoldOut(offer)) return tell(Tell::Window, runs("购买次数已达上限({1}/{2})", {}, {offer.done(), offer.limit()}));
    // The tyrant's question also tells the count after buying: with 2 done, 3 chosen and a limit
    // of 10 it reads 5/10.
    const Runs question = &from == &kOfTyrant
                              ? runs("花费{2}BOSS积分购买{1}?购买次数将达到({3}/{4})", {}, {name, price, plus(offer.done(), count), offer.limit()})
                              : runs("花费{2}血战积分购买{1}?", {}, {name, price});
    yesno(shown, {.text = question}, [this, &from, offer, count, name] {
      ask(shown, Request(from.purchase, offer.row["id"], count).once().store(gained(2, Show::News)), [this, name, count](const Reply&) {
        tell(Tell::Toast, runs("已购买{1}x{2}!", {}, {name, count}));
        // Asks for the store again, which brings the points left and the new counts of what was
        // bought.
        load();
      });
    });
  }

  int page = 1;
  const Store* store = &kOfWar;                            // whose goods these are: the tyrant's may close while he looks at them
  Stock stock{};
};
const DialogEntry<SecretStore> entry{"CptWarStore", {.layout = "cpt_war_store"}};

}  // namespace
