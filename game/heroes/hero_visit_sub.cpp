// The board of one kind of visit, where a light runs to what a visit has brought, and the prizes of ten visits.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/amount.h"
#include "game/heroes/hero_face.h"
#include "game/heroes/prize_board.h"
#include "game/heroes/visit_board.h"
#include "game/heroes/visits.h"
#include "game/player/hero_growth.h"
#include "game/player/hero_operate.h"
#include "game/player/records.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"

namespace {

constexpr int kTen = 10;

void drawButton(const Widget& ui, const char* name, bool on, const std::string& picture, int64_t price) {
  const Widget button = ui[name].show(on);
  button["cost"].show(price > 0);
  button["coin"].picture(picture);
  button["price"].text(std::to_string(price));
}
void drawPills(const Widget& panel, bool on, const VisitKind& kind, int count) {
  constexpr Color kInk = DarkWindowTxtColor::CUSTOM, kGreen = DarkWindowTxtColor::GREEN;
  panel.show(on);
  write(panel,
        runs("消耗|{1}|个{2}，当前有|{3}|个", {kInk, kGreen, kInk, kGreen, kInk},
             {count, ConfigData::getItemName(kind.price.pill), getItemNum(kind.price.pill)}, 20),
        kCentred);
}

// The ways to visit now: free ones first, then by pills, then for gold. again: only those for ten more.
void drawWays(const Widget& ui, const VisitKind& kind, bool again) {
  const int64_t pills = getItemNum(kind.price.pill);
  const bool isFree = kind.isFree() && !again, byPills = !isFree && pills >= (again ? kTen : 1), forGold = !isFree && !byPills;
  const std::string coin = "look/coin.png", pill = getItemPath(kind.price.pill);
  drawButton(ui, "btn_free", isFree, coin, 0);
  drawButton(ui, "btn_pill", byPills && !again, pill, 1);
  drawButton(ui, "btn_pill10", byPills && pills >= kTen, pill, kTen);
  drawButton(ui, "btn_one", forGold && !again, coin, kind.price.one);
  drawButton(ui, "btn_ten", forGold, coin, kind.price.ten);
  ui["pnl_pills"].show(byPills);
  drawPills(ui["txt_pill"], byPills && !again, kind, 1);
  drawPills(ui["txt_pill10"], byPills && pills >= kTen, kind, kTen);
}

class HeroVisitSub : public Dialog {
 public:
  HeroVisitSub() {
    const struct {
      const char* button;
      VisitPay pay;
      int count;
    } kWays[] = {{"btn_free", VisitPay::Free, 1},
                 {"btn_pill", VisitPay::Pills, 1},
                 {"btn_pill10", VisitPay::Pills, kTen},
                 {"btn_one", VisitPay::Gold, 1},
                 {"btn_ten", VisitPay::Gold, kTen}};
    for (const auto& way : kWays)
      ui[way.button].onTap([this, way] { visitHeroes(shown, *kind, way.pay, way.count, [this](const Items& prizes) { present(prizes); }); });
  }

 private:
  void open(const Args& given) override {
    kind = &visitKind(given.el(1).as<int>());
    board = VisitBoard(kind->id);
    title({tr(kind->hero)});
    ui["light"].hide();
    shown.on(EventName::HERO_VISITS_CHANGED, [this](const Json&) { drawVisits(); });
    drawTop();
    refresh();
  }

  void drawTop() const {
    const int best = board.best();
    const Hero hero{ConfigData::row("hero", best)};
    const bool isDivine = kind->id == kDivineHeroes;
    ui["figure"].picture(getHeroHeadPath(hero.picture(), 2));
    ui["aura"].color(QUA_CLR[hero.quality()]);
    ui["name"].text(ConfigData::getHeroName(best)).color(Colors::hero(hero.quality()));
    constexpr Color kInk = DarkWindowTxtColor::CUSTOM;
    write(ui["pnl_info"],
          runs(isDivine ? "寻访得将令，并可额外获赠|将令|或|神将|(基础资质{1})" : "寻访得将令，并可额外获赠|将令|或|良将|(基础资质{1})",
               {kInk, DarkWindowTxtColor::BLUE, kInk, isDivine ? DarkWindowTxtColor::GREEN : DarkWindowTxtColor::GOLD, kInk},
               {ConfigData::getHeroInitInc(best).base}, 24));
  }

  void refresh() override {
    for (const auto& [cell, item] : board.items()) drawPrize(prizeCell(ui, cell), item, item.quality);
    for (const auto& [cell, hero] : board.heroes()) {
      const Widget place = prizeCell(ui, cell);
      const HeroFace face = faceOfMonster(hero);
      drawHero(place, face);
      place["name"].text(face.name).color(Colors::hero(face.quality));
      place["own"].show(static_cast<bool>(HeroOperate::getHeroByHid(hero)));
      place.onTap([id = face.id] { openDialog("HeroTip", id); });
    }
    drawVisits();
  }

  void drawVisits() const {
    const int64_t left = board.untilSure(kind->record().visits()), round = board.round();
    ui["lbl_left"].text(tr(kind->id == kDivineHeroes ? "再寻访{1}次必遇神将" : "再寻访{1}次必遇良将", {left}));
    ui["way"].percent(percentOf(round - left, round));
    drawWays(ui, *kind, false);
  }

  void present(const Items& prizes) {
    if (prizes.size() == 1) return light(prizes.front());
    refresh();
    if (!prizes.empty()) openDialog("HeroVisitMulti", kind->id, rewardList(prizes));
  }
  void light(const Item& prize) {
    lightPrize(shown, ui, board.cellOf(prize), [this, prize] {
      refresh();
      shown.after(0.1, [prize] { meet(prize); });
    });
  }
  static void meet(const Item& prize) {
    const Json bought = Uinfo::getInfoFromLocal(InfoType::FIXED_INCOME);
    if (const int hero = heroOf(prize))
      return openDialog("GetNewHero", hero, prize.id == HERO_CARD ? Json() : Json(prize.count), Json(), "top", bought);
    openDialog("when_getNewToys", rewardList({prize}), Json(), Json(), "top", bought);
  }

  const VisitKind* kind = &visitKind(kGoodHeroes);
  VisitBoard board{kGoodHeroes};
};
const DialogEntry<HeroVisitSub> entry{"HeroVisitSub",
                                      {.layout = "HeroVisitSub", .title = "{1}寻访", .help = HelpID::HEROSTORE, .sample = {kDivineHeroes}}};

class HeroVisitMulti : public Dialog {
 public:
  HeroVisitMulti() {
    ui["btn_pill10"].onTap([this] { again(VisitPay::Pills); });
    ui["btn_ten"].onTap([this] { again(VisitPay::Gold); });
  }

 private:
  void open(const Args& given) override {
    kind = &visitKind(given.el(1).as<int>());
    title({tr(kind->hero)});
    const Items bought = getRewardTable(Uinfo::getInfoFromLocal(InfoType::FIXED_INCOME)["heroVisit_ten"]);
    ui["lbl_head"].text(bought.empty() ? "" : tr("得到{1}*{2}，获赠：", {getItemInfo(bought.front()).name, bought.front().count}));
    reveal(getRewardTable(given.el(2)));
  }
  void closed() override { revealing.end(); }

  void again(VisitPay pay) {
    visitHeroes(shown, *kind, pay, kTen, [this](const Items& prizes) { reveal(prizes); });
  }
  void reveal(const Items& prizes) {
    std::vector<Prize> all;
    for (const Item& prize : prizes) all.push_back({.draw = [prize](const Widget& cell) { draw(cell, prize); }, .meet = windowOf(prize)});
    revealing.end();
    revealPrizes(revealing, ui["prizes"], all);
    drawWays(ui, *kind, true);
  }

  static void draw(const Widget& cell, const Item& prize) {
    const int hero = heroOf(prize);
    const ItemView view = getItemInfo(prize);
    const HeroFace face = hero ? faceOfMonster(hero) : HeroFace{.quality = view.quality, .portrait = view.picture};
    drawHero(cell, face);
    cell["seal"].show(hero != 0);
    cell["name"].text(prize.id == HERO_CARD ? face.name : amountText(view.name, prize.count)).color(Colors::hero(face.quality));
  }
  static std::function<void(Fn)> windowOf(const Item& prize) {
    const int hero = heroOf(prize);
    if (!hero) return {};
    return [hero, orders = prize.id == HERO_CARD ? Json() : Json(prize.count)](const Fn& closed) { openDialog("GetNewHero", hero, orders, closed); };
  }

  const VisitKind* kind = &visitKind(kGoodHeroes);
  Scope revealing;
};
const DialogEntry<HeroVisitMulti> results{"HeroVisitMulti",
                                          {.layout = "HeroVisit_multi",
                                           .title = "{1}寻访",
                                           .help = HelpID::HEROSTORE,
                                           .sample = {kGoodHeroes, "11017|3,13001|5,11020|2,11017|1,4001|2,14007|1"}}};

}  // namespace
