// Six goods at prices that fall with each purchase: for tokens of a hero, or for treasures of the season. They can be changed for others.
#include "game/activities/page.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/names.h"
#include "game/config/pictures.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/spend.h"
#include "game/items/treasures.h"
#include "game/player/activity_record.h"
#include "game/player/hero.h"
#include "game/player/refetch.h"
#include "game/ui/countdown.h"
#include "game/ui/effects.h"

namespace {

// The token count is also written as a plain 7 in the texts of aboutHero() and employ(), so a
// change of kTokens has to be made there too.
constexpr int kToken = 18003, kHero = 2000013;
constexpr int64_t kTokens = 7;                             // for the hero

// Names of the three requests. Both fairs read the same places of the replies, so nothing but
// these names differs in fetch(), buy() and renew().
struct Fair {
  const char *info, *buy, *renew;
};
constexpr Fair kOfHero{"getAct111Info", "buyActItem", "refreshItems"};
constexpr Fair kOfTreasures{"getAct196Info", "buyAct196Item", "refreshAct196Items"};

struct Goods {
  int64_t id = 0;
  Item item{};
  int64_t price = 0, fullPrice = 0;
  bool isBought = false;

  // What is still to be paid, not what is taken off: a price of 45 against a full 60 gives 45 *
  // 100 / 60 = 75. Multiplying first keeps the whole division from falling to 0. The result stays
  // within 1 to 99, and a missing full price counts as 99.
  int64_t percent() const { return fullPrice > 0 ? std::clamp<int64_t>(times(price, 100) / fullPrice, 1, 99) : 99; }
};
// Each row holds five numbers between bars, and part() of the same row becomes the id that buy()
// sends back.
std::vector<Goods> readGoods(const Json& rows) {
  std::vector<Goods> all;
  for (const Json& row : rows) {
    // In the text the bought flag stands before the full price, while Goods has it last; the names
    // keep the two orders apart.
    const auto [id, count, price, bought, fullPrice] = numbers<5>(ActivityRecord{row}.value().text(), '|');
    const Item item{asInt(id), count};
    // Goods whose item is not in the config are left out, so the grid can show fewer than the
    // reply has.
    if (ConfigData::find("item", item.id)) all.push_back({ActivityRecord{row}.part(), item, price, fullPrice, bought == 1});
  }
  return all;
}

class FairPage : public ActivityPage {
 public:
  FairPage() {
    ui["btn_update"].onTap([this] { renew(); });
    ui["btn_employ"].onTap([this] { employ(); });
    highlight(ui["img_reward"], ButtonEffect::RECT, true);
  }

 private:
  static constexpr int kTreasures = 196;

  // Any other number than 196 is treated as the hero's fair.
  bool isOfTreasures() const { return aid == kTreasures; }
  const Fair& fair() const { return isOfTreasures() ? kOfTreasures : kOfHero; }

  void load() override {
    clock(ui["desc"]);
    // Emptied before the request, so that refresh() and renew() do nothing until a record has
    // come.
    info = {};
    ui["pnl_act111"].show(!isOfTreasures());
    for (const char* part : {"pnl_refineCount", "image_replace", "img_lbl"}) ui[part].show(isOfTreasures());
    write(ui["pnl_desc"], isOfTreasures() ? runs("购买炼制材料，有机会获得本期高亮宝物！购买次数越多，折扣越高。", {kInk}, {}, kText) : aboutHero());
    shown.on(EventName::PROCESS_ACTIVE, [this](const Json&) { fetch(); });
    fetch();
  }
  void closed() override { refetch(session(), {InfoType::ACTIVITY}); }

  void fetch() {
    need(Request(fair().info).tell(Tell::Toast), [this](const Reply& reply) { take(reply.el(2)); });
  }
  // The replies of fetch(), buy() and renew() all end here, each with a whole new record that
  // replaces the old one. Only employ() changes the record in place.
  void take(const Json& record) {
    info = record;
    refresh();
  }

  // ---- what it shows ----

  static Runs aboutHero() {
    // The bars cut the text into four pieces, one colour for each. The name fills {1} wherever it
    // occurs, so three values are enough.
    const Hero hero{ConfigData::row("hero", kHero)};
    const int64_t quality = hero.quality();
    return runs("买的越多，折扣越高，最高50%折扣，{1}的信物集齐7个可招募金将{1}！{1}信物活动结束会消失！{1}武将品质：|{2}| 兵种：|{3}",
                {kInk, DarkWindowTxtColorByQua[quality], kInk, DarkWindowTxtColor::GOLD},
                {hero.name(), QUA_CLR_STR(quality), MILITARY_NAME(hero.troop())}, kText);
  }

  void refresh() override {
    if (!info) return;
    if (isOfTreasures())
      drawTreasure();
    else
      drawHero();
    fillGrid(ui["pnl_reward"], "Activity111_item", readGoods(info["data"]), [this](const Widget& cell, const Goods& goods) { draw(cell, goods); });
    drawRenewals();
  }

  void drawHero() const {
    const bool isHere = info["get_hero"].whole() == 1;
    ui["lbl_count_hero"].text(std::to_string(getItemNum(kToken)));
    ui["img_hasEmployed"].show(isHere);
    // Grey is only the look here; employ() counts the tokens again and answers with a message when
    // they are too few.
    ui["btn_employ"].show(!isHere).grey(getItemNum(kToken) < kTokens);
    // The empty handler matters because drawTreasure() uses the same picture and opens a tip from
    // it.
    ui["img_reward"].picture(getHeroImagePath(kHero)).onTap({});
  }
  void drawTreasure() const {
    // With an upper bound of 20 and 6 already bought, 14 are left for today.
    const int64_t left = info["refine_count_upper_bound"].whole() - info["refine_count"].whole();
    write(ui["pnl_refineCount"], runs("今日购买次数剩余：|{1}", {DarkWindowTxtColor::GOLD, DarkWindowTxtColor::GREEN}, {left}, 24), kLeft);
    const Json kind = ConfigData::find("season_talisman", info["highlight_reward"].whole());
    // The tip takes an item of type TREASURE whose count carries the tid of the config row, not a
    // number of pieces.
    const Json item = Json::map({{"itemid", TREASURE}, {"count", kind["tid"]}});
    ui["lbl_name"].text(kind["name"].text());
    ui["img_reward"].picture(gearPicture(treasureOf(kind))).onTap([item, picture = ui["img_reward"]] {
      openDialog("SeasonTreasureTip", item, "activity", -1, picture);
    });
  }

  void draw(const Widget& cell, const Goods& goods) {
    drawItem(cell["cell"], goods.item);
    drawPrice(cell["btn_buy"], {GOLD, goods.price});
    // The goods are copied into the handler, since the list from readGoods() is gone once
    // refresh() returns.
    cell["btn_buy"].show(!goods.isBought).onTap([this, goods] { buy(goods); });
    cell["lbl_has_buy"].show(goods.isBought);
    cell["img_hot"].show(!goods.isBought && goods.price < goods.fullPrice);
    cell["lbl_discount"].text(fmt::format("{}%", goods.percent()));
  }

  std::array<int64_t, 2> renewals() const {                // free ones, and when one more comes
    return numbers<2>(ActivityRecord{info["refresh"]}.value().text(), '|');
  }
  void drawRenewals() {
    const auto [free, next] = renewals();
    // A time that has passed means that nothing is being waited for; the label is then emptied and
    // hidden, and no countdown starts.
    const bool isWaiting = next > getSvcTime();
    ui["lbl_times"].text(tr("免费刷新次数: {1}/4", {free}));
    // The same condition under which renew() refuses: no free renewal left and all the paid ones
    // used.
    ui["btn_update"].grey(free == 0 && info["gold_refresh_count"].whole() >= kMostPaid);
    ui["lbl_refresh_time"].text("").show(isWaiting);
    // At the end of the countdown the record is fetched again, because the new number of free
    // renewals comes from the server and is not counted here.
    if (isWaiting) countdown(shown, ui["lbl_refresh_time"], {.end = next, .pattern = runs("刷新次数恢复: {1}")}, [this] { fetch(); });
  }

  // ---- what he does ----

  void buy(const Goods& goods) {
    const ItemView view = getItemInfo(goods.item);
    const Question question{.text = runs("是否花费{1}元宝购买{2}x{3}", {}, {goods.price, view.name, view.count})};
    // The reply holds what was gained in part 2, the new record in part 3 and the gold in part 4.
    // For renew() the record is in part 2 and the gold in part 3.
    spend(shown, {.question = question}, Request(fair().buy, goods.id).store(gained(2)).store(spentOf(GOLD, 4)),
          [this](const Reply& reply) { take(reply.el(3)); });
  }

  void renew() {
    constexpr int64_t kDearest = 100, kFirst = 10, kMore = 2;              // the price
    if (!info) return;
    const int64_t paid = info["gold_refresh_count"].whole();
    const bool isFree = renewals()[0] > 0;
    // The limit holds for paid renewals alone, so a free one still goes through after fifty paid
    // ones.
    if (!isFree && paid >= kMostPaid) return tell(Tell::Window, runs("元宝刷新次数已达上限"));
    // It starts at 10 and grows by 2 with each paid renewal: after 5 of them it is 20, after 45 it
    // is 100, and there it stays.
    const int64_t price = std::min(kDearest, kFirst + kMore * paid);
    // A free renewal has an empty question text, a paid one names its price.
    spend(shown, {.question = {.text = isFree ? Runs() : runs("是否花费{1}元宝立刻刷新", {}, {price})}},
          Request(fair().renew).tell(Tell::Toast).store(spentOf(GOLD, 3)), [this](const Reply& reply) { take(reply.el(2)); });
  }

  void employ() {
    if (getItemNum(kToken) < kTokens) return tell(Tell::Window, runs("信物不足，集齐7个信物即可招募武将"));
    ask(shown, Request("getActHero").store(gained(2)).store(spent(Items{{kToken, kTokens}})), [this](const Reply&) {
      // This reply brings no new record, so the flag is set by hand; refresh() then hides the
      // button and shows the mark that he is here.
      info.set("get_hero", 1);
      refresh();
    });
  }

  static constexpr Color kInk = DarkWindowTxtColor::CUSTOM_YELLOW;
  static constexpr float kText = 21;
  static constexpr int64_t kMostPaid = 50;                 // renewals for gold
  Json info;
};
const DialogEntry<FairPage> entry{"Activity111", {.layout = "Activity111", .host = Host::Page, .sample = {111}}};

}  // namespace
