// One hero: how strong he is, what he wears, the ways to make him stronger, and his duty. Another player's hero is only looked at.
#include "engine/action.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/amount.h"
#include "game/core/memo.h"
#include "game/core/session.h"
#include "game/heroes/aptitude.h"
#include "game/heroes/duty.h"
#include "game/heroes/hero_face.h"
#include "game/heroes/hero_modes.h"
#include "game/heroes/hero_strip.h"
#include "game/heroes/hero_types.h"
#include "game/heroes/hero_values.h"
#include "game/heroes/loyalty.h"
#include "game/heroes/shared_hero.h"
#include "game/heroes/washes.h"
#include "game/items/gear.h"
#include "game/player/book.h"
#include "game/player/building.h"
#include "game/player/female_hero_operate.h"
#include "game/player/gate.h"
#include "game/player/hero_operate.h"
#include "game/player/lady.h"
#include "game/player/lord.h"
#include "game/player/own_growth.h"
#include "game/player/player_events.h"
#include "game/player/share.h"
#include "game/player/task.h"
#include "game/state/season.h"
#include "game/ui/effects.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"
#include "game/ui/pan.h"
#include "game/ui/red_point.h"

namespace {

using namespace HERO_OPEN_TYPE;

// Where a value stands, and how it reads there.
struct Line {
  const char *key, *box, *label, *text;
};
constexpr Line kLines[] = {
    {"atk", "attack", "value", "攻击:{1}"},         {"def", "defence", "value", "防御:{1}"}, {"blood_max", "soldiers", "most", "兵力:{1}"},
    {"storm", "storm", "value", "强攻:{1}"},        {"guard", "guard", "value", "强防:{1}"}, {"atk_castle_atk", "detail_3", "value", "{1}"},
    {"atk_castle_def", "detail_4", "value", "{1}"}, {"crit", "detail_5", "value", "{1}"},    {"dodge", "detail_6", "value", "{1}"}};

std::string soldiersOf(const Json& hero) {
  const struct {
    int kind;
    const char* name;
  } kNames[] = {{101, "陷阵营"}, {102, "藤甲兵"}, {103, "长枪兵"},   {201, "蛊医"}, {202, "谋士"}, {203, "轻弩兵"},
                {301, "虎豹骑"}, {302, "连战骑"}, {303, "白马义从"}, {1, "步兵"},   {2, "弓兵"},   {3, "骑兵"}};
  for (const int64_t kind : {hero["h_soldier_advanced"].as<int>(), Hero{hero}.troop()})
    for (const auto& known : kNames)
      if (known.kind == kind) return tr(known.name);
  return "";
}

// A face that fills a round button, or the sign on it.
void drawRound(const Widget& button, const std::string& picture) {
  drawRoundFace(button, picture);
  button["sign"].show(picture.empty());
}

bool mayBreak(Tell how = Tell::Toast) { return allowed({.level = 90, .text = "主公{1}级开启武将突破"}, how); }
bool mayBreakAgain(const Hero& hero, Tell how = Tell::Toast) {             // at the highest quality
  constexpr int kFirst = 100, kSecond = 140;               // levels of the hero
  const bool isFirst = hero.row["mighty_type"] && hero.breaks() == 0;
  if (hero.level() >= (isFirst ? kFirst : kSecond)) return true;
  tell(how, runs(hero.level() < kFirst ? "武将100级方可神级突破" : "武将140级方可二次神突"));
  return false;
}

class HeroDetail : public Dialog {
 public:
  HeroDetail() : strip(ui["strip"], [this](int hero) { choose(hero); }) {
    ui["btn_page"].onTap([this] { turn(3 - page); });
    onPan(ui["window"], {.moved = [this](Point by) { swiped += by.x; },
                         .began =
                             [this](Point) {
                               swiped = 0;
                               return swipes;
                             },
                         .ended =
                             [this](Point) {
                               if (swiped != 0) turn(swiped < 0 ? 2 : 1);
                             }});
    ui["btn_level"].onTap([this] { openDialog("UseItem_hero_exp", Json(), record()); });
    ui["btn_pills"].onTap([this] { openDialog("UseItem_heroDown_exp", record()); });
    ui["btn_wash"].onTap([this] { openDialog("HeroWash", id, washListOf(mode, Hero{record()}.duty())); });
    ui["btn_break"].onTap([this] {
      if (mayBreak()) openDialog("HeroBreak", record());
    });
    ui["btn_mighty"].onTap([this] {
      if (mayBreakAgain({record()})) openDialog("HeroSecondBreak", id);
    });
    ui["btn_enable"].onTap([this] { enable(); });
    ui["btn_disable"].onTap([this] { disable(); });
    for (const char* name : {"btn_gift", "loyalty"})
      ui[name].onTap([this] {
        if (!shared) offerGift(shown, id);
      });
    ui["skin"]["btn"].onTap([this] { openDialog("HeroFace", id); });
    ui["share"]["btn"].onTap([this] { shareItem(shown, "shareHeroLog", id); });
    ui["lady"]["btn"].onTap([this] { visitLady(); });
    ui["son"]["btn"].onTap([this] {
      if (shared)
        openDialog("ChooseChildren", record(), shared["heroSon"]);
      else
        openDialog("ChooseChildren", record());
    });
    ui["book"]["btn"].onTap([this] { readBooks(); });
    ui["star"]["btn"].onTap([this] { openDialog("HeroStarShare", record(), SharedHero{shared}.jewels()); });
  }

 private:
  void open(const Args& given) override {
    mode = heroMode(given.el(3).as<int>());
    shared = mode.isShare() ? given.el(1) : Json();
    id = Hero{shared ? SharedHero{shared}.hero() : given.el(1)}.id();
    answer = given.calls(2) ? given.call(2) : nullptr;
    guided = given.el(4).flag();
    before = {};
    teachSwiping();
    page = 1;
    ui["pages"].node()->stopActions();
    showPage(0);
    refreshOn({EventName::HERO_CHANGED, EventName::HERO_WASH_UPDATE, EventName::INFO_CHANGED});
    refresh();
    strip.scrollToChosen();
    markEnabling();
  }

  Json record() const { return shared ? SharedHero{shared}.hero() : HeroOperate::getHeroByHid(id).row; }

  void refresh() override {
    const Json row = record();
    if (!row) return close();                              // he has left the player
    const std::vector<HeroChange> changes = shared ? std::vector<HeroChange>() : changesOf(std::exchange(before, row), row);
    const Hero hero{row};
    drawHero(hero);
    drawValues(hero);
    drawSlots();
    drawWays();
    drawActions(hero);
    ui["strip"].show(!shared);
    if (!shared) strip.show(heroesOf(mode), id);
    if (changes.empty()) return;
    rising.end();                                          // what still runs would end on an old value
    tellChanges(changes);
    for (const HeroChange& change : changes)
      if (change.to > change.from) rise(change);
  }

  void choose(int hero) {
    id = hero;
    rising.end();
    before = {};
    refresh();
    markEnabling();
  }

  void drawHero(const Hero& hero) const {
    const int quality = hero.quality();
    ui["figure"].picture(getHeroHeadPath(shared ? lookOfShared(hero) : HeroOperate::getHeroCurSkin(id), 2));
    ui["aura"].color(QUA_CLR[quality]);
    drawGlory(ui["glory"], quality);
    ui["plate"].picture(fmt::format("look/plate-{}.png", quality));
    ui["plate"]["seal"].picture(getMilitaryTypeByMilitaryVal(hero.troop()));
    ui["plate"]["name"].text(tr("Lv.{1} {2}", {hero.level(), ConfigData::getHeroName(id)})).color(Colors::hero(quality));
    drawBar("exp", hero.experience(), hero.neededExperience(), numberFormat);
    drawBar("loyalty", hero.loyalty(), kLoyal);
    ui["pnl_loyalty"].show(hero.ofState());
    ui["btn_gift"].show(!shared && hero.loyalty() < kLoyal);
  }

  static std::string digits(int64_t number, Short) { return std::to_string(number); }
  void drawBar(const char* bar, int64_t now, int64_t most, std::string (*text)(int64_t, Short) = digits) const {
    ui[bar].percent(percentOf(now, most));
    ui[bar]["count"].text(fmt::format("{}/{}", text(now, Short::FourDigits), text(most, Short::FourDigits)));
  }

  void drawValues(const Hero& hero) const {
    const Json& row = hero.row;
    for (const Line& line : kLines) {
      const HeroValue& value = heroValue(line.key);
      const int64_t now = value.of(row);
      ui[line.box][line.label].text(tr(line.text, {value.form == HeroValue::Percent ? fmt::format("{}%", now / 100) : value.text(now)}));
    }
    for (const char* key : {"storm", "guard"}) ui[key].show(heroValue(key).of(row) > 0);
    ui["detail_1"]["value"].text(std::to_string(row["h_storm"].whole()));   // without the houses, as it is his own
    ui["detail_2"]["value"].text(std::to_string(heroValue("guard").of(row)));
    ui["detail_7"]["value"].text(soldiersOf(row));

    constexpr int kColumns = 4;                            // lead his soldiers in the arena
    const int64_t columns = mode.isArena() ? std::max<int64_t>(kColumns, hero.columns()) : kColumns;
    const auto shares = [columns](int64_t soldiers) { return soldiers / columns * kColumns + soldiers % columns * kColumns / columns; };
    const int64_t most = shares(hero.maxSoldiers());
    drawBar("soldiers", shares(hero.soldiers()), most);
    ui["soldiers"]["most"].text(tr("兵力:{1}", {most}));
    drawGrowth(ui["pnl_growth"], ConfigData::std_getHeroInc(row), hero.quality());
  }

  void drawSlots() const {
    constexpr int kSlots = 8;
    const bool season = currentSeason().on;
    for (int slot = 1; slot <= kSlots; ++slot) {
      const Widget cell = ui[fmt::format("slot_{}", slot)];
      const Gear piece =
          shared ? Gear{rows::find(shared[slot < Gear::kFirstTreasure ? "equip" : "seasonTalisman"], Gear::kSlot, slot)} : wornBy(id, slot);
      const bool hasBetter = !shared && (HeroOperate::ifHasBetterEquip(id, slot) || HeroOperate::ifHasBetterSeasonTreasure(id, slot, season));
      if (piece)
        drawGear(cell, piece);
      else
        drawEmptySlot(cell, slot);
      cell["better"].show(hasBetter);
      pulse(cell["better"], hasBetter);
      cell.onTap([this, slot, piece, cell] { openSlot(slot, piece, cell); });
    }
  }

  void openSlot(int slot, const Gear& piece, const Widget& cell) const {
    const bool ofTreasures = slot >= Gear::kFirstTreasure;
    if (ofTreasures && !treasuresOpen(Tell::Window)) return;
    if (!shared) return openDialog("hero_equip_mng", slot, piece.row, record());
    if (!piece) return;
    if (ofTreasures)
      openDialog("SeasonTreasureTip", piece.row, "heroShare", -1, cell);
    else
      openDialog("EquipShareTip", slot, piece.row);
  }

  void drawWays() {
    constexpr int kRobes = 60, kReads = 4;                 // levels of the player and of the counsellor's house
    const bool hasMarket = Uinfo::hasBuilding(BuildingType::MARKET);
    const Json books = SharedHero{shared}.books();
    swipes = shared ? books.el(1)["extra"] || books.el(2)["extra"] : Uinfo::getBuildingLvByType(BuildingType::COUNSELLOR) >= kReads;
    ui["skin"].show(!shared && Uinfo::getPlayerLv() >= kRobes);
    ui["lady"].show(shared ? shared["femaleHero"].size() > 0 : hasMarket);
    ui["son"].show(shared ? shared["heroSon"].size() > 0 : hasMarket);
    ui["book"].show(swipes);
    ui["star"].show(static_cast<bool>(SharedHero{shared}.jewels()));
    ui["share"].show(!shared);
    const Json lady = shared ? shared["femaleHero"].el(1) : FemaleHeroOperate::getFemaleInfoByHid(id);
    drawRound(ui["lady"]["btn"], lady ? getFemaleHeroHeadPath(Lady{lady}.id()) : "");
    drawRound(ui["son"]["btn"], "hero6/nanhai.jpg");
  }

  void drawActions(const Hero& hero) const {
    constexpr int kBest = 6, kBreaks = 2;
    const int quality = hero.quality();
    const int64_t breaks = hero.breaks();
    const bool serves = std::ranges::count(HeroOperate::ids(mode.duty), id) > 0, inArena = mode.isArena();
    const bool mayLeave = inArena ? HeroOperate::ids(mode.duty).size() > 1 : mode.duty != Duty::Army && mode.id != DEFEND_WALL;
    const bool levels = mode.id == HERO_PANEL || mode.id == HERO_STORE || mode.id == DEFEND_WALL;
    ui["actions"].show(!shared);
    const bool canRise = hero.level() < Uinfo::getPlayerLv();
    ui["btn_level"].show(levels && serves && canRise);
    ui["btn_pills"].show(!shared && hero.duty() == Duty::Free && canRise);   // below, there is no room for one more
    ui["btn_wash"].show(quality > 1);
    redPoint(ui["btn_wash"], freeWashes() >= kMostFreeWashes ? kCall : 0);
    ui["btn_break"].show(quality > 2 && quality < kBest).grey(!mayBreak(Tell::Silent));
    ui["btn_mighty"].show(quality == kBest && breaks < kBreaks).text(tr(hero.row["mighty_type"] && breaks == 0 ? "神级突破" : "二次神突"));
    ui["btn_mighty"].grey(!mayBreakAgain(hero, Tell::Silent));
    ui["btn_enable"].show(!serves);
    ui["btn_disable"].show(serves && mayLeave);
  }

  // A value that has risen leaps with its old number, and runs to the new one once it has calmed down.
  void rise(const HeroChange& change) {
    const auto line = std::ranges::find(kLines, std::string_view(change.value->key), &Line::key);
    const Widget label = ui[line->box][line->label];
    const auto text = [value = change.value, line](int64_t number) { return tr(line->text, {value->text(number)}); };
    label.node()->stopActions();
    label.text(text(change.from)).scale(1.5f);
    label.node()->run(scaleTo(0.5, {1, 1}));
    rising.after(0.5, [this, label, change, text] { countTo(rising, label, change.from, change.to, 0.8, text); });
  }

  void showPage(float x) const { ui["pages"].place({x, ui["pages"].place().y}); }
  void turn(int to) {
    constexpr float kWidth = 342;
    constexpr double kSeconds = 0.5;
    if (to == page || slides) return;
    page = to;
    slides = true;
    ui["arrow"].picture(page == 1 ? "look/arrow-right.png" : "look/arrow-left.png");
    const float x = page == 1 ? 0 : -kWidth;
    ui["pages"].node()->run(moveTo(kSeconds, {x, ui["pages"].place().y}, ease::cubicOut));
    shown.after(kSeconds, [this] { slides = false; });
  }
  void teachSwiping() {
    slides = false;
    ui["arrow"].picture("look/arrow-right.png");
    Memo taught{"is_first_enter_hero_after_open_book", Keep::Device};
    if (taught.flag() || !swipes) return;
    tell(Tell::Window, runs("主公，兵书阁开启后向左滑动属性面板即可查看武将的属性详情。"));
    taught.set();
  }

  // A task asks for him or his kind, or the hall sent the player here for it while none asks for somebody else.
  void markEnabling() const {
    constexpr int kHero = 23, kTroop = 37;                 // types of tasks
    const auto asksFor = [](const Task& task, int what) { return task && std::ranges::count(task.need(), what) > 0; };
    const Task hero{UinfoInterface::hasTaskByType(kHero)}, troop{UinfoInterface::hasTaskByType(kTroop)};
    const bool isWanted = hero ? asksFor(hero, id) : guided;
    highlight(ui["btn_enable"], ButtonEffect::RECT, isWanted || asksFor(troop, Hero{record()}.troop()));
  }

  void visitLady() {
    if (shared) return openDialog("FemaleHeroShare", shared["femaleHero"].el(1));
    openDialog(FemaleHeroOperate::getFemaleInfoByHid(id) ? "FemaleHeroDetail" : "ChooseFemaleHero", id);
  }
  void readBooks() const {
    if (!shared) return openDialog("BookClub", id);
    Json books = Json::array();
    for (const Json& row : SharedHero{shared}.books()) {
      Book book{row};
      if (!book) continue;
      book.row.set("qua", book.quality());
      books.add(book.row);
    }
    openDialog("BookTip", ui["book"]["btn"], Json::map({{"book_info", books}}), shared["hid"], Json(), 150, mode.id);
  }

  void enable() {
    highlight(ui["btn_enable"], ButtonEffect::RECT, false);
    if (!mode.isArena()) return assign(shown, id, mode.duty, [this] { close(); });
    if (std::ssize(HeroOperate::ids(mode.duty)) < HeroOperate::slots(mode.duty)) return join();
    chooseReplaced(shown, mode.duty, [this](int replaced, bool swapsGear) {
      if (!swapsGear) return join(replaced);
      swapGear(shown, replaced, id, [this, replaced] { join(replaced); });
    });
  }
  void join(int replaced = 0) {                            // the arena keeps its line-ups itself, and tells what becomes of it
    if (answer) std::exchange(answer, nullptr)(Json::array({id, replaced}));
    close();
  }
  void disable() {
    if (mode.isArena())
      join();
    else
      relieve(shown, id, [this] { close(); });
  }

  HeroMode mode;
  Json shared, before;                                     // another player's hero; the own one as he was drawn last
  std::function<void(const Json& replaced)> answer;        // to the arena, once: who, and in whose place
  HeroStrip strip;
  Scope rising;                                            // values, of the hero who is shown
  int id = 0, page = 1;
  float swiped = 0;
  bool guided = false, swipes = false, slides = false;
};
const DialogEntry<HeroDetail> entry{
    "HeroDetail", {.layout = "HeroDetail", .title = "武将", .help = HelpID::HERO, .sample = {Json::map({{"h_id", 2000304}}), Json(), HERO_PANEL}}};

}  // namespace
