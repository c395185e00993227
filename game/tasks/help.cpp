// The help: pages about the game, or about the activities that run. Both lead from an outline to a page, and from page to page.
#include "game/tasks/help.h"

#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/platform/platform.h"
#include "game/player/activity.h"
#include "game/player/records.h"
#include "game/state/season.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/ui/question.h"

namespace {

// Both ends belong to the range. Pages outside all ranges, such as 5001, stand directly in the
// outline.
constexpr struct Category {
  int first, last;
} kBuildings{3001, 3999}, kWorld{6001, 6999}, kActivities{8001, 8999}, kState{1101, 1199}, kCategories[] = {kBuildings, kWorld, kActivities, kState};

struct Entry {                                             // of a list: a page, or what else it leads to
  std::string title;
  Fn open;
};

// Two fields tell where the reader is. In the outline page is empty and isTop is true; in the list
// of a category page is empty and isTop is false; on a page, page is set and isTop is false.
// Derived classes supply the outline and the pages, and may choose the list to which a page leads
// back.
class HelpDialog : public Dialog {
 public:
  HelpDialog() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_back"].onTap([this] { goBack(); });
    ui["btn_last"].onTap([this] { turn(-1); });
    ui["btn_next"].onTap([this] { turn(1); });
  }

 protected:
  virtual std::vector<Entry> outline() = 0;
  virtual std::vector<Json> pages() const = 0;             // in the order of their ids
  virtual void listAround(const Json&) { showOutline(); }  // where the way back from that page leads

  void showOutline() {
    isTop = true;
    showList(outline());
  }
  // Leaves isTop alone, so whoever calls it must set it to fit the list. Clearing page is what
  // makes the back button treat this as a list.
  void showList(const std::vector<Entry>& entries) {
    page = {};
    ui["pnl_detail"].hide();
    ui["lbl_title"].text(tr("帮 助"));
    fillList(ui["list_help"].show(), "help_item", entries, [](const Widget& cell, const Entry& entry) {
      cell["title"].text(entry.title);
      cell.onTap(entry.open);
    });
  }
  void showPage(const Json& wanted) {
    constexpr float kSize = 24;
    constexpr Color kSand{239, 217, 168};
    // A page that wasn't found leads to the outline, so callers can pass the result of a lookup
    // unchecked.
    if (!wanted) return showOutline();
    page = wanted;
    isTop = false;
    ui["list_help"].hide();
    ui["pnl_detail"].show();
    ui["lbl_title"].text(tr(page["title"].text()));
    Runs text;
    for (const std::string& paragraph : fields(tr(page["desc"].text()))) text.push_back(RTE(paragraph + "\n", kSize, kSand));
    writeScrolling(ui["sv_help"], text);
    ui["lbl_one"].text(tr(page["desc2"].text()));
  }
  static Entry feedback() {
    return {tr("反馈和意见"), [] { Platform::openHelpAdviceUrl(); }};
  }
  bool isTop = true;

 private:
  // From a page the way leads to the list around it, from a category to the outline, and in the
  // outline nothing happens.
  void goBack() {
    if (page)
      listAround(page);
    else if (!isTop)
      showOutline();
  }
  void turn(int way) {
    const Json next = neighbourOf(pages(), page["id"].whole(), way);           // from a list the first one
    // At either end the current page stays open and only a toast appears.
    if (next)
      showPage(next);
    else
      tell(Tell::Toast, runs("没有更多帮助了"));
  }
  Json page{};                                             // nothing while a list shows
};

class ModHelp : public HelpDialog {
  void open(const Args& given) override { showPage(ConfigData::find("help", given.el(1).whole())); }

  std::vector<Json> pages() const override {
    const Json all = ConfigData::rows("help");
    return {all.begin(), all.end()};
  }
  Entry toPage(const char* title, int id) {
    return {tr(title), [this, id] { showPage(ConfigData::find("help", id)); }};
  }
  Entry toCategory(const char* title, const Category& category) {
    // Keeps a reference, which holds because the categories are constants that live as long as the
    // program.
    return {tr(title), [this, &category] { showCategory(category); }};
  }
  std::vector<Entry> outline() override {
    std::vector<Entry> all{toCategory("城市建筑", kBuildings), toPage("副本", 5001),       toPage("国器", 7001), toPage("任务", 1001),
                           toCategory("国家", kState),         toCategory("世界", kWorld), toPage("VIP", 2001),  feedback()};
    // This page is offered only while the current season is imperial.
    if (currentSeason().imperial) all.push_back(toPage("赛季", 11001));
    return all;
  }
  void showCategory(const Category& category) {
    std::vector<Entry> all;
    // Both ends of the range count. Each entry keeps its own copy of the row, because the list
    // from pages() is gone after the loop.
    for (const Json& each : pages())
      if (const int64_t id = each["id"].whole(); id >= category.first && id <= category.last)
        all.push_back({tr(each["title"].text()), [this, each] { showPage(each); }});
    // Makes the back button lead from this list to the outline.
    isTop = false;
    showList(all);
  }
  void listAround(const Json& around) override {
    const int64_t id = around["id"].whole();
    // Page 3003 lies in 3001 to 3999, so it leads back to the list of buildings, while 7001 is in
    // no range and leads to the outline.
    const auto* const category = std::ranges::find_if(kCategories, [id](const Category& each) { return id >= each.first && id <= each.last; });
    if (category == std::end(kCategories))
      showOutline();
    else
      showCategory(*category);
  }
};
const DialogEntry<ModHelp> game{"ModHelp", {.layout = "ModHelp", .sample = {3003}}};

class ModHelpAct : public HelpDialog {
  void open(const Args& given) override {                  // a page, or the number of an activity
    const int64_t wanted = given.el(1).whole();
    // The number may match either id or id2. The first match in the order of ids is opened, and
    // without one the outline shows.
    for (const Json& each : pages())
      if (each["id"].whole() == wanted || each["id2"].whole() == wanted) return showPage(each);
    showOutline();
  }
  std::vector<Json> pages() const override {
    std::vector<Json> all;
    // An activity without a help row for its present stage is left out, so outline and pages
    // change with the activities and their steps.
    for (const Json& activity : Uinfo::getInfoFromLocal(InfoType::ACTIVITY))
      if (const Json row = ConfigData::find("actHelp", Activity{activity}.id(), helpStage(activity))) all.push_back(row);
    // The activities come in an order of their own, while pages() must give ids in rising order.
    std::ranges::sort(all, {}, [](const Json& row) { return row["id"].whole(); });
    return all;
  }
  std::vector<Entry> outline() override {
    std::vector<Entry> all;
    for (const Json& each : pages()) all.push_back({tr(each["title"].text()), [this, each] { showPage(each); }});
    all.push_back(feedback());
    return all;
  }
};
const DialogEntry<ModHelpAct> activities{"ModHelpAct", {.layout = "ModHelp", .sample = {8001}}};

}  // namespace

// Multiplying by way turns both directions into one search for the smallest distance above zero.
// From 5 among 1, 5 and 9, way 1 gives distances -4, 0 and 4 and picks 9, while way -1 gives 4, 0
// and -4 and picks 1. The page itself has distance 0 and is never chosen, and the list needn't be
// sorted.
Json neighbourOf(const std::vector<Json>& pages, int64_t id, int way) {
  Json best;
  for (const Json& page : pages) {
    const int64_t away = (page["id"].whole() - id) * way;
    if (away > 0 && (!best || away < (best["id"].whole() - id) * way)) best = page;
  }
  return best;
}

int64_t helpStage(const Json& activity) {                  // only the invasion has several
  constexpr int kInvasion = 180;
  // Both ends of each range count and the ranges don't overlap: step 3150 gives stage 2, and any
  // step from 3301 up gives 3.
  constexpr struct {
    int64_t first, last, stage;
  } kStages[] = {{3301, std::numeric_limits<int64_t>::max(), 3}, {3101, 3201, 2}, {2101, 2301, 1}};
  const int64_t step = activity["step"].whole();
  // Other activities, and an invasion whose step isn't above zero, use the first stage.
  if (step <= 0 || Activity{activity}.id() != kInvasion) return 1;
  for (const auto& [first, last, stage] : kStages)
    if (step >= first && step <= last) return stage;
  // A step outside the ranges is itself the stage, as step 2 gives 2.
  return step;
}
