// The bandits' invasion: who comes and in which phase, and what their tokens and the points for a defended castle buy.
#include "game/config/ids.h"
#include "game/config/names.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/net/ask.h"
#include "game/net/pushes.h"
#include "game/player/bonuses.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"
#include "game/ui/countdown.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"
#include "game/world/land.h"
#include "game/world/land_look.h"

namespace EventName {
// Holds the invasion record the server last sent and draws two dialogs from it: one with the two
// phases of the invasion, one that serves as the points shop or the token shop. question() asks
// for the record, keep() stores it and dispatches INVASION_CHANGED, and both dialogs redraw on
// that event. A purchase takes the same road: book() works the reply into a copy of the record and
// hands it to keep(). The phase is not stored but worked out from the record and the server's
// clock whenever it is needed.
inline constexpr Event INVASION_CHANGED{"invasion_changed"};
}

namespace {

enum Shop : int { kPoints = 1, kTokens = 2 };
// The first two values are compared with what the server sends; kOver also stands for every other
// value and for a phase whose end has passed.
enum Phase : int { kCamps = 1, kAttacks = 2, kOver = 3 };

struct State {
  Scope& session;
  Json invasion{};                                         // as the server last told, with what he has bought since
};
SessionState<State> my;

// The record must be stored before the event goes out, because the listeners redraw from
// my->invasion.
void keep(const Json& invasion) {
  my->invasion = invasion;
  EventCenter::dispatchEvent(EventName::INVASION_CHANGED);
}
// Storing is part of the request itself, so callers add only how to wait or what to do on failure.
// Their redraw comes through the event from keep().
Request question() {
  return Request("getAct139Info").store([](const Reply& reply) { keep(reply.el(2)); });
}

// In "status" the first element is the phase and the second the time at which it ends.
int64_t endOfPhase() { return my->invasion["status"].el(2).whole(); }
Phase phase() {
  const int64_t told = my->invasion["status"].el(1).whole();
  // The end itself no longer counts: a phase told to end at 1000 is running at 999 and gives kOver
  // at 1000.
  return endOfPhase() > getSvcTime() && (told == kCamps || told == kAttacks) ? static_cast<Phase>(told) : kOver;
}

// Shows both phases, each with a countdown while it runs and a fixed sentence otherwise.
class Invasion : public Dialog {
 public:
  Invasion() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_help"].onTap([] { openDialog("ModHelpAct", HelpID::Activity139); });
    ui["btn_scoreShop"].onTap([] { openDialog("ActivityBanditsShop", kPoints); });
    ui["btn_tokenShop"].onTap([] { openDialog("ActivityBanditsShop", kTokens); });
  }

 private:
  void open(const Args&) override {
    refreshOn({EventName::INVASION_CHANGED});
    // No redraw is needed here, since the reply passes through keep() and its event calls
    // refresh().
    shown.on({EventName::ACTIVITY, EventName::ACT139_PUSH},                // the next phase has begun
             [this](const Json&) { ask(shown, question().quiet()); });
    // Draws at once from the record already held; the answer to the question below then draws
    // again. Only this first question closes the dialog when it fails, the quiet ones above leave
    // it open.
    refresh();
    ask(shown, question().failed([this] { close(); }));
  }

  void refresh() override {
    constexpr int kMonsters = 3;
    // "atker" counts from 1, so 1 gives TURBANS itself and 2 the land type after it.
    const int army = LandType::TURBANS - 1 + my->invasion["atker"].as<int>();
    const std::string name = ATKER_NAME(army);
    ui["lbl_title"].text(tr("{1}暴乱", {name}));
    ui["lbl_step1"].text(tr("击杀地图上的{1}可获得信物，凭借{2}的信物可在信物商城兑换道具。", {name, name}));
    ui["lbl_step2"].text(tr("每隔5分钟地图上的{1}会对主城发起进攻，成功抵御进攻可获得积分。积分可在积分商城兑换道具。", {name}));
    for (int monster = 1; monster <= kMonsters; ++monster) {
      ui[fmt::format("lbl_name_{}", monster)].text(name);
      // For an army without a name the labels are emptied and no land is drawn.
      if (!name.empty()) drawLand(ui[fmt::format("pnl_monster_{}", monster)], {Json::map({{"land_type", army}, {"land_lv", 1}})});
    }
    // During kCamps the first line counts down and the second says that its phase is still to
    // come. During kAttacks the first says that it has ended and the second counts down. The first
    // line's empty text is therefore not seen.
    drawPhase("pnl_time1", kCamps, "第一阶段倒计时：|{1}", phase() == kCamps ? "" : "第一阶段已结束");
    drawPhase("pnl_time2", kAttacks, "第二阶段倒计时：|{1}", phase() == kCamps ? "第二阶段暂未开启" : "第二阶段已结束");
  }

  void drawPhase(const char* line, Phase of, const char* left, const char* otherwise) {
    if (phase() != of) return void(write(ui[line], runs(otherwise, {DarkWindowTxtColor::GRAY}, {}, 24), kLeft));
    const Runs pattern = runs(left, {DarkWindowTxtColor::CUSTOM_YELLOW, DarkWindowTxtColor::GREEN}, {}, 24);
    countdown(shown, ui[line], {.end = endOfPhase(), .pattern = pattern, .stand = kLeft}, [this] { refresh(); });
  }
};
const DialogEntry<Invasion> invasion{"ActivityBanditsInvaded", {.layout = "ActivityBanditsInvaded"}};

// One dialog for both shops; kind decides the title, the goods, the cell layout and the currency.
class InvasionShop : public Dialog {
 public:
  InvasionShop() {
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {
    // Whatever is not kPoints opens the token shop, so kind holds one of the two values in any
    // case.
    kind = given.el(1).whole() == kPoints ? kPoints : kTokens;
    refreshOn({EventName::INVASION_CHANGED, EventName::USER_BUFF_PUSH_CHANGE});
    shown.on(EventName::ACT139_ITEM_PUSH, [this](const Json&) {
      // The buffs come first because helps() reads them when the reply to the question redraws the
      // shop. If they can't be fetched, the question is not asked.
      refetch(shown, {InfoType::BUFF_USER}, [this](bool ok) {
        if (ok) ask(shown, question().wait(Wait::Quiet));
      });
    });
    refresh();
    // A record already held is used as it is; later changes arrive through the events and book().
    if (!my->invasion) ask(shown, question());
  }

  void refresh() override {
    namespace Ink = LightWindowTxtColor;
    const bool forPoints = kind == kPoints;
    ui["lbl_title"].text(forPoints ? tr("积分商店") : tr("信物商店"));
    // Each bar in the text starts a new piece, and the colours are given in the same order: the
    // words take the first, the number the second.
    write(ui["pnl_num"], runs(forPoints ? "您当前拥有的积分：|{1}" : "您当前拥有的信物：|{1}", {Ink::CUSTOM, Ink::GREEN}, {held()}, 27), kCentred);
    write(ui["pnl_tip"], forPoints ? runs("积分可累计到下次积分活动再次使用", {Ink::GRAY}, {}, 22) : helps(), kCentredLines);
    std::vector<Json> goods;
    for (const Json& row : my->invasion["cfg_shop"])
      if (row["type"].whole() == kind && !waits(row)) goods.push_back(row);
    if (forPoints)
      fillGrid(ui["list_items"], "ACTIVITY_BANDITS_SHOP_ITEM1", goods, [this](const Widget& cell, const Json& row) { drawForPoints(cell, row); },
               {.columns = 3});
    else
      fillGrid(ui["list_items"], "ACTIVITY_BANDITS_SHOP_ITEM2", goods, [this](const Widget& cell, const Json& row) { drawForTokens(cell, row); },
               {.columns = 1});
  }

  const char* currency() const { return kind == kPoints ? "point" : "token"; }
  int64_t held() const { return my->invasion[currency()].whole(); }
  // Such goods are left out while the camps phase runs and come back with the first refresh()
  // after it.
  static bool waits(const Json& row) {                     // what only helps against the second phase
    constexpr int64_t kLater[] = {47, 48};
    return phase() == kCamps && std::ranges::count(kLater, Item::of(row).id) > 0;
  }

  static Runs helps() {
    namespace Ink = LightWindowTxtColor;
    using namespace USER_BUFF_TYPE;
    // Buffs are kept in hundredths of a percent: 1250 is written as 12.5, and 500 as 5 because
    // {:g} drops trailing zeros.
    const auto percent = [](int type) { return fmt::format("{:g}", static_cast<double>(Uinfo::getUserBuff(type)) / 100); };
    return runs("所有武将防御已增加|{1}%|  所有武将攻击已增加|{2}%\n|下一波叛军兵力已下降|{3}%",
                {Ink::CUSTOM, Ink::GREEN, Ink::CUSTOM, Ink::GREEN, Ink::CUSTOM, Ink::GREEN},
                {percent(ACT_HERO_DEF_ADD), percent(ACT_HERO_ATK_ADD), percent(MONSTER_SOLDIER_REDUCE)}, 22);
  }

  void drawForPoints(const Widget& cell, const Json& row) {
    drawItem(cell["cell"], Item::of(row));
    cell["lbl_name"].text(getItemInfo(Item::of(row)).name);
    cell["pnl_price"].hide();
    // Grey, but not disabled: a tap still reaches buy(), which says what is lacking. The handler
    // captures row by value, since goods ends with refresh().
    cell["btn_buy"].text(tr("{1}积分", {row["need_point"]})).grey(!canPay(row, false)).onTap([this, row] { buy(row, false); });
  }

  void drawForTokens(const Widget& cell, const Json& row) {
    const ItemView view = getItemInfo(Item::of(row));
    const int64_t limit = row["count_limit"].whole();
    drawItem(cell["cell"], Item::of(row));
    cell["lbl_name"].text(view.name);
    cell["lbl_desc"].text(view.text);
    // A limit of 0 writes nothing; with a limit of 5 and 2 bought it reads (2/5).
    cell["lbl_limit"].text(limit > 0 ? fmt::format("({}/{})", row["buy_count"].whole(), limit) : "");
    cell["lbl_gold"].text(row["need_gold"].whole() > 0 ? row["need_gold"].text() : "--");
    cell["lbl_token_num"].text(row["need_token"].text());
    cell["btn_buy"].grey(!canPay(row, true)).onTap([this, row] { buy(row, true); });
    cell["btn_token"].grey(!canPay(row, false)).onTap([this, row] { buy(row, false); });
  }

  int64_t priceOf(const Json& row, bool forGold) const {   // not sold for gold: 0
    return row[forGold ? "need_gold" : kind == kPoints ? "need_point" : "need_token"].whole();
  }
  // A gold price of 0 means that the row is not sold for gold, so it can't be paid however much
  // gold there is. The shop's own currency has no such case: 30 held pays a price of 30.
  bool canPay(const Json& row, bool forGold) const {
    const int64_t price = priceOf(row, forGold);
    return forGold ? price > 0 && getItemNum(GOLD) >= price : held() >= price;
  }

  void buy(const Json& row, bool forGold) {
    constexpr int kOwnCurrency = 1, kGold = 2;
    // Must come before canPay(), which also refuses a price of 0 and would lead to the message
    // that gold is short.
    if (forGold && priceOf(row, true) == 0) return tell(Tell::Toast, runs("当前无法用元宝购买"));
    if (!canPay(row, forGold)) return tell(Tell::Toast, runs(forGold ? "当前元宝数不足" : kind == kPoints ? "当前积分不足" : "当前信物不足"));
    Request request("buyAct139ShopSells", static_cast<int>(kind), row["id"], 1, forGold ? kGold : kOwnCurrency);
    // The reply is booked in three parts: the goods gained, the gold spent, and the rest in
    // book(). That one is static and gets the id alone, so its handler does not hold on to the
    // dialog.
    request.store(gained(2)).store(spentOf(GOLD, 5)).store([id = row["id"], forGold](const Reply& reply) { book(id, reply, forGold); });
    ask(shown, std::move(request));
  }

  static void book(const Json& id, const Reply& reply, bool forGold) {
    // Starts from the record as it is when the reply comes, which may be newer than the one that
    // was tapped.
    Json now = my->invasion, goods = now["cfg_shop"], row = rows::find(goods, "id", id.whole());
    const auto spend = [&now](const char* currency, const Json& count) {
      // Elements 3 and 4 are amounts spent, not new balances; 30 held less 50 spent stays at 0.
      now.set(currency, std::max<int64_t>(0, now[currency].whole() - count.whole()));
    };
    spend("token", reply.el(3));
    spend("point", reply.el(4));
    // Element 6 is taken as the new gold price only after a purchase with gold; otherwise the old
    // price stands.
    if (forGold) row.set("need_gold", reply.el(6));
    row.set("buy_count", reply.el(7));
    // If the row has meanwhile gone from the shop, row carries little but the fields set above and
    // must not be added as a new one.
    if (rows::find(goods, "id", id.whole())) rows::put(goods, "id", row);
    now.set("cfg_shop", goods);
    keep(now);
  }

  Shop kind = kTokens;
};
const DialogEntry<InvasionShop> shop{"ActivityBanditsShop", {.layout = "ActivityBanditsShop", .sample = {2}}};

}  // namespace
