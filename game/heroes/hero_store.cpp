// The hall of worthies: the captives who could be won over, the heroes on duty, and all others.
#include "engine/action.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/time_text.h"
#include "game/heroes/captive.h"
#include "game/heroes/duty.h"
#include "game/heroes/hero_cells.h"
#include "game/heroes/hero_face.h"
#include "game/heroes/hero_order.h"
#include "game/heroes/hero_types.h"
#include "game/heroes/winning_over.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/platform/user.h"
#include "game/player/gate.h"
#include "game/player/hero_operate.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/player/task.h"
#include "game/ui/countdown.h"
#include "game/ui/effects.h"
#include "game/ui/help_id.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

constexpr int kColumns = 4, kVisitLevel = 88, kOpen = 0, kLocked = -1;   // places where nobody serves

struct Row {                                               // of the list: one of the three
  std::string title{};
  Captive captive{};
  std::vector<int> heroes{};
};
const char* cellOf(const Row& row) { return row.captive.row ? "HeroStoreState_item" : row.heroes.empty() ? "heading" : "hero_store_row"; }

void addHeroes(std::vector<Row>& rows, const char* title, const std::vector<int>& heroes) {
  if (!heroes.empty()) rows.push_back({.title = tr(title)});
  for (size_t first = 0; first < heroes.size(); first += kColumns)
    rows.push_back({.heroes = {heroes.begin() + static_cast<std::ptrdiff_t>(first),
                               heroes.begin() + static_cast<std::ptrdiff_t>(std::min(first + kColumns, heroes.size()))}});
}

std::vector<int> army() {
  std::vector<int> places = HeroOperate::ids(Duty::Army);
  for (int place = static_cast<int>(places.size()) + 1; place <= UinfoInterface::REAL_MAX_HERO_NUM; ++place)
    places.push_back(place <= HeroOperate::slots(Duty::Army) ? kOpen : kLocked);
  return places;
}

// The first hero whom an unfinished task asks for, by himself or by his troop.
int askedFor(const std::vector<int>& heroes, int taskType, int (Hero::*what)() const) {
  const Task task{UinfoInterface::hasTaskByType(taskType)};
  if (!task) return 0;
  const std::vector<int64_t> wanted = task.need();
  const auto found = std::ranges::find_if(heroes, [&](int id) {
    const Hero hero = HeroOperate::getHeroByHid(id);
    return hero && std::ranges::count(wanted, (hero.*what)()) > 0;
  });
  return found == heroes.end() ? 0 : *found;
}

class HeroStore : public Dialog {
 public:
  HeroStore() : order(shown, ui["btn_sort"], [this] { refresh(); }), cells(ui["btn_inc"], [this] { refresh(); }) {
    ui["btn_visit"].onTap([] { openDialog("HeroVisit"); });
  }

 private:
  // A hero to look at first. From the set-up of an attack, where a tap sends him to the army: its kind, "setBattleGeneral" or
  // "setPvpBattleGeneral", the parameters and what follows; the way back leads there.
  void open(const Args& given) override {
    focus = given.el(1).as<int>();
    attack = given.el(2);
    purpose = given.el(3).text();
    parameters = given.el(4);
    done = given.calls(5) ? given.call(5) : nullptr;
    const bool canVisit = allowed({.level = kVisitLevel}, Tell::Silent);
    ui["btn_visit"].show(canVisit);
    ui["lbl_visit"].text(canVisit ? tr("武将寻访，可在寻访中获得资质更高，培养潜力更高的武将！")
                                  : tr("主公{1}级时，解锁寻访武将功能", {kVisitLevel}));
    power = powerNow();
    ui["lbl_power"].text(countText(power)).scale(1);
    refreshOn({EventName::HERO_CHANGED});
    shown.on(EventName::PLAYER_INFO_UPDATED, [this](const Json&) { countPower(); });
    refresh();
    scrollTo(ui["list"], 1, 1);                            // captives stand there
    lookAt(focus);
    flight.emplace(shown, [this] { fetchCaptives(); });
    fetchCaptives();
  }

  void fetchCaptives() {
    ask(shown, Request("getUserStateHero").wait(Wait::Box), [this](const Reply& reply) {
      captives = reply.el(2);
      std::vector<int64_t> ends;
      for (const Json& captive : captives) ends.push_back(Captive{captive}.end());
      flight->due(ends.empty() ? 0 : std::ranges::min(ends) + 1);
      refresh();
      lookAt(focus);
    });
  }

  void refresh() override {
    rows.clear();
    for (const Json& captive : captives) rows.push_back({.captive = {captive}});
    addHeroes(rows, "上阵武将", army());
    std::vector<int> others = HeroOperate::ids(Duty::Resource);
    for (const std::vector<int>& more : {HeroOperate::ids(Duty::Wall), order.sorted(HeroOperate::ids(Duty::Free))})
      others.insert(others.end(), more.begin(), more.end());
    addHeroes(rows, "武将名册", others);

    constexpr int kHeroTask = 23, kTroopTask = 37;
    std::vector<int> all = HeroOperate::ids(Duty::Army);
    all.insert(all.end(), others.begin(), others.end());
    marked = {focus, askedFor(all, kHeroTask, &Hero::id), askedFor(all, kTroopTask, &Hero::troop)};
    fillList(ui["list"], cellOf, rows, [this](const Widget& cell, const Row& row) { draw(cell, row); });
    townBelow(ui, ui["list"]);
  }

  void draw(const Widget& cell, const Row& row) {
    if (row.captive.row) return drawCaptive(cell, row.captive);
    if (row.heroes.empty()) return void(cell["lbl_heading"].text(row.title));
    for (size_t column = 0; column < kColumns; ++column) {
      const Widget place = cell[fmt::format("hero_{}", column + 1)].show(column < row.heroes.size());
      if (!place.shown()) continue;
      const int hero = row.heroes[column];
      if (hero > 0)
        drawHero(place, hero);
      else
        HeroCells::drawEmpty(place, hero == kOpen);
    }
  }

  void drawHero(const Widget& cell, int id) {
    cells.draw(cell, HeroOperate::getHeroByHid(id));
    cell["chosen"].show(std::ranges::count(marked, id) > 0);
    cell.onTap([this, id] { choose(id); });
  }

  void drawCaptive(const Widget& cell, const Captive& captive) {
    HeroFace face = faceOfMonster(captive.hero());
    face.quality = captive.row["qua"].as<int>();
    ::drawHero(cell["portrait"], face);
    cell["name"].text(tr("Lv.{1} {2}", {captive.row["hlv"], face.name}));
    const Items price = captive.price(Uinfo::getOfficeLv());
    write(cell["pnl_price"],
          runs("招募消耗  |{1}", {LightWindowTxtColor::CUSTOM, firstShort(price) ? LightWindowTxtColor::RED : LightWindowTxtColor::GREEN},
               {getRewardStr(rewardList(price), "  ")}, 22),
          kLeft);
    countdown(shown, cell["lbl_time"], {.end = captive.end(), .style = TimeText::HourClock});
    cell["btn_employ"].onTap([this, captive] { winOver(shown, captive, [this](int hero) { welcome(hero); }); });
  }
  void welcome(int hero) {
    Json others = Json::array();
    for (const Json& captive : captives)
      if (Captive{captive}.hero() != hero) others.add(captive);
    captives = others;
    focus = hero;
    refresh();
    lookAt(hero);
  }

  void choose(int id) {
    constexpr int kFirstHero = 25;                         // whom the first steps of the game are about
    const bool guided = id == kFirstHero && std::ranges::count(marked, id) > 0;
    focus = 0;
    HeroCells::see(id);
    refresh();
    if (!purpose.empty()) return assign(shown, id, Duty::Army);
    openDialog("HeroDetail", HeroOperate::getHeroByHid(id).row, Json(), HERO_OPEN_TYPE::HERO_STORE, guided);
  }

  void lookAt(int hero) const {
    const auto row = std::ranges::find_if(rows, [hero](const Row& each) { return hero > 0 && std::ranges::count(each.heroes, hero) > 0; });
    if (row != rows.end()) scrollTo(ui["list"], static_cast<int>(row - rows.begin()) + 1, static_cast<int>(rows.size()), 0.4);
  }

  static int64_t powerNow() { return User::profile().power(); }
  // It leaps, and runs to its new value once it has calmed down.
  void countPower() {
    const int64_t before = std::exchange(power, powerNow());
    if (power == before) return;
    const Widget label = ui["lbl_power"].scale(2);
    label.node()->stopActions();
    label.node()->run(scaleTo(1, {1, 1}));
    shown.after(1, [this, label, before] { countTo(shown, label, before, power, 1, countText); });
  }

  void back() override {
    close();
    if (purpose == "setPvpBattleGeneral" && !attack) return openDialog("PveAtkCfg", parameters);
    if (attack || !purpose.empty()) openDialog("ModAtkCfg", attack, parameters, std::exchange(done, nullptr));
  }

  HeroOrder order;
  HeroCells cells;
  Json captives = Json::array(), attack, parameters;
  std::string purpose;
  std::function<void(const Json&)> done;
  std::optional<Deadline> flight;                          // of the first captive
  std::vector<Row> rows;
  std::vector<int> marked;
  int64_t power = 0;
  int focus = 0;
};
const DialogEntry<HeroStore> entry{"HeroStore", {.layout = "HeroStore2", .title = "聚贤馆", .help = HelpID::HEROSTORE, .full = true}};

}  // namespace
