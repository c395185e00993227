// The player's heroes in the capital war: their soldiers, their next fight, and help or an assault for gold.
#include "game/core/server_time.h"
#include "game/heroes/hero_face.h"
#include "game/player/hero_operate.h"
#include "game/player/lord.h"
#include "game/ui/colors.h"
#include "game/ui/countdown.h"
#include "game/ui/managers.h"
#include "game/ui/question.h"
#include "game/wars/war_orders.h"
#include "game/world/capital.h"

namespace {

// The layout cells are hero_1 to hero_4; a fifth hero in the list would not be drawn.
constexpr size_t kPlaces = 4;

// What is said of him, and what he can be told.
struct View {
  const char* status = "";
  bool fightsSoon = false, canCharge = false, canBeRescued = false;
};
// The word comes from the status alone, the three flags from the clock and the soldiers as well.
// While he fights soon, he can neither charge nor be rescued; after that the soldiers decide, so
// never both. With the next fight 5 seconds ahead and 300 soldiers there is no button; once it has
// passed, he may charge, or with 0 soldiers be rescued. A beaten hero skips the wait.
View viewOf(const WarHero& hero, int64_t now) {
  enum Status : int { Beaten = 2, Charges = 4, FightsAgain = 10 };
  const int status = hero.status();
  View view{.status = status == Beaten ? "战败" : status == FightsAgain ? "再战" : status == Charges ? "突击" : "等待"};
  view.fightsSoon = status != Beaten && hero.nextFight() >= now;
  view.canCharge = !view.fightsSoon && hero.soldiers() > 0;
  view.canBeRescued = !view.fightsSoon && hero.soldiers() <= 0;
  return view;
}

class OwnHeroes : public Dialog {
 public:
  OwnHeroes() {
    for (const char* part : {"btn_close", "cpt_war_my_hero"}) ui[part].onTap([this] { close(); });
  }

 private:
  void open(const Args&) override {
    refreshOn({EventName::CAPITAL_WAR_CHANGED});
    // The news comes for other phases as well; the dialog goes only once the phase is no longer
    // War.
    shown.on(EventName::CPT_WAR_RFSH_D, [this](const Json&) {
      if (Capital::phase() != Capital::Phase::War) close();
    });
    // The countdown and both buttons depend on the clock, so they are drawn again each second even
    // when no event comes.
    shown.every(1, [this] { refresh(); });
    refresh();
  }

  void refresh() override {
    const std::vector<WarHero>& heroes = CapitalWar::heroes();
    for (size_t place = 0; place < kPlaces; ++place) {
      const Widget cell = ui[fmt::format("hero_{}", place + 1)];
      const bool isTaken = place < heroes.size();
      cell["pnl_have"].show(isTaken);
      cell["pnl_join"].show(!isTaken).onTap(join);
      if (isTaken) draw(cell, heroes[place]);
    }
  }

  void draw(const Widget& cell, const WarHero& hero) {
    const HeroFace face = faceOf(HeroOperate::getHeroByHid(hero.id()));
    const View view = viewOf(hero, getSvcTime());
    drawHero(cell["portrait"], face);
    cell["name"].text(tr("Lv.{1} {2}", {face.level, face.name})).color(DarkWindowTxtColorByQua[face.quality]);
    cell["blood"].text(fmt::format("x{}", hero.soldiers()));
    cell["status"].text(view.fightsSoon ? timeText(hero.nextFight() - getSvcTime(), TimeText::ShortClock) : tr(view.status));
    // The hero is captured by value: the tap comes later, when the list that CapitalWar keeps may
    // have changed.
    cell["btn_charge"].show(view.canCharge).onTap([this, hero] { charge(shown, hero); });
    cell["btn_rescue"].show(view.canBeRescued).onTap([this, hero] {
      rescue(shown, hero, "您的武将已败退，是否耗费{2}元宝立刻从主城输送兵力，使其恢复再战之力。");
    });
  }

  // Serves each free place alike, as it needs no hero. Whether the player's state holds the
  // capital decides only the words and colour of the toast; the heroes are sent by the same call.
  // Without a row for the capital nothing happens.
  static void join() {
    if (!Capital::land().row) return;
    const bool defends = Capital::holder() == Uinfo::getUState();
    tell(Tell::Toast, runs(defends ? "加入防守" : "加入进攻", {defends ? Colors::GOLD : Colors::RED}));
    Capital::sendHeroes();
  }
};
const DialogEntry<OwnHeroes> entry{"CptMngMyHero", {.layout = "cpt_war_my_hero"}};

}  // namespace
