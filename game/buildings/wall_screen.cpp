// The wall: the player's heroes on guard there and the guards of its own, who are recruited, cured and trained.
#include "engine/ui/layout.h"
#include "game/buildings/wall.h"
#include "game/config/config_data.h"
#include "game/core/amount.h"
#include "game/core/memo.h"
#include "game/core/session.h"
#include "game/heroes/hero_face.h"
#include "game/heroes/refill.h"
#include "game/items/spend.h"
#include "game/player/building.h"
#include "game/player/gate.h"
#include "game/player/hero_operate.h"
#include "game/player/player_events.h"
#include "game/player/portraits.h"
#include "game/player/wall_troop.h"
#include "game/ui/countdown.h"
#include "game/ui/effects.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"

namespace {

Source wish(int item, int way) { return {.screen = UI_TYPE::BUILDING, .building = BuildingType::WALL, .item = item, .way = way}; }

// The first level of the wall with such a row, or 0.
int64_t firstLevel(const std::function<bool(const Json& row)>& fits) {
  for (const Json& row : ConfigData::rows("lv_wall"))
    if (fits(row)) return row["wall_lv"].whole();
  return 0;
}

// A guard of the wall, who is hurt, can learn, or neither.
bool isHurt(const Json& guard) { return guard["blood"].whole() < Hero{guard}.maxSoldiers(); }
bool canLearn(const Json& guard) { return guard["is_up"].whole() == 1 && !isHurt(guard); }

struct Place {
  enum { OfHero, OfGuard, Empty, Locked } kind{};
  Json row{};
  int64_t level = 0;                                       // of the wall, that unlocks it
};

std::vector<Place> places() {
  std::vector<Place> all;
  for (const int hero : HeroOperate::ids(Duty::Wall)) all.push_back({Place::OfHero, HeroOperate::getHeroByHid(hero).row});
  for (const Json& guard : Wall::guards()) all.push_back({Place::OfGuard, guard});
  for (int64_t seat = Wall::guards().size(); seat < Wall::places(); ++seat) all.push_back({Place::Empty});
  if (const int64_t level = firstLevel([](const Json& row) { return row["hero_count"].whole() == Wall::places() + 1; }))
    all.push_back({.kind = Place::Locked, .level = level});
  return all;
}

bool mayBeHelped(Tell how = Tell::Window) {                // by armies of others, who stay
  const int64_t level = firstLevel([](const Json& row) { return row["help_hero_count"].whole() > 0; });
  return allowed({.building = BuildingType::WALL, .buildingLevel = static_cast<int>(level), .text = "城墙{1}级解锁驻防功能"}, how);
}

class DefenseModNext : public Dialog {
 public:
  DefenseModNext() {
    ui["btn_employ"].onTap([this] { recruit(); });
    ui["btn_sort"].onTap([] { openDialog("ChgHeroDefSetting"); });
    ui["btn_sort_0"].onTap([] {
      if (mayBeHelped()) openDialog("ShowMyCityAllyDef");
    });
  }

 private:
  void open(const Args&) override {
    title({Uinfo::getBuildingLvByType(BuildingType::WALL)});
    refreshOn({EventName::WALL_UPDATE, EventName::HERO_CHANGED});
    shown.every(1, [this] { drawAct(); });
    refresh();
    ask(shown, Request("getWallbuildingInfo").store(Wall::take));
  }

  void refresh() override {
    write(ui["pnl_count"], runs("城防军 |{1}|/{2}", {kLetters, kNumber, kLetters}, {Wall::guards().size(), Wall::places()}, 28), kLeft);
    ui["btn_sort_0"].grey(!mayBeHelped(Tell::Silent));
    seats.clear();
    fillGrid(ui["list"], "hero_wall_item", places(), [this](const Widget& cell, const Place& place) { draw(cell, place); });
    townBelow(ui, ui["list"]);
    drawAct();
  }

  void drawAct() const {
    const int64_t wait = Wall::wait();
    const bool waits = wait > 0, isFull = Wall::guards().size() >= Wall::places();
    ui["btn_employ"].show(!isFull).text(tr(waits ? "消除时间" : "立即招募"));
    layouts::setStyle(*ui["btn_employ"].node(), waits ? "button-red" : "button-gold");
    ui["lbl_cd"].text(waits && !isFull ? tr("冷却时间 {1}", {timeText(wait, TimeText::HourClock)}) : "");
    ui["lbl_cd_tip"].text(waits && !isFull ? tr("消除后可立即招募") : "");
  }

  void draw(const Widget& cell, const Place& place) {
    const bool isTaken = place.kind == Place::OfHero || place.kind == Place::OfGuard;
    cell["pnl_hero"].show(isTaken);
    cell["pnl_none"].show(!isTaken);
    if (place.kind == Place::OfHero) return drawOwn(cell, Hero{place.row});
    if (place.kind == Place::OfGuard) return drawGuard(cell, place.row);
    const bool isLocked = place.kind == Place::Locked;
    cell["img_add"].picture(isLocked ? "look/lock.png" : "look/plus.png");
    cell["lbl_none"].text(isLocked ? tr("城墙{1}级", {place.level}) : tr("点击招募")).color(isLocked ? kDark : kDim);
    cell.onTap([this, isLocked] {
      if (!isLocked) recruit();
    });
  }

  void drawSoldiers(const Widget& cell, int64_t soldiers, int64_t most, const char* mark) const {
    cell["pb"].percent(percentOf(soldiers, most, 100));
    layouts::setStyle(*cell["pb"].node(), soldiers < most ? "bar-red" : "bar-green");
    cell["img_state"].show(mark);
    if (mark) cell["img_state"].picture(mark);
  }

  void drawOwn(const Widget& cell, const Hero& hero) {
    const int64_t soldiers = WallTroop{hero.row}.soldiers();
    drawHero(cell, faceOf(hero), {.grey = soldiers < hero.maxSoldiers()});
    drawSoldiers(cell, soldiers, hero.maxSoldiers(), soldiers < hero.maxSoldiers() ? kCure : nullptr);
    cell["img_hero"].show();
    setDrillGroundHeroUILogo(cell, hero.row);
    cell.onTap([this, id = hero.id()] { refill(shown, HeroOperate::getHeroByHid(id)); });
  }

  void drawGuard(const Widget& cell, const Json& guard) {
    const Hero who{guard};
    HeroFace face = faceOfMonster(who.id());
    face.level = who.level();
    face.quality = who.quality();
    drawHero(cell, face);
    drawSoldiers(cell, guard["blood"].whole(), who.maxSoldiers(), isHurt(guard) ? kCure : canLearn(guard) ? kTrain : nullptr);
    cell["img_hero"].hide();
    cell["img_drillGround"].hide();
    seats[guard["seat"].whole()] = cell;
    cell.onTap([this, guard] {
      if (isHurt(guard)) return cure(guard["seat"].whole());
      if (canLearn(guard)) train(guard["seat"].whole());
    });
  }

  void cure(int64_t seat) { improve(seat, "cureWallHeros", Wall::cureCost(), "消耗{1}银币补满该城防军兵力", "修复成功"); }
  void train(int64_t seat) { improve(seat, "trainingWallHero", Wall::trainingCost(), "消耗{1}元宝训练该城防军,提升其实力!", "训练成功"); }
  void improve(int64_t seat, const char* command, const Items& cost, const char* question, const char* done) {
    const Item price = cost.empty() ? Item{SILVER, 0} : cost.front();
    spend(shown,
          {.cost = cost, .question = {.text = runs(question, {}, {price.count}), .skip = &skip}, .source = wish(price.id, WAY_TYPE::ADD_SOLDIER)},
          Request(command, seat).store(spent(cost)).store(Wall::takeGuards), [this, seat, done](const Reply&) {
            tell(Tell::Toast, runs(done));
            celebrate(seat);
            SoundPlayer::play(SoundType::LV_UP);
          });
  }
  void celebrate(int64_t seat) {
    refresh();
    if (const auto cell = seats.find(seat); cell != seats.end()) playOnce(shown, cell->second, "general_upgrade");
  }

  void recruit() {
    constexpr int64_t kSecondsForGold = 120;
    const int64_t wait = Wall::wait();
    if (wait <= 0) return employ(newest());
    const Items price = gold((wait + kSecondsForGold - 1) / kSecondsForGold);
    const auto clear = [this, price] {
      if (Wall::wait() > 0)
        endWait(price);
      else
        employ(newest());
    };
    if (skipWait.flag()) return clear();
    skipWait.set(skip.flag());
    const Runs text = runs("消耗{1}元宝,可立即清除招募CD", {}, {price.front().count});
    yesno(shown, {.text = text, .choice = &skipWait}, clear, {}, [this] { skipWait.forget(); });
  }
  void endWait(const Items& price) {
    const auto goOn = [newest = newest()](const Reply&) {
      Wall::endWait();
      tell(Tell::Toast, runs("清除成功,主公可以招募新的守城武将!"));
      if (Wall::guards().size() < Wall::places()) employ(newest);
    };
    spend(shown, {.cost = price, .source = wish(GOLD, WAY_TYPE::DEFAULT)}, Request("clearWallCD").wait(Wait::Box).store(spentOf(GOLD, 2)).store(goOn),
          [this](const Reply&) { drawAct(); });
  }
  static void employ(const Fn& employed) {
    ask(session(), Request("employWallHero").wait(Wait::Box).once().store(Wall::take), [employed](const Reply&) {
      tell(Tell::Toast, runs("一位城防军将士加入驻防"));
      employed();
    });
  }
  Fn newest() {                                            // who has just come
    return shown.guard([this] {
      if (const Json last = Wall::guards().el(static_cast<int>(Wall::guards().size()))) celebrate(last["seat"].whole());
    });
  }

  static constexpr Color kLetters = DarkWindowTxtColor::CUSTOM_YELLOW, kNumber{132, 190, 132}, kDim{165, 146, 99}, kDark{136, 117, 92};
  static constexpr const char *kCure = "look/mark-cure.png", *kTrain = "look/mark-train.png";
  std::map<int64_t, Widget> seats{};                       // the cells of the guards
  Memo skip{shown}, skipWait{shown};                       // the questions about guards, and that about the time
};
const DialogEntry<DefenseModNext> entry{"DefenseModNext", {.layout = "ModWall", .title = "城墙{1}级", .help = HelpID::WALL, .full = true}};

}  // namespace
