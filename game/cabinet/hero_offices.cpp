// The two offices of the cabinet in which heroes serve: who they are, and whom the player sends there.
#include "game/config/ids.h"
#include "game/config/spot.h"
#include "game/core/server_time.h"
#include "game/heroes/hero_card.h"
#include "game/heroes/hero_cells.h"
#include "game/heroes/hero_order.h"
#include "game/heroes/hero_types.h"
#include "game/items/items.h"
#include "game/player/bonuses.h"
#include "game/player/hero_operate.h"
#include "game/player/lord.h"
#include "game/player/office_levels.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"
#include "game/ui/actions.h"
#include "game/ui/help_id.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/ui/runs.h"

namespace {

// Taken from the treasury's table, but it holds for both offices: the member "levels" refers to an
// array of exactly this size, so a guard table of another length would not compile.
constexpr int kPlaces = static_cast<int>(kTreasuryLevels.size());

// All in which the two offices differ. The dialogs below keep a pointer to one of these and read
// their texts, widget names, levels and info list from it.
struct HeroOffice {
  Duty duty;
  const char *title, *scene, *panel, *label, *text, *tip, *heroes, *purpose;
  const std::array<int, kPlaces>& levels;                  // of the player, that open its places
  InfoType::Id list;
  int chosenFor;                                           // what a hero's screen is opened for, from the choice
};
constexpr HeroOffice kTreasury{Duty::Resource,
                               "财赋署",
                               "court/treasury.png",
                               "img_res",
                               "lbl_res_desc",
                               "财赋署的武将可代替上阵武将在世界进行资源采集\n\n但最多同时只能有4名武将采集资源",
                               "部署上的武将将会在采集界面显示",
                               "财赋署武将",
                               "财赋署武将可进行资源采集",
                               kTreasuryLevels,
                               InfoType::RES_HERO,
                               HERO_OPEN_TYPE::RES_HERO_STORE};
constexpr HeroOffice kGuards{Duty::Wall,
                             "御林卫",
                             "court/guards.png",
                             "img_defend",
                             "lbl_defend_desc",
                             "御林卫的武将满兵力状态可援助守城\n\n武将损兵后会自动消耗粮食进行兵力补充",
                             "部署上的武将将会在城墙界面显示",
                             "御林卫武将",
                             "御林卫武将满兵力可援助守城",
                             kGuardLevels,
                             InfoType::DEFEND_HERO,
                             HERO_OPEN_TYPE::DEFEND_HERO_STORE};
// Every duty but Wall leads to the treasury, Army and Free included. The result refers to a
// constant that lives as long as the program, so the dialogs may keep its address.
const HeroOffice& officeOf(const Json& duty) { return duty.as<Duty>() == Duty::Wall ? kGuards : kTreasury; }

bool livesAtTheRim() {                                     // where nobody can gather
  // The areas are taken as a grid five wide, numbered from 0: area / 5 is the row and area % 5 the
  // column, and a remainder of 0 by 4 picks out 0 and 4, the outer ones. Area 7 is row 1, column
  // 2, so inside; area 9 is row 1, column 4, so at the rim.
  const int area = Spot::of(Uinfo::getCastleId()).area();
  return area / 5 % 4 == 0 || area % 5 % 4 == 0;
}

// The two texts take the same values, the rate as {1} and the time left as {2}; they differ in the
// spacing between them, for one buff alone or for two together.
struct HeroBuff {
  int type;
  const char *row, *panel, *alone, *withOther;
};
constexpr HeroBuff kBuffs[] = {{USER_BUFF_TYPE::HERO_ATK_ADD, "buff_atk", "pnl_buff_atk", "武将攻击增加：|{1}%|    剩余有效时间：|{2}",
                                "武将攻击增加：|{1}%|      剩余有效时间：|{2}"},
                               {USER_BUFF_TYPE::HERO_DEF_ADD, "buff_def", "pnl_buff_def", "武将防御增加：|{1}%|    剩余有效时间：|{2}",
                                "武将防御增加：|{1}%|      剩余有效时间：|{2}"}};

class CabinetHeroes : public Dialog {
 public:
  CabinetHeroes() {
    ui.picture("look/wood-plain.png");                     // the places cover its foot
    // The office is read at the tap, not here, because open() may set another one after
    // construction.
    ui["btn_exchange"].onTap([this] { openDialog("CabinetHeroStore", office->duty); });
  }

 private:
  // The office has to be set first, as the cards, the title and refresh() all depend on it. The
  // cards are made anew at each opening, since each is built for one duty. What is known locally
  // is drawn before the office's list is fetched again.
  void open(const Args& given) override {                  // the duty of its heroes
    office = &officeOf(given.el(1));
    cards.clear();
    for (int place = 1; place <= kPlaces; ++place) {
      const Widget card = ui[fmt::format("hero_{}", place)];
      cards.push_back(std::make_unique<HeroCard>(shown, card, office->duty, [this] { close(); }));
      card["soldiers"].percent(0);                         // they fill up
    }
    title({tr(office->title)});
    ui["img_scene"].picture(office->scene);
    ui[office->label].text(tr(office->text));
    ui["lbl_hero_tip"].text(tr(office->duty == Duty::Resource && livesAtTheRim() ? "进入州城才可采集资源" : office->tip));
    refreshOn({EventName::HERO_CHANGED, EventName::INFO_CHANGED});
    refresh();
    refetch(shown, {office->list});
    Actions::listFadeInItem(ui["pnl_list"]);
  }

  // Fills the places from the left: heroes first, then open places up to the slots the player has,
  // then locked ones with the level that opens them. With two heroes and three slots, places 1 and
  // 2 show heroes, 3 is open and 4 onwards are locked. It needs the cards that open() makes, one
  // for each place.
  void refresh() override {
    const std::vector<int> heroes = HeroOperate::ids(office->duty);
    for (int place = 1; place <= kPlaces; ++place) {
      HeroCard& card = *cards[static_cast<size_t>(place - 1)];
      // Asked before the slots, so a hero who serves is shown even if his place lies beyond them.
      if (place <= std::ssize(heroes))
        card.show(HeroOperate::getHeroByHid(heroes[static_cast<size_t>(place - 1)]));
      else if (place <= HeroOperate::slots(office->duty))
        card.showOpen();
      else
        card.showLocked(tr("主公{1}级开启", {office->levels[static_cast<size_t>(place - 1)]}));
    }
    ui["lbl_defend_food"].text(tr("粮食：{1}", {countText(getItemNum(FOOD))}));
    drawBuffs();
  }

  void drawBuffs() const {                                 // while he has any, they stand in place of what the office does
    using namespace DarkWindowTxtColor;
    const auto count = std::ranges::count_if(kBuffs, [](const HeroBuff& buff) { return Uinfo::getUserBuff(buff.type) > 0; });
    ui["img_buff"].show(count > 0);
    // Both panels are set because the two offices share one layout; the other office's panel has
    // to be hidden too. Comparing addresses works since officeOf() returns these same two
    // constants.
    for (const HeroOffice* each : {&kTreasury, &kGuards}) ui[each->panel].show(count == 0 && each == office);
    for (const HeroBuff& buff : kBuffs) {
      // Hundredths of a percent again: 1500 is shown as 15.
      const double rate = static_cast<double>(Uinfo::getUserBuff(buff.type)) / 100;
      // An end that has already passed counts as no time left instead of a negative one.
      const int64_t left = std::max<int64_t>(0, Uinfo::getUserBuffEndTime(buff.type) - getSvcTime());
      ui[buff.row].show(rate > 0);
      write(ui[buff.panel], runs(count > 1 ? buff.withOther : buff.alone, {CUSTOM, GREEN, CUSTOM, GREEN}, {rate, timeText(left)}, 22), kLeft);
    }
  }

  // Points at an office from the start, so it is not null even before open().
  const HeroOffice* office = &kTreasury;
  std::vector<std::unique_ptr<HeroCard>> cards;
};
const DialogEntry<CabinetHeroes> heroes{
    "CabinetHeroModNext", {.layout = "CabinetHeroModNext", .title = "{1}", .help = HelpID::COUNSELLOR, .full = true, .sample = {Duty::Resource}}};

class CabinetHeroStore : public Dialog {
 public:
  CabinetHeroStore() : order(shown, ui["btn_sort"], [this] { refresh(); }), cells(ui["btn_inc"], [this] { refresh(); }) {}

 private:
  void open(const Args& given) override {                  // the duty to choose for
    office = &officeOf(given.el(1));
    ui["img_scene"].picture(office->scene);
    ui["txt_title"].text(tr(office->heroes));
    ui["lbl_hero_tip"].text(tr(office->purpose));
    refreshOn({EventName::HERO_CHANGED, EventName::INFO_CHANGED});
    refresh();
  }

  // Draws two grids: above, the places of the office with those who serve there; below, the free
  // heroes in the chosen order.
  void refresh() override {
    std::vector<int> places = HeroOperate::ids(office->duty);
    // Pads the list with zeros up to the number of places, so hero 0 stands for an empty one: with
    // four places, 12 and 7 become 12, 7, 0, 0. A longer list would be cut.
    places.resize(kPlaces);
    fillGrid(ui["scvList_hero_up"], "hero_store_item", places, [this](const Widget& cell, int hero, int place) {
      if (hero)
        draw(cell, hero);
      else
        HeroCells::drawEmpty(cell, place <= HeroOperate::slots(office->duty));
    });
    fillGrid(ui["pnl_hero_down"], "hero_store_item", order.sorted(HeroOperate::ids(Duty::Free)),
             [this](const Widget& cell, int hero) { draw(cell, hero); });
  }

  // Serves both grids, so a tap opens the same screen for a serving hero and a free one; the value
  // from the office tells that screen what the choice is for.
  void draw(const Widget& cell, int hero) const {
    cells.draw(cell, HeroOperate::getHeroByHid(hero));
    cell["duty"].hide();                                   // all above serve here
    cell.onTap([this, hero] {
      HeroCells::see(hero);
      // The hero's row is looked up at the tap, so the screen gets his present state and not the
      // one from when the cell was drawn.
      openDialog("HeroDetail", HeroOperate::getHeroByHid(hero).row, Json(), office->chosenFor);
    });
  }

  const HeroOffice* office = &kTreasury;
  HeroOrder order;
  HeroCells cells;
};
const DialogEntry<CabinetHeroStore> store{
    "CabinetHeroStore", {.layout = "CabinetHeroStore", .title = "武将替换", .help = HelpID::COUNSELLOR, .full = true, .sample = {Duty::Wall}}};

}  // namespace
