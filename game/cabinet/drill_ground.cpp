// The drill ground: heroes who have a seat there learn more from every fight.
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/rows.h"
#include "game/heroes/hero_cells.h"
#include "game/heroes/hero_face.h"
#include "game/heroes/hero_order.h"
#include "game/heroes/hero_types.h"
#include "game/items/items.h"
#include "game/items/spend.h"
#include "game/player/getters.h"
#include "game/player/hero_operate.h"
#include "game/player/player_events.h"
#include "game/player/portraits.h"
#include "game/player/records.h"
#include "game/ui/effects.h"
#include "game/ui/help_id.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

struct Seat {                                              // free without a hero; the last one may still have to be built
  Json row{};
  bool isBuilt = true;
  // The seat's hero, read from "hero_info" at each call; draw() tests the result as a bool, where
  // false means the seat has none.
  Hero hero() const { return {row["hero_info"]}; }
};

class DrillGround : public Dialog {
 public:
  DrillGround() {
    // The layout "CabinetHeroModNext" is shared with the dialog of the two hero offices, so their
    // list and exchange button are hidden and the parts for the drill ground shown instead.
    for (const char* part : {"pnl_list", "btn_exchange"}) ui[part].hide();
    for (const char* part : {"list", "lbl_ground_desc"}) ui[part].show();
    ui["img_scene"].picture("court/drill.png");
    ui["lbl_ground_desc"].text(tr("校场中的武将通过副本,国战,城战,流寇,采集途径获得武将经验会提升"));
    ui["lbl_hero_tip"].text(tr("品质越高的武将获得的提升越多"));
  }
  // Replaces the seats once the reply is in; until then the old ones stay on screen. It is public
  // because showAnew() calls it after a seat was built or filled.
  void fetch() {
    ask(shown, openly(InfoType::DRILLGROUND_HERO).wait(Wait::Block), [this](const Reply& reply) {
      seats.clear();
      for (const Json& seat : reply.el(2)["data"]) seats.push_back({seat});
      // While there are fewer seats than the configured count, the row "next" is added as an
      // unbuilt one. With a count of 6, four built seats give five cells; six built seats give six
      // and nothing to expand.
      if (std::ssize(seats) < ConfigData::getDrillGroundItemCnt()) seats.push_back({reply.el(2)["next"], false});
      refresh();
    });
  }

 private:
  void open(const Args&) override {
    refresh();
    fetch();
  }

  void refresh() override { fillList(ui["list"], "drill_seat", seats, draw); }

  // Puts a cell into one of three states: a built seat with a hero, a built seat without one,
  // whose plus pulses, or a seat still to be built. The first is decided by the hero alone, so the
  // row of an unbuilt seat must carry none.
  static void draw(const Widget& cell, const Seat& seat) {
    const Hero hero = seat.hero();
    // The taps keep a copy of the seat, since fetch() clears the vector that the reference points
    // into and a tap may come later.
    const Fn choose = [seat] { openDialog("DrillGround_HeroReplace", seat.row); };
    cell["pnl_drillGround"].show(static_cast<bool>(hero.row));
    cell["bg_lock"].show(seat.isBuilt && !hero);
    cell["pnl_drillGroundExpand"].show(!seat.isBuilt);
    pulse(cell["plus"], seat.isBuilt && !hero);
    cell["btn_expand"].onTap([seat] { openDialog("DrillGround_Expand", seat.row); });
    cell["btn_add_soldier"].onTap(choose);
    cell["bg_lock"].onTap(choose);
    // All below reads the hero; the states without one are complete here.
    if (!hero) return;
    drawHero(cell["portrait"], faceOf(hero));
    setMightIconByHeroType(cell["portrait"], hero.row);
    cell["plate"].picture(fmt::format("look/plate-{}.png", hero.quality()));
    cell["name"].text(tr("Lv.{1} {2}", {hero.level(), ConfigData::getHeroName(hero.id())})).color(QUA_CLR[hero.quality()]);
    // The rate is kept in hundredths of a percent: 1250 gives 12.5.
    cell["lbl_rate"].text(tr("{1}%", {seat.row["add_rate"].real() / 100}));
    cell["pnl_drillGround"].onTap([hero] { openDialog("HeroDetail", hero.row, Json(), HERO_OPEN_TYPE::HERO_STORE); });
  }

  std::vector<Seat> seats;
};
const DialogEntry<DrillGround> ground{"DrillGround", {.layout = "CabinetHeroModNext", .title = "校场", .help = HelpID::COUNSELLOR, .full = true}};

// Asks the server again rather than patching the seats here, and does nothing while the drill
// ground is not shown.
void showAnew() {
  if (DrillGround* const shown = ground.shown()) shown->fetch();
}

class DrillGroundExpand : public Dialog {
 public:
  DrillGroundExpand() {
    ui["btn_no"].onTap([this] { close(); });
    ui["btn_yes"].onTap([this] { build(); });
  }

 private:
  void open(const Args& given) override {                  // the next seat
    next = given.el(1);
    using namespace LightWindowTxtColor;
    // The row describes the seat to be built, so the seats owned now are one fewer than its id: id
    // 3 writes 2 as the present number and 2 with +1 as the one afterwards.
    const int64_t before = next["id"].whole() - 1;
    write(ui["pnl_now"], runs("当前栏位：|{1}", {CUSTOM, BLUE}, {before}, 26), kCentred);
    write(ui["pnl_after"], runs("扩建后：|{1}|+1", {CUSTOM, BLUE, GREEN}, {before}, 26), kCentred);
    ui["lbl_gold"].text(countText(next["open_gold"].whole()));
  }

  // Pays the price from the row that open() received. The dialog closes and the ground is fetched
  // again in the reply handler, so a request still under way changes nothing on screen.
  void build() {
    spend(shown, {.cost = gold(next["open_gold"].whole()), .shortage = Shortage::Server}, Request("addMilitaryGroundSeat").store(spentOf(GOLD, 2)),
          [this](const Reply&) {
            close();
            showAnew();
            tell(Tell::Toast, runs("扩建成功"));
          });
  }

  Json next;
};
const DialogEntry<DrillGroundExpand> expand{"DrillGround_Expand",
                                            {.layout = "DrillGround_expand", .sample = {Json::map({{"id", 3}, {"open_gold", 500}})}}};

class DrillGroundHeroes : public Dialog {
 public:
  // Both helpers redraw through refresh(), the one place where the grid is filled.
  DrillGroundHeroes() : order(shown, ui["btn_sort"], [this] { refresh(); }), cells(ui["btn_inc"], [this] { refresh(); }) {
    for (const char* part : {"btn_visit", "pnl_power"}) ui[part].hide();
    ui["lbl_visit"].text(tr("校场武将获得的经验会提升"));
  }

 private:
  void open(const Args& given) override {                  // the seat
    seat = given.el(1)["id"].whole();
    refreshOn({EventName::HERO_CHANGED});
    refresh();
  }

  // Lists the heroes of the army, the treasury and the wall first, then the free ones; the chosen
  // order sorts just these last. Heroes who already have a seat are left out, whatever their duty.
  // With army 1 and 2, free 3 and 4, and hero 2 seated, the grid holds 1, then 3 and 4 as sorted.
  void refresh() override {
    const Json sitting = Uinfo::getInfoFromLocal(InfoType::DRILLGROUND_HERO);
    std::vector<int> heroes;
    for (const Duty duty : {Duty::Army, Duty::Resource, Duty::Wall, Duty::Free}) {
      const std::vector<int> serving = HeroOperate::ids(duty);
      std::ranges::copy_if(duty == Duty::Free ? order.sorted(serving) : serving, std::back_inserter(heroes),
                           [&](int hero) { return !rows::find(sitting, Hero::kId, hero); });
    }
    constexpr int kColumns = 4;
    fillGrid(ui["list"], "hero_store_item", heroes,
             [this](const Widget& cell, int hero) {
               cells.draw(cell, HeroOperate::getHeroByHid(hero));
               cell.onTap([this, hero] { train(hero); });
             },
             {.columns = kColumns});
  }

  // Sends the seat id kept by open() with the tapped hero, and fetches the ground anew after the
  // reply so that the seat shows him.
  void train(int hero) {
    ask(shown, Request("setMilitaryGroundHero", seat, hero).once(), [this](const Reply&) {
      close();
      showAnew();
      tell(Tell::Toast, runs("替换成功"));
    });
  }

  int64_t seat = 0;
  HeroOrder order;
  HeroCells cells;
};
const DialogEntry<DrillGroundHeroes> replace{"DrillGround_HeroReplace",
                                             {.layout = "HeroStore2", .title = "武将替换", .full = true, .sample = {Json::map({{"id", 2}})}}};

}  // namespace
