// The page of the heroes: every march of theirs, and everyone who is idle.
#include "engine/ui/scroll_view.h"
#include "game/config/ids.h"
#include "game/march/left_menu.h"
#include "game/march/march_row.h"
#include "game/player/building.h"
#include "game/player/hero_operate.h"
#include "game/player/player_events.h"
#include "game/ui/lists.h"
#include "game/world/capital.h"

namespace {

// A march stands with those whom it keeps busy; of other heroes, such as guards of the wall, there is no row.
std::vector<MarchRow> rowsOf(Duty duty) {
  std::vector<MarchRow> all;
  std::vector<int> busy;
  const std::vector<int> serving = HeroOperate::ids(duty);
  const auto serves = [](Duty which) { return [which](int hero) { return HeroOperate::getHeroByHid(hero).duty() == which; }; };
  for (const March& march : marches()) {
    const bool isArmy = std::ranges::any_of(march.heroes, serves(Duty::Army));
    if (duty == Duty::Army ? !isArmy : isArmy || std::ranges::none_of(march.heroes, serves(duty))) continue;
    all.push_back({march.heroes, march});
    busy.insert(busy.end(), march.heroes.begin(), march.heroes.end());
  }
  for (const int hero : serving)
    if (!std::ranges::count(busy, hero)) all.push_back({{hero}, {}});
  return all;
}

class HeroPage {
 public:
  HeroPage(Widget itsPage, Scope& itsLife) : page(std::move(itsPage)), life(itsLife) {
    page["btn_back"].onTap([] { LeftMenu::turnTo(LeftMenu::Page::Main); });
    page["pnl_res_title"].onTap([this] { toOtherEnd(); });
    life.on({EventName::MARCHES_CHANGED, EventName::CPT_WAR_RFSH_D}, [this](const Json&) { refresh(); });
    life.on(EventName::HERO_CHANGED, [this](const Json&) { refreshSoon(); });
    life.on(EventName::INFO_CHANGED, [this](const Json& kind) {
      if (kind.text() == InfoType::HERO.name || kind.text() == InfoType::RES_HERO.name) refreshSoon();
    });
    refresh();
  }

  void refresh() {
    const std::vector<MarchRow> army = rowsOf(Duty::Army);
    const auto draw = [this](const Widget& cell, const MarchRow& row) { drawMarchRow(life, cell, row); };
    fillList(page["atk_rows"], "MapHeroItem2", army, draw);
    fillList(page["res_rows"], "MapHeroItem2", rowsOf(Duty::Resource), draw);
    page["pnl_res_title"].show(Uinfo::hasBuilding(BuildingType::COUNSELLOR));
    LeftMenu::call(LeftMenu::Page::Heroes, std::ranges::any_of(army, [](const MarchRow& row) { return row.march.has_value(); }));
  }

 private:
  void refreshSoon() {                                     // once, however many heroes a reward has changed
    if (std::exchange(refreshing, true)) return;
    life.after(0, [this] {
      refreshing = false;
      refresh();
    });
  }
  void toOtherEnd() const {
    constexpr float kNear = 50;
    const auto list = page["scvList"].as<ScrollView>();
    const float below = (100 - list->percent().y) / 100 * (list->contentSize().height - list->size().height);
    list->jumpTo({0, below < kNear ? 0.f : 100.f});
  }

  Widget page;
  Scope& life;
  bool refreshing = false;
};

const LeftPage entry{LeftMenu::Page::Heroes, "MenuHero", [](const Widget& page, Scope& life) -> Fn {
                       const auto heroes = std::make_shared<HeroPage>(page, life);
                       return [heroes] { heroes->refresh(); };
                     }};

}  // namespace
