// Seals, given every day and won in fights, are exchanged for other things.
#include "game/activities/page.h"
#include "game/config/lookups.h"
#include "game/items/item_flights.h"
#include "game/net/ask.h"
#include "game/ui/question.h"

namespace {

class Seals : public ActivityPage {
 public:
  Seals() {
    ui["btn_get_day"].onTap([this] { takeDaily(); });
  }

 private:
  // Puts the activity's number into the name, so 192 turns "getAct{}Info" into "getAct192Info".
  // The name is known only at run time, hence fmt::runtime.
  Request request(const char* name) const { return Request(fmt::format(fmt::runtime(name), aid)).tell(Tell::Toast); }

  void load() override {
    timeLeft(ui["lbl_last_time"]);
    ask(shown, request("getAct{}Info"), [this](const Reply& reply) {
      const Items day = getRewardTable(reply.el(4));
      // Without a daily item nothing is stored: texts, prices and rows all depend on its id.
      if (day.empty()) return;
      offers = reply.el(2);
      daily = day.front();
      isTaken = reply.el(3).flag();
      held = reply.el(5).whole();
      most = reply.el(6).whole();
      refresh();
      scrollTo(ui["list_rewards"], 1, static_cast<int>(offers.size()));
    });
  }

  // Redraws from the fields alone, so it can follow a claim or an exchange without asking the
  // server again. Until a reply has filled daily its id is 0, and nothing is drawn.
  void refresh() override {
    if (!daily.id) return;
    const std::string name = ConfigData::getItemName(daily.id);
    ui["lbl_desc1"].text(tr("1、活动期间，玩家每日登陆可以获得{1}X{2}", {name, daily.count}));
    ui["lbl_desc2"].text(tr("2、活动期间，玩家挑战副本、攻打流寇、击飞城池、国战胜利、竞技切磋胜利将有几率获得{1}。每日上限{2}个。", {name, most}));
    ui["lbl_desc3"].text(tr("3、收集{1}，海量道具等您来拿。", {name}));
    ui["lbl_desc4"].text(tr("4、活动结束后{1}将不可使用，请及时兑换。", {name}));
    drawItem(ui["cell"], daily);
    ui["btn_get_day"].enable(!isTaken);
    fillList(ui["list_rewards"], "ActivitySignSwap_item", offers, [this](const Widget& row, const Json& offer) { draw(row, offer); });
  }
  void draw(const Widget& row, const Json& offer) {
    namespace Ink = LightWindowTxtColor;
    const int64_t need = offer["need"].whole();
    // Holding exactly the price is enough. With 30 held and 50 needed the count is red and the
    // button is off; at 50 it is green and on.
    const bool enough = held >= need;
    const Items reward = getRewardTable(offer["reward"]);
    drawItem(row["cell"], {daily.id, need}, {.count = false});
    write(row["pnl_count"], runs("{1}|/{2}", {enough ? Ink::GREEN : Ink::RED, Ink::CUSTOM}, {held, need}, 22), kCentred);
    // A row has two cells; a cell without a reward is hidden, and a third reward would not be
    // drawn.
    for (size_t place = 0; place < 2; ++place) {
      const Widget cell = row[fmt::format("cell_{}", place + 1)];
      cell.show(place < reward.size());
      if (place < reward.size()) drawItem(cell, reward[place]);
    }
    row["btn_get"].enable(enough).onTap([this, offer] { exchange(offer); });
  }

  void takeDaily() {
    // Copies the gift instead of capturing the page, so that booking and its message need nothing
    // that belongs to the page.
    const auto book = [gift = daily](const Reply&) {
      refetchGains();
      tell(Tell::Toast, runs("获得{1}x{2}", {}, {ConfigData::getItemName(gift.id), gift.count}));
    };
    ask(shown, request("getAct{}DailyReward").store(book), [this](const Reply&) {
      // The held count is kept in step by hand, because every row compares its price with it;
      // refresh must come after both changes.
      held += daily.count;
      isTaken = true;
      setRedSpot(aid, false);
      refresh();
    });
  }
  void exchange(const Json& offer) {
    // The reward is read before the request goes out and travels with the booking, which again
    // does without the page.
    const auto book = [reward = getRewardTable(offer["reward"])](const Reply&) {
      refetchGains();
      MessageManager::showItemsGet(reward);
    };
    // The offer is captured by value: the answer needs its price later, when the caller's
    // reference may be gone.
    ask(shown, Request(fmt::format("doAct{}Swap", aid), offer["id"].whole()).tell(Tell::Toast).store(book), [this, offer](const Reply&) {
      held -= offer["need"].whole();
      refresh();
    });
  }

  // The rows as the server sent them; draw and exchange read id, need and reward from them.
  Json offers;
  Item daily{};                                            // the seals of a day
  bool isTaken = false;
  int64_t held = 0, most = 0;                              // most: that fights bring in a day
};
const DialogEntry<Seals> entry{"ActivitySignSwap", {.layout = "ActivitySignSwap", .host = Host::Page, .sample = {192}}};

}  // namespace
