// The academy: what it researches, and what it could.
#include "engine/ui/layout.h"
#include "engine/ui/loading_bar.h"
#include "game/buildings/academy.h"
#include "game/buildings/talent_bar.h"
#include "game/city/produce_team.h"
#include "game/config/config_data.h"
#include "game/core/server_time.h"
#include "game/player/building.h"
#include "game/player/player_events.h"
#include "game/player/task.h"
#include "game/ui/countdown.h"
#include "game/ui/effects.h"
#include "game/ui/empty_list.h"
#include "game/ui/help_id.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/ui/question.h"

namespace {

using namespace LightWindowTxtColor;

constexpr int kTreeFrom = 5, kResearcher = 2;              // the academy's level; kind of talent

struct Look {
  const char *act, *style, *sign;                          // sign: a ribbon at the corner
};
Look lookOf(const Technology& tech, bool isBusy) {
  const bool isNew = tech.level() == 1;
  switch (tech.state) {
    case Technology::AtWork: return {"加速", "button-purple", ""};
    case Technology::Ready: return {"研发完成", "button-purple", ""};
    case Technology::Begun: return {isBusy ? "查看" : "继续研究", isBusy ? "button-gold" : "button-blue", "on"};
    default: return {isBusy ? "查看" : "研究", isBusy ? "button-gold" : "button-green", isNew ? "new" : ""};
  }
}

// Somebody wants him to have that level: says what it needs, unless he has it.
void advise(int64_t type, int64_t level) {
  constexpr int kAdvised[] = {30, 35, 94, 149};            // also when the academy doesn't offer them yet
  const auto isMeant = [&](const Tech& tech) { return tech.type() == type && tech.level() == level; };
  Tech tech;
  for (const Json& row : Academy::open()) {
    const Tech known = Tech::of(Tech{row}.id());
    if (!isMeant(known)) continue;
    if (Tech{row}.finished()) return;
    tech = known;
  }
  for (const int id : kAdvised)
    if (const Tech known = Tech::of(id); !tech && isMeant(known)) tech = known;
  if (tech) tellAcademyLevelFor(tech);
}

int64_t nextLesson() {                                     // at which level the academy teaches more; 0: never
  const Known known;
  const int64_t now = Uinfo::getBuildingLvByType(BuildingType::LIBRARY);
  int64_t next = 0;
  for (const Json& row : ConfigData::rows("tech")) {
    const int64_t level = academyLevelFor(Tech{row});
    const int before = row["tidneed"].as<int>();
    if (level > now && (next == 0 || level < next) && (before == 0 || known.has(before))) next = level;
  }
  return next;
}

int offeredIn(int series) {                                // the technology that he can research there, or 0
  const std::vector<Technology> all = Academy::technologies();
  const auto found = std::ranges::find(all, series, &Technology::series);
  return found == all.end() ? 0 : found->id();
}

int taskSeries() {                                         // that a task asks for
  for (const Task& task : tasksInOrder()) {
    const std::vector<int64_t> need = task.need();
    if ((task.type() == 21 || task.type() == 25) && !task.finished() && !need.empty()) return Tech::of(asInt(need[0])).series();
  }
  return 0;
}

class ModTech : public Dialog {
 public:
  ModTech() : bar(ui, shown, kResearcher) {
    ui["btn_tree"].onTap([this] {
      const std::function<void(const Json&)> chosen = shown.guard([this](const Json& series) { putFirst(series.as<int>()); });
      openDialog("ModTechDetail", chosen);
    });
  }

 private:
  void open(const Args& given) override {
    const int level = Uinfo::getBuildingLvByType(BuildingType::LIBRARY);
    title({level});
    ui["pnl_tree"].show(level >= kTreeFrom);
    bar.open();
    researcher = {};
    Academy::forget();
    refresh();
    sayNothing(ui["list"]);
    shown.on(EventName::PRODUCE_START, [this](const Json& job) { began(job); });
    shown.on(EventName::PRODUCE_FINISH, [this](const Json& job) {
      if (Product{job}.type() == ProduceType::TECH && !Product{job}.isOld()) fetch();
    });
    shown.every(0, [this] { moveFront(); });
    wantsHire = wantsHire || given.el(5).flag();
    isLed = static_cast<bool>(given.el(4));
    fetch([type = given.el(2).whole(), wanted = given.el(3).whole()] {
      if (type) advise(type, wanted);
    });
  }

  void fetch(const Fn& then = {}) {
    Academy::fetch(shown, [this, then](const Reply& reply) {
      const std::vector<Hire> hires = readHires(reply.el(4));
      researcher = hires.empty() ? Hire() : hires.front();
      bar.show(reply.el(4), reply.el(5), [this] { fetch(); });
      offerHire(!hires.empty());
      if (then) then();
      first = 0;
      const Research& research = Academy::research();
      if (research) ProduceTeam::update(ProduceType::TECH, std::max<int64_t>(0, research.end - getSvcTime()));
      target = research ? 0 : offeredIn(taskSeries());
      refresh();
    });
  }

  void offerHire(bool hasOne) {                            // as often as he is led here for it, until it can be done
    if (hasOne) wantsHire = false;
    if (wantsHire && !isLed) bar.employ([this] { wantsHire = false; }, false);
  }

  void began(const Json& job) {
    if (Product{job}.type() != ProduceType::TECH) return;
    tell(Tell::Toast, runs("开始研究"));
    Academy::begin(job["techInfo"]);
    first = target = 0;
    refresh();
  }

  void putFirst(int series) {                              // chosen in the tree
    first = series;
    target = offeredIn(series);
    refresh();
  }

  void refresh() override {
    const std::vector<Technology> all = Academy::technologies(first);
    std::vector<const char*> kinds;
    for (const Technology& tech : all) kinds.push_back(tech.state == Technology::AtWork ? "tech_list_item" : "tech_list_item2");
    const std::vector<Widget> cells = renewCells(ui["list"], kinds);
    atWork = {};
    if (const int64_t next = all.empty() ? nextLesson() : 0) ui["none_text"].text(tr("现有的科技都已学成。太学院{1}级可以研究更多科技", {next}));
    for (size_t i = 0; i < all.size(); ++i) draw(cells[i], all[i]);
    const int count = static_cast<int>(all.size()), place = static_cast<int>(std::ranges::find(all, target, &Technology::id) - all.begin());
    scrollTo(ui["list"], 1, count);
    if (place > 0 && place < count) scrollTo(ui["list"], place + 1, count, 0.5);
    townBelow(ui, ui["list"]);
  }

  void draw(const Widget& cell, const Technology& tech) {
    const bool isAtWork = tech.state == Technology::AtWork;
    const Look look = lookOf(tech, static_cast<bool>(Academy::research()));
    cell["img_icon"].picture(techPicture(tech));
    drawName(cell["tech_name"], tech);
    const std::string during = isAtWork ? tech.row["tdesc_p"].text() : "";
    write(cell["pnl_desc"], techText(during.empty() ? tech.text() : during, CUSTOM, 23));
    cell["btn"].text(tr(look.act)).onTap([this, tech] { press(tech); });
    layouts::setStyle(*cell["btn"].node(), look.style);
    highlight(cell, ButtonEffect::RECT, tech.id() == target);
    if (isAtWork) return drawWork(cell, tech);
    const int64_t stage = tech.done + (tech.state == Technology::Ready ? 1 : 0);
    cell["lbl_tip"].text(tr("进度 {1}/{2}", {stage, tech.stages()}));
    cell["img_state"].show(*look.sign);
    if (*look.sign) cell["img_state"].picture(fmt::format("look/ribbon-{}.png", look.sign));
  }

  static void drawName(const Widget& name, const Technology& tech) {
    const int64_t level = tech.level();
    const bool rises = tech.state == Technology::AtWork && hasLevels(tech);
    name["lbl_name"].text(tech.name());
    name["lbl_lv"].show(hasLevels(tech)).text(tr("Lv.{1}", {rises ? level - 1 : level}));
    name["arrow"].show(rises);
    name["lbl_lv2"].show(rises).text(tr("Lv.{1}", {level}));
  }

  void drawWork(const Widget& cell, const Technology& tech) {
    const Research& research = Academy::research();
    atWork = cell;
    cell.onTap([this, tech] { look(tech); });
    const Clock clock{.end = research.end,
                      .style = TimeText::LongClock,
                      .pattern = runs("剩余时间：{1}"),
                      .bar = cell["pb"],
                      .total = ProduceTeam::getMaxProduceTime(ProduceType::TECH)};   // the same after a speed-up: the bar runs on
    countdown(shown, cell["lbl_time"], clock, [] { ProduceTeam::update(ProduceType::TECH, 0); });
    cell["lbl_tip"].text(canHelp() ? tr("研究中...") : !hasLoot() && research.talent ? tr("已使用研究员加速") : "");
    if (!canHelp() && !hasLoot()) return;
    cell["btn"].text(tr("免费加速"));
    layouts::setStyle(*cell["btn"].node(), "button-green");
  }
  void moveFront() const {                                 // along with the end of the bar
    const auto time = atWork["pb"].as<LoadingBar>();
    if (!time) return;
    const Rect filled = time->filled();
    atWork["img_front"].show(filled.width > 0).place({filled.x + filled.width, filled.y + filled.height / 2});
  }

  bool canHelp() const { return researcher.active() && isBetterTalent(researcher.talent, Academy::research().talent); }
  static bool hasLoot() { return ProduceTeam::getDropAccFree(BuildingType::LIBRARY); }

  void press(const Technology& tech) {
    if (tech.state == Technology::AtWork) return hurry();
    if (tech.state != Technology::Ready) return look(tech);
    ProduceTeam::getTech(TECH_TYPE::NORMAL_TECH);
    fetch();
  }

  void hurry() {
    constexpr int kResearch = 3;                           // what a speed-up won from monsters is used for
    const Fn again = shown.guard([this] { fetch(); });
    if (canHelp()) return ProduceTeam::quickProduce(ProduceType::TECH, ProduceTeam::SpeedUp::Talent, [again](const Reply&) { again(); });
    if (hasLoot()) return ProduceTeam::quickBuildByMonster(kResearch, BuildingType::LIBRARY, again);
    ProduceTeam::quickProduce(ProduceType::TECH);
  }

  void look(const Technology& tech) const {
    const Json shortly = Json::map({{"tid", tech.id()}, {"tstep", tech.done}});
    openDialog("TechDetail", shortly, static_cast<bool>(Academy::research()), target);
  }

  TalentBar bar;
  Hire researcher{};
  bool wantsHire = false, isLed = false;                   // led to a technology: nothing comes between
  int first = 0, target = 0;                               // the series that stands first, the technology that he is led to
  Widget atWork{};                                         // the cell of what is in research
};
const DialogEntry<ModTech> entry{"ModTech", {.layout = "Technology", .title = "太学院{1}级", .help = HelpID::TECH, .full = true}};

}  // namespace
