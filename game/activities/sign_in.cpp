// A month of signing in.
#include "game/bars/sign_in.h"

#include "game/activities/page.h"
#include "game/items/info_tip.h"
#include "game/net/ask.h"
#include "game/player/vip.h"

namespace {

struct Day {
  int number = 0, doubledFrom = 0;                         // a VIP level, 0 for none
  Item reward{};
};
// A row without a reward is left out, and of several items only the first is kept. So the list can
// be shorter than the rows it came from.
std::vector<Day> readDays(const Json& rows) {
  std::vector<Day> all;
  for (const Json& row : rows)
    if (const Items items = getRewardTable(row["reward"]); !items.empty())
      all.push_back({row["day"].as<int>(), row["vip_double"].as<int>(), items.front()});
  return all;
}

// Rounds up to whole rows of three: day 3 gives (3 + 2) / 3 = 1, day 4 gives 2. Day 0 gives row 0.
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
      // The reply has the calendar in its second place and his own state in the third. Both are
      // stored before refresh, since each cell is drawn from today and the two flags.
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
  // Today's cell waits while the plain reward is untaken, or while the double is untaken and his
  // VIP level reaches it. With a double from level 3 and the plain reward taken, level 4 still
  // waits and level 2 does not.
  bool waits(const Day& day) const { return day.number == today && (!isTaken || (!isDoubled && Uinfo::getUserVip() >= day.doubledFrom)); }
  void draw(const Widget& cell, const Day& day, int place) {
    constexpr int kCrest = 504;
    constexpr Color kPast{140, 132, 120}, kAsIs{255, 255, 255};
    // Every day up to today that does not wait counts as done, so earlier days are drawn as
    // claimed.
    const bool isOpen = waits(day), isDone = day.number <= today && !isOpen;
    cell["img_bg"].picture(fmt::format("festival/day-{}.png", isDone ? "claimed" : isOpen ? "today" : "later"));
    cell["img_cover"].show(isDone);
    cell["red_point"].show(isOpen);
    cell["lbl_day"].text(tr("第{1}天", {place}));
    cell["pnl_vip"].show(day.doubledFrom > 0).color(isDone ? kPast : kAsIs);
    // The crest's picture follows from the level: level 3 gives icon_507. For level 0 the panel
    // around it is hidden.
    cell["img_vip"].picture(fmt::format("ui_1334/icon/icon_{}.png", kCrest + day.doubledFrom));
    drawItem(cell["pnl_reward"], day.reward, {.tip = false});
    // Today's cell claims until both parts are taken; on other days, or after that, a tap only
    // explains.
    cell["pnl_reward"].onTap([this, day, cell] {
      if (day.number == today && !(isTaken && isDoubled))
        claim();
      else
        explain(day, cell["pnl_reward"]);
    });
  }

  void claim() {
    // Remembers whether the plain reward was already taken when the request went out. The booking
    // and the popup then read the same items, though isTaken changes in between.
    const auto items = [isLater = isTaken](const Reply& reply) { return signInItems(reply.el(2), isLater); };
    ask(shown, Request("gainAct150Reward").store([items](const Reply& reply) { bookSignIn(items(reply)); }), [this, items](const Reply& reply) {
      // Must come before the flags are set: the old isTaken tells the popup whether this is the
      // double of a day already claimed.
      openDialog("SignInReward", rewardList(items(reply)), isTaken);
      isTaken = isDoubled = true;
      refresh();
    });
  }
  void explain(const Day& day, const Widget& beside) const {
    constexpr Color kGreen{142, 240, 106}, kWhite{255, 255, 255};
    constexpr float kSize = 24;
    // On day 7 the cell of day 10 says that 3 more days are needed; 0 or less means that it has
    // been claimed.
    const int left = day.number - today;
    InfoTip::showCommonItem(
        day.reward, beside, {},
        left > 0 ? runs("还需累计签到|{1}|天", {kGreen, kWhite, kGreen}, {left}, kSize) : runs("该奖励已领取", {kGreen}, {}, kSize));
  }

  std::vector<Day> days;
  int today = 0;
  bool isTaken = false, isDoubled = false;                 // today's reward, and what the VIP level adds
};
const DialogEntry<SignIn> entry{"Activity150", {.layout = "Activity150", .host = Host::Page, .sample = {kSignIn}}};

}  // namespace
