// All technologies as a tree, and what the chosen one needs.
#include <map>

#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "game/buildings/academy.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/player/building.h"
#include "game/ui/colors.h"
#include "game/ui/dialog.h"
#include "game/ui/help_id.h"
#include "game/ui/question.h"

namespace {

constexpr float kRow = 220, kPanel = 180, kLink = 78;      // heights; the link reaches up to the name of the one before
constexpr float kColumns[] = {0, 30, 196, 361, 526};       // counted from 1
constexpr Color kGold{255, 204, 0}, kBrown{190, 146, 104}, kGrey{138, 138, 138}, kCream{255, 243, 195};

// A class of technologies in the tree. Its line leads up by so many rows.
struct Place {
  int row = 0, column = 0, length = 0, turn = 0;           // turn: 1 to the left, 2 to the right
  std::vector<Tech> levels{};
  Widget cell{}, line{};

  explicit Place(int64_t pos)
      : row(static_cast<int>(pos / 100 % 100)), column(static_cast<int>(pos % 100)), length(static_cast<int>(pos / 10000 % 10)),
        turn(static_cast<int>(pos / 100000)) {}
};

std::vector<Place> readTree() {
  std::map<int64_t, std::vector<Tech>> classes;
  for (const Json& row : ConfigData::rows("tech"))
    if (const Tech tech{row}; tech.category() == TECH_TYPE::NORMAL_TECH) classes[tech.family()].push_back(tech);
  std::vector<Place> all;
  for (auto& [id, levels] : classes) {
    std::ranges::sort(levels, {}, &Tech::level);
    Place place(levels.front().row["pos"].whole());
    if (place.row < 1 || place.column < 1 || place.column >= std::ssize(kColumns)) continue;
    place.levels = std::move(levels);
    all.push_back(std::move(place));
  }
  return all;
}

// The level that he has yet to reach, and what is in its way.
struct Next {
  Tech tech{}, before{};                                   // before: a technology that he lacks
  int64_t academy = 0;                                     // its level that he lacks
  bool isFull = false;                                     // he has them all
  bool isOpen() const { return !isFull && !before && academy == 0; }
};
Next nextOf(const std::vector<Tech>& levels, const Known& known) {
  const auto found = std::ranges::find_if(levels, [&known](const Tech& tech) { return !known.has(tech); });
  if (found == levels.end()) return {.tech = levels.back(), .isFull = true};
  const Tech before = Tech::of(found->row["tidneed"].as<int>());
  const int64_t academy = academyLevelFor(*found);
  return {.tech = *found,
          .before = before && !known.has(before) ? before : Tech(),
          .academy = academy > Uinfo::getBuildingLvByType(BuildingType::LIBRARY) ? academy : 0};
}

class TechTree : public Dialog {
 public:
  TechTree() : places(readTree()), panel(layouts::make("ModTechDetail_shoDetail")), view(ui["scroll"].as<ScrollView>()) {
    for (Place& place : places) {
      rows = std::max(rows, place.row);
      if (place.length > 0) place.line = put(layouts::make("tree_line"));
    }
    for (Place& place : places) {
      place.cell = put(layouts::make("ModTechDetail_item"));
      place.cell.onTap([this, &place] { choose(&place); });
    }
    put(panel);
    ui["scroll"].onTap([this] { choose(nullptr); });
  }

 private:
  void open(const Args& given) override {
    begin = given.call(1);
    ui["lbl_lv"].text(tr("太学院{1}级", {Uinfo::getBuildingLvByType(BuildingType::LIBRARY)}));
    chosen = nullptr;
    refresh();
    view->jumpTo({0, 0});
  }

  void refresh() override {
    const Known known;
    for (const Place& place : places) draw(place.cell, nextOf(place.levels, known));
    arrange();
  }

  static void draw(const Widget& cell, const Next& next) {
    cell["img_icon"].picture(techPicture(next.tech));
    cell["img_state"].show(!next.isFull).picture(next.isOpen() ? "look/tree-open.png" : "look/tree-locked.png");
    cell["lbl_lv"].show(hasLevels(next.tech)).text(tr("Lv.{1}", {next.tech.level()}));
    cell["lbl_name"].text(next.tech.name()).color(next.isFull ? kGrey : kCream);
  }

  void choose(const Place* place) {
    chosen = place;
    arrange();
    if (!chosen) return;
    drawPanel(nextOf(chosen->levels, Known()));
    const float room = view->contentSize().height - view->size().height;
    if (room > 0) view->scrollTo({0, std::min(100.f, 100 * static_cast<float>(chosen->row - 1) * kRow / room)}, 0.5);
  }

  // The panel opens under the row of the chosen one; what is above makes room for it.
  void arrange() {
    const int open = chosen ? chosen->row : 0;
    view->setContentSize({view->size().width, static_cast<float>(rows) * kRow + (chosen ? kPanel : 0)});
    const float top = view->contentSize().height;
    const auto heightOf = [&](int row) { return top - static_cast<float>(row) * kRow - (row > open && chosen ? kPanel : 0); };
    for (const Place& place : places) {
      const Point at{kColumns[place.column], heightOf(place.row)};
      place.cell.place(at)["chosen"].show(&place == chosen);
      if (place.length == 0) continue;
      const bool crosses = place.row > open && place.row - place.length < open;            // the panel
      place.line.place({at.x + 70, at.y + 175}).size({28, kLink + static_cast<float>(place.length - 1) * kRow + (crosses ? kPanel : 0)});
      place.line.node()->setRotation(place.turn == 0 ? 0 : place.turn == 1 ? -45.f : 45.f);
    }
    Widget(panel).show(chosen).place({17, heightOf(open) - kPanel});
  }

  void drawPanel(const Next& next) {
    const Widget info(panel);
    const Runs gap{RTE("\n \n", 10)};
    const Runs name = runs("{1} Lv.{2}", {kGold}, {next.tech.name(), next.tech.level()}, 24);
    write(info["pnl_info"], name + gap + Runs{RTE(techLine(next.tech), 24, kCream)} + gap + standOf(next), kLeft);
    const Research& now = Academy::research();
    const bool isAtWork = now.tech == next.tech.id() && now.end > getSvcTime();
    info["btn"].show(!next.isFull).text(tr(!next.isOpen() ? "未解锁" : isAtWork ? "正在研究中" : "研究"));
    layouts::setStyle(*info["btn"].node(), next.isOpen() ? "button-blue" : "button-gold");
    info["btn"].grey(!next.isOpen() || now);
    info["btn"].onTap([this, next] { research(next); });
  }

  static Runs standOf(const Next& next) {                  // how far it is, or what it waits for
    if (next.isFull) return runs("已达满级", {kGrey}, {}, 24);
    if (next.before) return runs("解锁要求：{1}Lv.{2}", {kBrown}, {next.before.name(), next.before.level()}, 22);
    const bool isFirst = next.tech.row["tidneed"].text().empty();
    if (next.academy) return runs(isFirst ? "解锁需求：太学院等级{1}" : "解锁要求：太学院Lv.{1}", {kBrown}, {next.academy}, 22);
    const std::vector<Technology> all = Academy::technologies();
    const auto found = std::ranges::find(all, next.tech.id(), &Technology::id);
    return found == all.end() ? Runs() : runs("研究进度 {1}/{2}", {DarkWindowTxtColor::GREEN}, {found->done, next.tech.stages()}, 24);
  }

  void research(const Next& next) {
    if (!next.isOpen()) return tell(Tell::Toast, runs("请先解锁该科技"));
    if (Academy::research()) return tell(Tell::Toast, runs("当前有科技正在研究"));
    close();
    begin(next.tech.series());
  }

  Widget put(const NodePtr& node) const {
    view->inside().add(node);
    return Widget(node);
  }

  std::vector<Place> places;
  NodePtr panel;
  Maybe<ScrollView> view;
  int rows = 0;
  const Place* chosen = nullptr;
  std::function<void(const Json&)> begin{};                // leads him to it in the academy
};
const DialogEntry<TechTree> entry{"ModTechDetail", {.layout = "ModTechDetail", .title = "科技树", .help = HelpID::TECH, .full = true}};

}  // namespace
