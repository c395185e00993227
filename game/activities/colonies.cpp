// Three colonies: gold put in on the first day brings something on each of five, and comes back by mail.
#include "game/activities/page.h"
#include "game/core/rows.h"
#include "game/items/spend.h"
#include "game/ui/choice.h"

namespace {

constexpr int kColonies = 3, kDays = 5, kPrice = 500;
constexpr const char* kNames[] = {"农屯", "军屯", "商屯"};

// One colony as the latest reply tells it, made anew at each use; index 0 of both arrays is the
// first day.
struct Colony {
  int open = 0;                                            // days of it that have come, 0 before it is opened
  std::array<Items, kDays> yield{};
  std::array<bool, kDays> isTaken{};

  bool isDone() const { return std::ranges::count(isTaken, true) == kDays; }
  // Looks only at the days that have come: with open 3 and the first and third taken, the second
  // one waits. open must stay within 0 to 5, or the range would run past the array; readColony
  // clamps it.
  bool waits() const { return std::count(isTaken.begin(), isTaken.begin() + open, false) > 0; }
};

// number is 1 to 3 and picks three things: the field day1 to day3, the column of yields and the
// part of info.
Colony readColony(const Reply& reply, int number) {
  constexpr size_t kUnread = 2;                            // numbers before those of the days
  constexpr const char* kYields[] = {"resource", "battle", "gold"};
  Colony colony;
  const Json state = reply.el(3);
  colony.open = static_cast<int>(std::clamp<int64_t>(state[fmt::format("day{}", number)].whole(), 0, kDays));
  for (const Json& row : reply.el(2))
    if (const int64_t day = row["day"].whole(); day >= 1 && day <= kDays)
      colony.yield[static_cast<size_t>(day) - 1] = getRewardTable(row[kYields[number - 1]]);
  // info has a part for each colony, divided by semicolons, and a part has two numbers and then
  // five flags. With another count of parts or numbers no day reads as taken, while open and the
  // yields still hold.
  const std::vector<std::string> parts = fields(state["info"].text(), ';');
  if (parts.size() != kColonies) return colony;
  const std::vector<int64_t> flags = numbers(parts[static_cast<size_t>(number) - 1]);
  for (size_t day = 0; day < kDays && flags.size() == kUnread + kDays; ++day) colony.isTaken[day] = flags[kUnread + day] != 0;
  return colony;
}

class Colonies : public ActivityPage {
 public:
  Colonies() {
    namespace Ink = DarkWindowTxtColor;
    ui["lbl_price"].text(std::to_string(kPrice));
    write(ui["head_3"], runs("只需首日投入元宝活动结束后通过|邮件|统一返还", {Ink::CUSTOM, Ink::GOLD, Ink::CUSTOM}, {}, 24), kCentred);
    for (int number = 1; number <= kColonies; ++number) ui[fmt::format("btn_tab_{}", number)].onTap([this, number] { tabs.choose(number); });
    ui["btn_action"].onTap([this] {
      if (colony().open == 0)
        found();
      else
        harvest();
    });
  }

 private:
  void load() override {
    timeLeft(ui["lbl_time"], "活动倒计时  {1}", TimeText::Clock);
    shown.on(EventName::PROCESS_ACTIVE, [this](const Json&) { fetch(); });
    info = {};
    // When renews() holds, the tab chosen before stays; otherwise it starts at the first.
    tabs.start(renews() ? tabs.chosen() : 1);
    fetch();
  }
  void fetch() {
    ask(shown, Request("getAct109Info"), [this](const Reply& reply) {
      info = reply;
      refresh();
      bool calls = false;
      // The red point speaks for the three colonies together, so it may stand while the chosen one
      // has nothing to claim.
      for (int each = 1; each <= kColonies; ++each) calls = calls || readColony(info, each).waits();
      setRedSpot(aid, calls);
    });
  }
  Colony colony() const { return readColony(info, tabs.chosen()); }
  const char* name() const { return kNames[tabs.chosen() - 1]; }

  void refresh() override {
    const Colony now = colony();
    const int number = tabs.chosen();
    const bool isOpen = now.open > 0, waits = now.waits(), isDone = now.isDone();
    ui["img_colony"].picture(fmt::format("festival/colony-{}.png", number));
    for (int each = 1; each <= kColonies; ++each) ui[fmt::format("pnl_{}", each)].show(each == number && !isDone);
    ui["pnl_4"].show(isDone);
    ui["lbl_back"].text(tr("{1}元宝已返还", {tr(name())}));
    ui["pnl_price"].show(!isOpen);
    // Without a reply open reads as 0, as if the colony could be bought, so the button stays
    // hidden until info is there.
    ui["btn_action"].show(info && (!isOpen || waits)).text(tr(isOpen ? "领 取" : "开 启"));
    ui["lbl_state"].show(isOpen).text(tr(isDone ? "活动已结束" : waits ? "可领取" : "今日已领取"));
    drawDays(ui[fmt::format("pnl_{}", number)], now);
  }
  static void drawDays(const Widget& panel, const Colony& now) {
    static constexpr const char* kTitles[] = {"第一天", "第二天", "第三天", "第四天", "第五天"};
    // day counts from 1 here, hence the subtraction. A day that the reply didn't list has an empty
    // yield and shows no item; of several items only the first is drawn.
    fillList(panel, "Activity109_item", now.yield, [now](const Widget& cell, const Items& yield, int day) {
      cell["lbl_day"].text(tr(kTitles[day - 1]));
      cell["img_get"].show(now.isTaken[static_cast<size_t>(day) - 1]);
      cell["item"].show(!yield.empty());
      if (!yield.empty()) drawItem(cell, yield.front(), {.window = true});
    });
  }

  void found() {
    // The question spells out 500 by itself, so a new kPrice must be written there too.
    spend(shown, {.cost = gold(kPrice), .question = {.text = runs("是否花费500元宝开启{1}", {}, {tr(name())}), .yes = "确认"}},
          Request("startAct109", tabs.chosen()).store(spentOf(GOLD, 2)), [this](const Reply&) {
            tell(Tell::Toast, runs("开启成功"));
            fetch();
          });
  }
  void harvest() {
    // Only the colony is sent, not the day; what has been claimed is then read anew.
    ask(shown, Request("gainAct109Reward", tabs.chosen()).store(gained(2)), [this](const Reply&) { fetch(); });
  }

  Reply info;
  Choice tabs{[this](int key, bool on) { setTabButtonFontColor(ui[fmt::format("btn_tab_{}", key)], on); }, [this](int) { refresh(); }};
};
const DialogEntry<Colonies> entry{"Activity109", {.layout = "Activity109", .host = Host::Page, .sample = {109}}};

}  // namespace
