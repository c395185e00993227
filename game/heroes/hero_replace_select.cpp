// Who leaves a line-up that is full, and whether the two exchange their gear.
#include "game/config/lookups.h"
#include "game/heroes/duty.h"
#include "game/heroes/hero_strip.h"
#include "game/player/hero.h"
#include "game/player/hero_growth.h"
#include "game/player/hero_operate.h"
#include "game/player/player_events.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/ui/question.h"

namespace {

class HeroReplaceSelect : public Dialog {
 public:
  HeroReplaceSelect() {
    ui["btn_replace"].onTap([this] { askWhetherToSwap(); });
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {
    act = given.call(1);
    duty = given.el(2).as<Duty>();
    chosen = weakest(HeroOperate::ids(duty));
    refreshOn({EventName::HERO_CHANGED});
    refresh();
  }

  // Whoever marches can't leave his duty; a line-up of the arena he can.
  int weakest(const std::vector<int>& heroes) const {
    const auto worth = [this](int id) {
      const Json hero = HeroOperate::getHeroByHid(id).row;
      return std::pair(!isArena() && Hero{hero}.errand() > 0, ConfigData::getHeroForce(hero));
    };
    return heroes.empty() ? 0 : *std::ranges::min_element(heroes, {}, worth);
  }

  void refresh() override {
    const std::vector<int> heroes = HeroOperate::ids(duty);
    const int serving = static_cast<int>(heroes.size()), most = isArena() ? HeroOperate::slots(duty) : UinfoInterface::REAL_MAX_HERO_NUM;
    std::vector<int> places = heroes;
    places.resize(static_cast<size_t>(std::max(serving, most)));         // 0: a locked one
    fillList(ui["heroes"], "HeroDetail_item", places, [this](const Widget& cell, int hero) { draw(cell, hero); });
    const Tech tech = duty == Duty::Army && serving < most ? techForPlace(serving + 1) : Tech();
    ui["lbl_tip"].text(tech                                   ? tr("研究科技[{1}]开放第{2}个武将位", {tr(tech.name()), tech.value()})
                       : serving < most && duty != Duty::Army ? tr("随主公等级提升开放武将位")
                                                              : tr("武将数量已满"));
  }

  void draw(const Widget& cell, int hero) {
    drawPlace(cell, hero, hero == chosen);
    cell.onTap([this, hero] {
      if (hero) {
        chosen = hero;
        refresh();
      }
    });
  }

  void askWhetherToSwap() {
    if (!HeroOperate::getHeroByHid(chosen)) return close();
    Memo& swaps = isArena() ? swapsInArena : swapsOnDuty;
    if (!swaps.value()) swaps.set(!isArena());
    const Runs text = runs("是否替换{1}?", {}, {ConfigData::getHeroName(chosen)});
    yesno(shown, {.text = text, .choice = &swaps, .box = " 互换两名武将的装备"}, [this, &swaps] {
      const auto answer = std::exchange(act, {});
      answer(Json::array({chosen, swaps.flag()}));
      close();
    });
  }

  bool isArena() const { return duty == Duty::ArenaAttack || duty == Duty::ArenaDefence; }

  std::function<void(const Json&)> act;
  Duty duty{};
  int chosen = 0;
  Memo swapsOnDuty{"swaps_gear_on_duty", Keep::Run}, swapsInArena{"swaps_gear_in_arena", Keep::Run};
};
const DialogEntry<HeroReplaceSelect> entry{"HeroReplaceSelect", {.layout = "HeroReplaceSelect", .sample = {[] {}, Duty::Army}}};

}  // namespace
