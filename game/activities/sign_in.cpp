// A month of signing in: its calendar, and what a day has brought.
#include "game/bars/sign_in.h"

#include "game/activities/page.h"
#include "game/config/screen.h"
#include "game/items/info_tip.h"
#include "game/items/item_flights.h"
#include "game/net/ask.h"
#include "game/player/uinfo.h"
#include "game/ui/screen_fit.h"

namespace {

struct Day {
  int number = 0, doubledFrom = 0;                         // a VIP level, 0 for none
  Item reward{};
};
std::vector<Day> readDays(const Json& rows) {
  std::vector<Day> all;
  for (const Json& row : rows)
    if (const Items items = getRewardTable(row["reward"]); !items.empty())
      all.push_back({row["day"].as<int>(), row["vip_double"].as<int>(), items.front()});
  return all;
}

int rowOf(int day) {                                       // of the calendar
  constexpr int kColumns = 3;
  return (day + kColumns - 1) / kColumns;
}

class SignIn : public ActivityPage {
 public:
  SignIn() {
    ui["btn_notice"].onTap([this] { showNotice(true); });
    ui["pnl_block"].onTap([this] { showNotice(false); });
  }

 private:
  void load() override {
    showNotice(false);
    ask(shown, Request("getAct150Info").tell(Tell::Silent), [this](const Reply& reply) {
      const Json state = reply.el(3);
      days = readDays(reply.el(2));
      today = state["day"].as<int>();
      isTaken = state["normal"].whole() == 1;
      isDoubled = state["vip"].whole() == 1;
      refresh();
      scrollTo(ui["sv_reward"], rowOf(today), rowOf(static_cast<int>(days.size())));
    });
  }
  void showNotice(bool on) {
    for (const char* part : {"pnl_block", "pnl_notice"}) ui[part].show(on);
  }

  void refresh() override {
    constexpr Color kCream{255, 241, 207}, kGreen{142, 200, 130};
    constexpr float kSize = 28;
    write(ui["pnl_sign_day"], runs("本月已累计签到| {1} |天", {kCream, kGreen, kCream}, {today}, kSize), kCentred);
    fillGrid(ui["sv_reward"], "Activity150_item", days, [this](const Widget& cell, const Day& day, int place) { draw(cell, day, place); });
  }
  bool waits(const Day& day) const { return day.number == today && (!isTaken || (!isDoubled && Uinfo::getUserVip() >= day.doubledFrom)); }
  void draw(const Widget& cell, const Day& day, int place) {
    constexpr int kCrest = 504;
    const bool isOpen = waits(day), isDone = day.number <= today && !isOpen;
    cell["img_bg"].picture(fmt::format("festival/day-{}.png", isDone ? "claimed" : isOpen ? "today" : "later"));
    cell["img_cover"].show(isDone);
    cell["red_point"].show(isOpen);
    cell["lbl_day"].text(tr("第{1}天", {place}));
    cell["pnl_vip"].show(day.doubledFrom > 0);
    cell["img_vip"].picture(fmt::format("ui_1334/icon/icon_{}.png", kCrest + day.doubledFrom));
    drawItem(cell["pnl_reward"], day.reward, {.tip = false});
    cell["pnl_reward"].onTap([this, day, cell] { day.number == today && !(isTaken && isDoubled) ? claim() : explain(day, cell["pnl_reward"]); });
  }

  void claim() {
    const auto items = [isLater = isTaken](const Reply& reply) { return signInItems(reply.el(2), isLater); };
    ask(shown, Request("gainAct150Reward").store([items](const Reply& reply) { bookSignIn(items(reply)); }), [this, items](const Reply& reply) {
      openDialog("SignInReward", rewardList(items(reply)), isTaken);
      isTaken = isDoubled = true;
      refresh();
    });
  }
  void explain(const Day& day, const Widget& beside) const {
    constexpr Color kGreen{142, 240, 106}, kWhite{255, 255, 255};
    constexpr float kSize = 24;
    const int left = day.number - today;
    InfoTip::showCommonItem(
        day.reward, beside, {},
        left > 0 ? runs("还需累计签到|{1}|天", {kGreen, kWhite, kGreen}, {left}, kSize) : runs("该奖励已领取", {kGreen}, {}, kSize));
  }

  std::vector<Day> days;
  int today = 0;
  bool isTaken = false, isDoubled = false;                 // today's reward, and what the VIP level adds
};
const DialogEntry<SignIn> page{"Activity150", {.layout = "Activity150", .host = Host::Page, .sample = {kSignIn}}};

// One or two things in the light, which are booked already; a tap sends them to their places.
class SignInReward : public Dialog {
 public:
  SignInReward() {
    for (const Widget& part : {ui, ui["btn_confirm"]}) part.onTap([this] { collect(); });
  }

 private:
  void open(const Args& given) override {                  // the rewards, and whether they are the double of a day already claimed
    items = getRewardTable(given.el(1));
    if (items.empty()) return close();
    left = items.size();
    isCollected = false;
    for (const char* part : {"btn_confirm", "pnl_item"}) ui[part].show();
    fillList(ui["pnl_item"], "Activity150Reward_item", items, [isLater = given.el(2).flag()](const Widget& cell, const Item& item, int place) {
      drawItem(cell["item"], item, {.tip = false});
      cell["img_vip"].show(isLater || place == 2);
      cell["lbl_name"].text(getItemInfo(item).name);
    });
  }

  void collect() {
    if (std::exchange(isCollected, true)) return;
    ui["btn_confirm"].hide();
    for (int place = 1; const Item& item : items) {
      const Widget cell = cellAt(ui["pnl_item"], place++);
      const Size size = cell.size();
      const Point from = cell.node()->toWorld({size.width / 2, size.height / 2}) - Point{0, windowDrop()};
      MessageManager::showItemMoveOne(item, {.from = from, .then = shown.guard([this] {
                                               if (--left == 0) close();
                                             })});
    }
    ui["pnl_item"].hide();
  }

  Items items;
  size_t left = 0;                                         // still under way
  bool isCollected = false;
};
const DialogEntry<SignInReward> reward{"SignInReward", {.layout = "Activity150Reward", .sample = {"10|100,10|100"}}};

}  // namespace
