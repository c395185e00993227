// The heroes on duty with their soldiers, what the city has left for them, and whether the server fills them up by itself.
#include "engine/animation.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/pictures.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/core/time_text.h"
#include "game/heroes/duty.h"
#include "game/heroes/hero_card.h"
#include "game/heroes/washes.h"
#include "game/net/ask.h"
#include "game/player/bonuses.h"
#include "game/player/hero_operate.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"
#include "game/player/soldier_operate.h"
#include "game/ui/actions.h"
#include "game/ui/effects.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"

namespace {

constexpr int kPlaces = UinfoInterface::REAL_MAX_HERO_NUM;

struct Buff {
  const char *button, *text;
  int type;
};
constexpr Buff kBuffs[] = {{"btn_attack", "武将攻击力增加：{1}%", USER_BUFF_TYPE::HERO_ATK_ADD},
                           {"btn_defence", "武将防御力增加：{1}%", USER_BUFF_TYPE::HERO_DEF_ADD}};

struct Troop {
  const char *panel, *soldier;
  int type;
};
constexpr Troop kTroops[] = {{"soldiers_1", "changqiangbing", SoldierType::FOOT},
                             {"soldiers_2", "gongjianbing", SoldierType::ARCHER},
                             {"soldiers_3", "qibing", SoldierType::RIDER}};

std::string whatOpens(int place) {
  const Tech tech = techForPlace(place);
  return tech ? tr("研究科技：{1}", {tr(tech.name())}) : "-";
}

class HeroModNext : public Dialog {
 public:
  HeroModNext() {
    for (int place = 1; place <= kPlaces; ++place)
      cards.push_back(std::make_unique<HeroCard>(shown, ui[fmt::format("hero_{}", place)], Duty::Army, [this] { close(); }));
    for (const Troop& troop : kTroops) {
      const AnimationPtr figure = Animation::of(troop.soldier);
      figure->setAnchor({0.5f, 0.1f});                     // his feet
      ui[troop.panel]["figure"].add(figure);
      figures.push_back(figure);
    }
    for (const Buff& buff : kBuffs)
      ui[buff.button].onTap([&buff] { tell(Tell::Toast, runs(buff.text, {}, {static_cast<double>(Uinfo::getUserBuff(buff.type)) / 100})); });
    ui["btn_refill"].onTap([this] { switchRefill(); });
    ui["pnl_refill"].hide();
    life.on(EventName::PRODUCE_FINAL_END, [this](const Json&) { askRefill(); });
    askRefill();
  }

 private:
  void open(const Args&) override {
    refreshOn({EventName::HERO_CHANGED, EventName::HERO_WASH_UPDATE, EventName::INFO_CHANGED});
    shown.on(EventName::UPDATE_SOLDIER_NUM, [this](const Json&) { countSoldiers(); });
    refetch(shown, {InfoType::HERO});
    if (!ui["pnl_refill"].shown()) askRefill();            // it was refused, or has just been asked
    UinfoInterface::getMaxHeroNum(shown, [this](int) { refresh(); });
    drawBuffs();
    drawSoldiers();
    for (int place = 1; place <= kPlaces; ++place) ui[fmt::format("hero_{}", place)]["soldiers"].percent(0);      // they fill up
    refresh();
    Actions::listFadeInItem(ui["pnl_cards"]);
  }

  void refresh() override {
    const std::vector<int> heroes = HeroOperate::ids(Duty::Army);
    for (int place = 1; place <= kPlaces; ++place) {
      HeroCard& card = *cards[static_cast<size_t>(place - 1)];
      if (place <= std::ssize(heroes))
        card.show(HeroOperate::getHeroByHid(heroes[static_cast<size_t>(place - 1)]));
      else if (place <= UinfoInterface::MAX_HERO_NUM())
        card.showOpen();
      else
        card.showLocked(whatOpens(place));
    }
  }

  void drawBuffs() const {
    for (const Buff& buff : kBuffs) {
      ui[buff.button].show(Uinfo::getUserBuff(buff.type) > 0);
      ui[buff.button]["time"].text(timeText(std::max(Uinfo::getUserBuffEndTime(buff.type), getSvcTime()) - getSvcTime()));
    }
  }

  void drawSoldiers() {
    for (size_t i = 0; i < std::size(kTroops); ++i) {
      const Widget panel = ui[kTroops[i].panel];
      soldiers[i] = SoldierOperate::getSoldierNum(kTroops[i].type);
      panel.show(soldiers[i] >= 0);                        // -1: the server says nothing of them
      panel["count"].text(numberFormat(soldiers[i])).scale(1);
      figures[i]->play("stand");
    }
  }
  // A count that has changed leaps, and runs to its new value once it has calmed down.
  void countSoldiers() {
    for (size_t i = 0; i < std::size(kTroops); ++i) {
      const int64_t now = SoldierOperate::getSoldierNum(kTroops[i].type), before = soldiers[i];
      const Widget panel = ui[kTroops[i].panel], count = panel["count"];
      panel.show(now >= 0);
      if (now < 0 || now == before) continue;
      soldiers[i] = now;
      if (now > before) figures[i]->play("cheer");
      count.scale(2);
      count.node()->stopActions();
      count.node()->run(scaleTo(1, {1, 1}));
      shown.after(1, [this, i, count, before, now] {
        countTo(
            shown, count, std::max<int64_t>(0, before), now, 0.5, [](int64_t number) { return numberFormat(number); },
            [this, i] { figures[i]->play("stand"); });
      });
    }
  }

  void askRefill() {
    ask(life, Request("getUserFuncInfo").wait(Wait::Box).tell(Tell::Silent).once(), [this](const Reply& reply) {
      const int64_t given = reply.el(2)["giveSoldiers"].whole();
      if (given == 0 || given == 1) showRefill(given == 1);
    });
  }
  void showRefill(bool on) {
    refills = on;
    ui["pnl_refill"].show();
    ui["btn_refill"].picture(on ? "ui_hp/button/btn_036.png" : "ui_hp/button/btn_035.png");
    ui["lbl_refill"].text(tr(on ? "自动补兵(已开启)" : "自动补兵(已关闭)")).color(on ? Color{49, 255, 90} : Color{255, 244, 198});
  }
  void switchRefill() {
    const auto fetch = [on = !refills](const Reply&) {
      refetch(session(), {InfoType::HERO});
      if (on) EventCenter::dispatchEvent(EventName::REFRESH_SOLDIERS);
    };
    ask(life, Request("openAutoGiveSoldier", refills ? 0 : 1).once().store(fetch), [this, on = !refills](const Reply&) { showRefill(on); });
  }

  std::vector<std::unique_ptr<HeroCard>> cards;
  std::vector<AnimationPtr> figures;
  int64_t soldiers[std::size(kTroops)]{};                  // as they are shown
  bool refills = false;                                    // the server, by itself
};
const DialogEntry<HeroModNext> entry{"HeroModNext", {.layout = "HeroModNext", .title = "武将", .help = HelpID::HERO, .full = true}};

}  // namespace
