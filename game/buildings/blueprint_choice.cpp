// What the workshop is to make: the grade of the materials, and the blueprint that goes into them.
#include "game/buildings/materials.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/pictures.h"
#include "game/items/items.h"
#include "game/player/activity.h"
#include "game/player/bonuses.h"
#include "game/player/building.h"
#include "game/player/player_events.h"
#include "game/ui/managers.h"
#include "game/ui/question.h"

namespace {

constexpr int kHalfPrice = 155, kTwiceAsFast = 121;        // activities

// Goes through a fixed range of item ids and keeps those with a count above 0 whose configured
// quality is the one asked for.
Items blueprints(int64_t quality) {                        // that he has; of most of them the most
  constexpr int kFirst = 2001, kLast = 2036;
  Items all;
  for (int item = kFirst; item <= kLast; ++item)
    if (const int64_t count = getItemNum(item); count > 0 && ConfigData::row("item", item)["qua"].whole() == quality) all.push_back({item, count});
  // Stable, so blueprints held in equal number stay in the order of their ids. The first of the
  // list is what drawBlueprints() picks when nothing is chosen.
  std::ranges::stable_sort(all, std::greater(), &Item::count);
  return all;
}

// The job about to begin is counted among those at work, hence the + 1, and a running activity
// adds 1 to the reduction the workshop already has. refresh() shows dashes for a result of 0 or
// less.
int64_t expectedTime(int grade) {
  const Materials::People people = Materials::people();
  const double faster = Uinfo::getReducePerWorkShop() + (Uinfo::isActivityOn(kTwiceAsFast) ? 1 : 0);
  return Materials::secondsFor(Materials::progressOf(grade, {people.city(), people.state(), Materials::working() + 1, faster}));
}

// Lets him pick a grade and a blueprint and hands both to whoever opened it; it sends no request
// of its own. open() keeps the callback and the level, choose() sets the grade and drops the
// blueprint, and refresh() draws grades, time, cost and blueprints from those fields.
class SelectGraph : public Dialog {
 public:
  SelectGraph() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_left"].onTap([this] { scrollPage(ui["grades"], -1); });
    ui["btn_right"].onTap([this] { scrollPage(ui["grades"], 1); });
    ui["btn_produce"].onTap([this] {
      // 0 stands for no blueprint, which happens when he holds none of the quality this grade
      // needs. The dialog then stays open.
      if (blueprint == 0) return tell(Tell::Window, runs("请选择图纸"));
      close();
      then(Json::map({{"blueprint", blueprint}, {"grade", grade}, {"half", isHalf()}}));
    });
  }

 private:
  void open(const Args& given) override {                  // "pre" to reserve something, what follows
    reserves = given.el(1).text() == "pre";
    then = given.call(2);
    refreshOn({EventName::INFO_CHANGED});                  // the activity may end
    level = std::max(1, Uinfo::getBuildingLvByType(BuildingType::METERIALS_WORKSHOP));
    // The grade begins at the highest, so with a workshop of level 2 the first opening comes down
    // to 2. Later openings keep his last choice unless the level is below it.
    grade = std::min({grade, level, Materials::kGrades});
    ui["lbl_title"].text(tr(reserves ? "预定生产" : "作坊生产"));
    ui["pnl_time"].show(!reserves);
    choose(grade);
    if (grade == Materials::kGrades) scrollTo(ui["grades"], grade, grade, 0.5);
  }

  void choose(int next) {
    grade = next;
    // A blueprint fits one quality, so the old pick can't be carried over to another grade. With
    // 0, drawBlueprints() takes the one he holds most of.
    blueprint = 0;
    refresh();
  }

  void refresh() override {
    std::vector<int> grades;
    // One grade beyond the level is listed as well, locked, to show what the next level brings: at
    // level 2 the list runs to 3, as far as kGrades allows.
    for (int each = 1; each <= std::min(level + 1, Materials::kGrades); ++each) grades.push_back(each);
    fillList(ui["grades"], "SelectGraphItem", grades, [this](const Widget& card, int each) { drawGrade(card, each); });
    const int64_t seconds = expectedTime(grade);
    ui["lbl_time"].text(seconds > 0 ? timeText(seconds) : "--:--:--");
    drawCost();
    drawBlueprints();
  }

  void drawGrade(const Widget& card, int each) {
    // Read at the grade less one, so it needs an entry for each grade up to Materials::kGrades.
    constexpr int kProducts[] = {1003, 1104, 1204, 1304};
    const bool isOpen = each <= level;
    const int quality = Materials::qualityOf(each);
    card["img_item"].show(isOpen).picture(getItemPath(kProducts[each - 1]));
    card["qua"].picture(getItemBgByQua(quality));
    card["img_lock"].show(!isOpen);
    card["chosen"].show(each == grade);
    card["lbl_name"].text(isOpen ? tr("随机{1}材料", {tr(Materials::gradeName(each))}) : tr("作坊{1}级解锁", {each}));
    card["lbl_name"].color(isOpen ? DarkWindowTxtColorByQua[quality] : DarkWindowTxtColor::GRAY);
    card.onTap([this, each, isOpen] {
      if (isOpen) choose(each);
    });
  }

  bool isHalf() const { return !reserves && Uinfo::checkActIsOpen(kHalfPrice); }         // what is reserved has its full price
  void drawCost() const {
    const int64_t quality = Materials::blueprintQuality(grade);
    ui["lbl_cost"].text(tr("{1}材料生产消耗：", {tr(Materials::gradeName(grade))}));
    Runs line{RTE(tr("{1}图纸x1", {qualityName(quality)}), 22, DarkWindowTxtColorByQua[quality]), RTE("\n", 22)};
    for (const Item& item : Materials::costOf(grade, isHalf())) line = line + costRuns({item}, {.icon = true, .size = 22}) + Runs{RTE("  ", 22)};
    write(ui["pnl_cost"], line, kLeft);
  }
  static std::string qualityName(int64_t quality) {
    constexpr const char* kNames[] = {"白色", "蓝色", "绿色", "金色", "红色", "紫色"};
    // Qualities count from 1, and what lies outside goes to the nearer end: 0 gives the first
    // name, 9 the sixth.
    return tr(kNames[std::clamp<int64_t>(quality, 1, std::ssize(kNames)) - 1]);
  }

  void drawBlueprints() {
    const int64_t quality = Materials::blueprintQuality(grade);
    const Items all = blueprints(quality);
    // Fills in a pick only where there is none, so one made by hand survives the refresh that
    // INFO_CHANGED sets off.
    if (blueprint == 0 && !all.empty()) blueprint = all.front().id;
    fillGrid(ui["graphs"], "SelectGraph_item", all, [this](const Widget& cell, const Item& item) {
      drawItem(cell["cell"], item, {.tip = false});
      cell["lbl_name"].text(getItemInfo(item).name);
      cell["chosen"].show(item.id == blueprint);
      cell.onTap([this, id = item.id] {
        blueprint = id;
        drawBlueprints();
      });
    });
    ui["none_text"].text(tr("当前无可消耗的{1}图纸", {qualityName(quality)}));
    ui["btn_produce"].grey(blueprint == 0);
  }

  std::function<void(const Json&)> then{};
  int level = 1, grade = Materials::kGrades, blueprint = 0; // the grade stays as he chose it last, at first the best
  bool reserves = false;
};
const DialogEntry<SelectGraph> entry{"SelectGraph", {.layout = "SelectGraph", .sample = {"do"}}};

}  // namespace
