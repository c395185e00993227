// Seven days of tasks, up to three pages a day.
#include <set>

#include "engine/ui/layout.h"
#include "game/activities/calendar.h"
#include "game/activities/page.h"
#include "game/core/rows.h"
#include "game/items/gain.h"
#include "game/items/reward_ladder.h"
#include "game/player/server_texts.h"
#include "game/tasks/guide_types.h"
#include "game/tasks/routes.h"
#include "game/ui/help_id.h"

namespace {

constexpr int kDays = 7, kPages = 3;
// Feasts that share this page; the first one's picture and help also serve an activity that isn't
// in the list.
constexpr struct Feast {
  int activity, help;
  const char* scene;
} kFeasts[] = {{401, HelpID::Activity401, "ui_hp/img_activity/img_activity_04_01.jpg"},
               {402, HelpID::Activity402, "ui_hp/img_activity/img_activity_04_03.jpg"}};

// Where a task stands.
struct Leaf {
  int day = 1, page = 1;
  bool operator==(const Leaf&) const = default;
};
// Tasks and page headings carry the same two fields, so both are matched through this; day and pos
// count from 1.
Leaf leafOf(const Json& row) { return {row["day"].as<int>(), row["pos"].as<int>()}; }

// Keeps the whole row in each tier, since sorting, placing and drawing later read rand_seq, day,
// pos, link_info and more from it.
Tiers readTasks(const Json& rows) {
  Tiers all;
  for (const Json& row : rows)
    all.push_back({.id = row["tid"].as<int>(),
                   .have = row["do_count"].whole(),
                   .need = row["need_count"].whole(),
                   .claim = claimOf(row["status"].whole()),
                   .reward = getRewardTable(row["reward"]),
                   .row = row});
  return all;
}
void sortTasks(Tiers& all) {
  std::ranges::stable_sort(all, {}, [](const Tier& task) {
    // Ready gets -1 and so comes before the other states, which follow in the order of their enum
    // values. Within a state rand_seq decides, and equal ones keep the order they had.
    return std::pair(task.claim == Claim::Ready ? -1 : static_cast<int>(task.claim), task.row["rand_seq"].whole());
  });
}

class Carnival : public ActivityPage {
 public:
  Carnival() {
    // A button stands for a place in the list, not for a day number: with days 2, 4 and 5 listed,
    // the second button opens day 4. The list is read at the tap, and drawDay hides the buttons
    // beyond its end, which keeps the index in range.
    for (int place = 1; place <= kDays; ++place) dayButton(place).onTap([this, place] { chooseDay(days[place - 1]); });
    for (int page = 1; page <= kPages; ++page) pageButton(page).onTap([this, page] { choose({chosen.day, page}); });
  }

 private:
  Widget dayButton(int place) const { return ui[fmt::format("btn_day_{}", place)]; }
  Widget pageButton(int page) const { return ui[fmt::format("btn_page_{}", page)]; }

  void load() override {
    const auto* const known = std::ranges::find(kFeasts, aid, &Feast::activity);
    const Feast& feast = known == std::end(kFeasts) ? kFeasts[0] : *known;
    ui["img_bg"].picture(feast.scene);
    ui["btn_help"].onTap([help = feast.help] { openDialog("ModHelpAct", help); });
    days.clear();                                          // two feasts share this page
    pages = {};
    tasks.clear();
    // Drawn empty at once, so that no days, pages or tasks of the feast before are seen until the
    // reply comes.
    refresh();
    ask(shown, Request(fmt::format("getAct{}Info", aid)).tell(Tell::Toast), [this](const Reply& reply) {
      edition = reply.el(2).whole();
      today = reply.el(3).as<int>();
      pages = reply.el(4);
      tasks = readTasks(reply.el(5));
      // The set leaves each day once and in rising order, though a day may have several page rows;
      // back() below relies on that order.
      std::set<int> listed;
      for (const Json& row : pages) listed.insert(leafOf(row).day);
      days.assign(listed.begin(), listed.end());
      // After the last day the last one listed opens: with today 9 and days up to 7 it is day 7.
      // The page is left out and so is 1.
      if (!days.empty()) choose({std::min(today, days.back())});
      tellCalls();
    });
  }

  void chooseDay(int day) {
    if (day > today) return tell(Tell::Toast, runs("暂未开启"));
    choose({day});
  }
  void choose(Leaf leaf) {
    chosen = leaf;
    sortTasks(tasks);                                      // only here: what is claimed stays where it stands
    refresh();
    scrollTo(ui["list_reward"], 1, 1);
  }
  // Only tasks that can be claimed now count. The condition says where to look: anywhere for the
  // red point of the activity, in one day for a day button, on one page for a page button.
  bool calls(const std::function<bool(Leaf)>& where) const {
    return std::ranges::any_of(tasks, [&](const Tier& task) { return task.claim == Claim::Ready && where(leafOf(task.row)); });
  }
  void tellCalls() const {
    setRedSpot(aid, calls([](Leaf) { return true; }));
  }

  // Draws from the fields alone and asks the server nothing, so it can follow each change of them.
  void refresh() override {
    constexpr int kFirstEdition = 1;                       // only that has a page of the help
    ui["lbl_act_name"].text(carnivalTitle(edition));
    ui["btn_help"].show(edition == kFirstEdition);
    for (int place = 1; place <= kDays; ++place) drawDay(dayButton(place), place);
    for (int page = 1; page <= kPages; ++page) drawPage(page);
    Tiers here;
    std::ranges::copy_if(tasks, std::back_inserter(here), [this](const Tier& task) { return leafOf(task.row) == chosen; });
    fillList(ui["list_reward"], "Activity400_item", here, [this](const Widget& cell, const Tier& task) { drawTask(cell, task); });
  }
  void drawDay(const Widget& button, int place) const {
    constexpr const char* kPrizes[] = {"送金将", "送金甲", "送红将"};      // of the last day
    const bool isThere = place <= std::ssize(days);
    button.show(isThere);
    if (!isThere) return;
    const int day = days[place - 1];
    // The prize stands only on the seventh button and for editions 1 to 3, which also keeps the
    // index in range: edition 2 takes kPrizes[1].
    const bool hasPrize = place == kDays && edition >= 1 && edition <= std::ssize(kPrizes);
    button["lbl_day"].text(hasPrize ? tr("第{1}天\n{2}", {day, tr(kPrizes[edition - 1])}) : tr("第{1}天", {day}));
    button["img_choose"].show(day == chosen.day);
    button["img_lantern"].grey(day > today);
    button["img_lock"].show(day > today);
    button["img_redpoint"].show(calls([day](Leaf leaf) { return leaf.day == day; }));
  }
  void drawPage(int page) const {
    constexpr Color kInk{62, 42, 26}, kFaint{196, 177, 168};
    const Widget button = pageButton(page);
    const Leaf leaf{chosen.day, page};
    // A page without a row for this day gets no button, so a day may have fewer than three.
    const auto row = std::ranges::find(pages, leaf, leafOf);
    button.show(row != pages.end());
    if (row == pages.end()) return;
    button.text(ConfigData::decodeSvcMsg((*row)["desc"].text())).color(leaf == chosen ? kInk : kFaint);
    button[fmt::format("img_btnChooseBk_{}", page)].show(leaf == chosen);
    button["img_redpoint"].show(calls([leaf](Leaf other) { return other == leaf; }));
  }
  void drawTask(const Widget& cell, const Tier& task) {
    namespace Ink = LightWindowTxtColor;
    constexpr int64_t kRecharge = 1017;
    const bool isDone = task.have >= task.need, isRecharge = task.row["task_type"].whole() == kRecharge;
    const int way = task.row["link_info"].as<int>();
    cell["lbl_left"].text(ConfigData::decodeSvcMsg(task.row["desc"].text()));
    // Capped at the need: 12 of 10 is shown as 10/10.
    cell["lbl_right"].text(fmt::format("{}/{}", std::min(task.have, task.need), task.need)).color(isDone ? Ink::GREEN : Ink::RED);
    fillItems(cell["pnl_reward"], task.reward, {.cell = "item_small"});
    cell["img_get"].show(task.claim == Claim::Taken);
    // Leads only while the task is open; once it can be claimed the same button claims, even if
    // the task has a way.
    const bool leads = task.claim == Claim::Open && way != PANEL_GUIDE_TYPE::NONE;
    layouts::setStyle(*cell["btn_get"].node(), "to-gold");           // it may have led somewhere on another page
    // A missing way is asked first, so a recharge task without one has the plain look as well.
    drawClaim(cell["btn_get"], task.claim,
              way == PANEL_GUIDE_TYPE::NONE ? ClaimLook{}
              : isRecharge                  ? ClaimLook{.open = "去充值", .leads = "to-red"}
                                            : ClaimLook{.open = "前往", .leads = "to-blue"});
    cell["btn_get"].show(task.claim != Claim::Taken).onTap([this, leads, way, id = task.id] {
      if (leads)
        lead(way);
      else
        claim(id);
    });
  }

  void lead(int way) const {
    DialogManager.closeDialogByName("ActivityList");       // first: one of the ways leads to another of its pages
    if (!guideToPanel(way)) openDialog("ActivityList", aid);         // closed as yet, as he has been told
  }
  void claim(int id) {
    ask(shown, Request(fmt::format("getAct{}Reward", aid), id).store(gained(2)), [this](const Reply& reply) {
      // Only the claim state is taken over, for the tasks that the reply lists, matched by id
      // together with day and page.
      for (const Tier& changed : readTasks(reply.el(3)))
        for (Tier& task : tasks)
          if (task.id == changed.id && leafOf(task.row) == leafOf(changed.row)) task.claim = changed.claim;
      refresh();
      tellCalls();
    });
  }

  int64_t edition = 1;
  int today = 1;                                           // later days are still closed
  Leaf chosen{};
  std::vector<int> days;                                   // as far as they are listed
  Json pages;
  Tiers tasks;
};
const DialogEntry<Carnival> entry{"Activity400", {.layout = "Activity400", .host = Host::Page, .sample = {402}}};

}  // namespace
