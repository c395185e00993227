// Iron from a wheel. Turns are earned by spending iron, or bought.
#include "engine/action.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "game/activities/page.h"
#include "game/config/ids.h"
#include "game/config/pictures.h"
#include "game/core/dice.h"
#include "game/core/session.h"
#include "game/draws/wheel.h"
#include "game/items/items.h"
#include "game/items/spend.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/ui/effects.h"

namespace {

// Read afresh from the local table at each call; an empty result makes buy() do nothing.
Items packageOfTurn() { return getRewardTable(Uinfo::getInfoFromLocal(InfoType::FIXED_INCOME)["act103"]); }

// The more he has won, the more falls down.
void rainIron(Scope& shown, const Widget& page, int64_t won) {
  // One more piece for each 2000 won: 10000 gives 15 + 5 = 20 pieces, and from 50000 on it stays
  // at 40.
  constexpr int kFew = 15, kMany = 40, kForOne = 2000, kAside = 10, kAbove = 500;
  constexpr float kLarge = 1.2f, kHalfTurn = 180;
  constexpr double kTumble = 3, kFall = 0.9;
  const Size room = page.size();
  const NodePtr sky = make();
  sky->setSlot({.apart = true});
  page.add(sky);
  // The pieces hang on a node of their own, so that one removal clears those still falling when
  // the page's scope ends.
  shown.atEnd([sky] { sky->remove(); });
  const int count = static_cast<int>(std::clamp<int64_t>(kFew + won / kForOne, kFew, kMany));
  for (int piece = 1; piece <= count; ++piece) {
    const NodePtr iron = make<Image>(getItemIcon(IRON));
    // The pieces are spread evenly over the width and then shifted a little: 20 of them on a width
    // of 800 stand 40 apart, give or take 10.
    const auto x = room.width * static_cast<float>(piece) / static_cast<float>(count) + static_cast<float>(roll(-kAside, kAside));
    const auto above = static_cast<float>(roll(0, kAbove));
    iron->setScale(kLarge);
    iron->setPosition({x, room.height + above});
    iron->run(rotateBy(kTumble, kHalfTurn * static_cast<float>(roll(1, 6))));
    // The higher a piece starts, the longer it falls: right at the top edge 0.9 seconds, half a
    // page above it 1.8. Each one removes itself when it has landed.
    iron->run(sequence(moveTo(kFall * (1 + above / (room.height / 2)), {x, 0}), removeSelf()));
    sky->add(iron);
  }
}

class IronWheel : public ActivityPage {
 public:
  IronWheel() {
    ui["pnl_sign"].add(layouts::make("lit_sector"));
    ui["btn_run"].onTap([this] { turn(); });
    ui["btn_buy_num"].onTap([this] { buy(); });
    ui["btn_upd_weapon"].onTap([] {
      DialogManager.closeDialogByName("ActivityList");
      openDialog("WeaponMod", true, "actityBinTie");       // which leads back here when it closes
    });
  }

 private:
  void load() override {
    // Without a record both turn() and buy() return at once, so taps before the reply have no
    // effect; the texts below stand in until then.
    info = {};
    ui["price"].text("_");
    ui["game_num"].text("");
    ui["wheel_desc"].clear();
    ui["lit"].hide();
    timeLeft(ui["desc"], "活动倒计时  {1}", TimeText::Clock);
    need(Request("getAct103Info"), [this](const Reply& reply) { show(reply.el(2)); });
  }
  void closed() override {                                 // both stand in the bars of the main screen
    Uinfo::getItemNumByServer(session(), GOLD);
    refetch(session(), {InfoType::RESOURCE});
  }

  // The record is stored first, because turns() reads the count from it for the red spot. Both the
  // first reply and a purchase come through here.
  void show(const Json& now) {
    info = now;
    setRedSpot(aid, turns() > 0);
    refresh();
  }
  void refresh() override {
    if (!info) return;
    ui["btn_run"].grey(turns() <= 0);
    ui["game_num"].text(info["count"].text());
    ui["price"].text(info["gold"].text());
    // In this record "metal" is the iron still to be spent for the next turn; in the reply to a
    // turn the same key holds the iron won.
    write(ui["wheel_desc"], runs("再消耗  镔铁x{1}，可奖励1次转盘次数", {Colors::WHITE}, {numberFormat(info["metal"].whole())}, kText), kCentred);
    write(ui["wheel_desc_0"], runs("拥有镔铁:|{1}", {Colors::WHITE, Colors::GREEN}, {numberFormat(getItemNum(IRON))}, kText), kCentred);
  }

  int64_t turns() const { return info["count"].whole(); }
  // Both the button and the wheel itself start a turn here, so the checks hold for either. The
  // server draws first, and the wheel then only travels to the result.
  void turn() {
    if (!info) return;
    if (turns() <= 0) return tell(Tell::Toast, runs("可用次数为0，请充值或消耗镔铁增加使用次数"));
    // The iron is booked when the reply comes, not when the wheel stops, so leaving the page
    // during the spin does not lose it.
    const auto book = [](const Reply& reply) { addItems({{IRON, reply.el(2)["metal"].whole()}}, Show::None); };
    ask(shown, Request("doAct103").store(book), [this](const Reply& reply) {
      // The reply brings no new count, so one turn is taken off here; the red spot and the label
      // follow from it.
      info.set("count", turns() - 1);
      setRedSpot(aid, turns() > 0);
      ui["game_num"].text(info["count"].text());
      // The amount is copied into the handler, as it is needed only when the spin is over.
      wheel.spin(angleOf(reply.el(2)["reward"].whole()), [this, won = reply.el(2)["metal"].whole()] { present(won); });
    });
  }
  static double angleOf(int64_t prize) {                   // the server counts them in another order
    // Prize 1 lies in sector 4, prize 7 in sector 1. The clamp keeps the index inside the table: a
    // prize of 0 is treated as 1. The table needs an entry for each of the kSectors.
    constexpr int kSectorOf[] = {4, 2, 8, 6, 5, 7, 1, 3}, kFirst = 22, kSpread = 18;
    return sectorAngle(kFirst, kSectorOf[std::clamp<int64_t>(prize, 1, kSectors) - 1], kSpread);
  }

  void present(int64_t won) {
    constexpr double kLit = 2;
    tell(Tell::Toast, runs("获得{1}镔铁", {Colors::GOLD}, {won}, 30));
    rainIron(shown, ui, won);
    // After two seconds the light goes out, unless the wheel is turning again by then and needs
    // it.
    shown.after(kLit, [this] { ui["lit"].show(wheel.turns()); });
    // Only now does the label show the iron that was booked at the reply, so it does not give the
    // result away during the spin.
    refresh();
  }
  void lightUp(double angle) const { lightSector(ui["lit"].show(), sectorAt(angle)); }

  void buy() {
    const Items package = packageOfTurn();
    // The question needs both the price from the record and the first item of the package.
    if (!info || package.empty()) return;
    const Item& item = package.front();
    const Question question{.text = runs("花费{1}元宝购买{2}*{3}，获赠1次转盘次数", {}, {info["gold"], getItemInfo(item).name, item.count}),
                            .yes = "确认"};
    // The question names only the first item, but the whole package is booked, looked up again
    // when the reply comes.
    const Request request = Request("addAct103Count").store(spentOf(GOLD, 2)).store([](const Reply&) { addItems(packageOfTurn(), Show::None); });
    spend(shown, {.question = question}, request, [this](const Reply& reply) {
      tell(Tell::Toast, runs("花费元宝{1}", {}, {reply.el(2)}));
      // Part 3 is a whole new record with the added turn; it is shown before the label shakes, so
      // the new number is the one that moves.
      show(reply.el(3));
      label_shock(ui["game_num"]);
    });
  }

  static constexpr float kText = 26;
  Json info;
  // Stands after the record because its handlers work on this page: passes lights the sector under
  // the arrow, starts begins a turn.
  Wheel wheel{
      shown,
      ui,
      {.wheel = "wheel", .arrow = "btn_arw", .pace = {2, 4}, .passes = [this](double angle) { lightUp(angle); }, .starts = [this] { turn(); }}};
};
const DialogEntry<IronWheel> entry{"Activity103", {.layout = "Activity103", .host = Host::Page, .sample = {103}}};

}  // namespace
