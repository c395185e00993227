// All wars of the player's state: with other states over towns, and between players.
#include "game/config/ids.h"
#include "game/core/amount.h"
#include "game/net/ask.h"
#include "game/player/hero.h"
#include "game/state/season.h"
#include "game/ui/choice.h"
#include "game/ui/help_id.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/wars/city_war.h"
#include "game/wars/war_group.h"
#include "game/world/land_question.h"
#include "game/world/war_groups.h"

namespace {

class StateBattle : public Dialog {
 public:
  StateBattle() {
    for (const Tab& tab : kTabs) ui[tab.button].onTap([this, page = tab.page] { tabs.choose(page); });
  }

 private:
  enum Page { States, Cities };
  struct Tab {
    Page page;
    const char *button, *list;
  };
  static constexpr Tab kTabs[] = {{States, "btn_nw", "list_nw"}, {Cities, "btn_cw", "list_cw"}};

  void open(const Args& given) override {                  // the kind of battles to begin with
    tabs.start(given.el(1).whole() == BATTLE_TYPE::CITY_WAR ? Cities : States);
    shown.on(EventName::NATION_WAR_END, [this](const Json&) { loadStates(warsAround().quiet(), Forces::InTurn); });
    shown.every(kWarNews, [this] {
      ask(shown, warsAround().quiet(), [this](const Reply& reply) { take(reply.el(2), Forces::InTurn); });
      ask(shown, castleWars().quiet(), [this](const Reply& reply) { drawCastles(reply.el(2)); });
    });
    load();
  }

  void load() {
    loadStates(warsAround(), Forces::All);
    ask(shown, castleWars(), [this](const Reply& reply) { drawCastles(reply.el(2)); });
  }

  static Request castleWars() { return Request("getAllPlayerGroups"); }
  void drawCastles(const Json& rows) {
    fillList(ui["list_cw"], "cst_cw_item", rows, [this](const Widget& cell, const Json& row) {
      drawCityWar(shown, cell, readCityWar(row, BattleSeasonOperate::isImperialCity()), "倒计时 {1}", shown.guard([this] { load(); }));
    });
  }

  enum class Forces { All, InTurn };                       // InTurn: those of new wars, and of one that is known
  void loadStates(const Request& question, Forces asked) {
    ask(shown, question, [this, asked](const Reply& reply) {
      take(reply.el(2), asked);
      if (wars.empty()) tell(Tell::Toast, runs("本国无战事"));
    });
  }
  void take(const Json& rows, Forces asked) {              // what was asked for apart stays until its answer comes
    const std::vector<WarGroup> before = std::exchange(wars, {});
    std::vector<int64_t> waiting;
    bool hasNew = false;
    for (const Json& row : rows) {
      WarGroup& war = wars.emplace_back(readWarGroup(row));
      const bool tellsForces = war.attacker.soldiers.has_value();
      const auto known = std::ranges::find(before, war.id(), &WarGroup::id);
      const bool isNew = known == before.end();
      hasNew = hasNew || isNew;
      if (!tellsForces && !isNew && asked == Forces::InTurn)
        waiting.push_back(war.id());
      else if (!tellsForces)
        askForces(war.id());
      if (isNew) continue;
      war.target = known->target;
      if (!tellsForces) war.attacker.soldiers = known->attacker.soldiers, war.defender.soldiers = known->defender.soldiers;
    }
    if (!waiting.empty()) askForces(waiting[turn++ % waiting.size()]);
    refresh();
    if (hasNew) askTowns();
  }

  void askTowns() {
    std::vector<Spot> fields;
    for (const WarGroup& war : wars) fields.push_back(war.target.spot());
    if (fields.empty()) return;
    askLands(shown, {.fields = fields, .isQuiet = true}, [this](const std::vector<Land>& lands) {
      for (WarGroup& war : wars)
        if (const auto town = std::ranges::find(lands, war.target.spot(), &Land::spot); town != lands.end()) war.target = *town;
      refresh();
    });
  }

  void askForces(int64_t id) {
    ask(shown, Request("getGroupInfoDetail", id).quiet(), [this, id](const Reply& reply) {
      const auto war = std::ranges::find(wars, id, &WarGroup::id);
      if (war == wars.end() || !reply.el(2)) return;
      war->attacker.soldiers = soldiersOf(reply.el(2)["atk_heros"]);
      war->defender.soldiers = soldiersOf(reply.el(2)["def_heros"]);
      refresh();
    });
  }

  void refresh() override {
    fillList(ui["list_nw"], "state_battle_item", wars,
             [this](const Widget& cell, const WarGroup& war) { drawWar(shown, cell, war, WarList::OfState, shown.guard([this] { load(); })); });
  }

  static int64_t soldiersOf(const Json& heroes) {
    int64_t all = 0;
    for (const Json& hero : heroes) all = plus(all, std::max<int64_t>(0, Hero{hero}.soldiers()));
    return all;
  }

  std::vector<WarGroup> wars{};
  size_t turn = 0;                                         // of the war whose forces are asked for next
  Choice tabs{[this](int page, bool on) {
                setTabButtonFontColor(ui[kTabs[page].button], on);
                ui[kTabs[page].list].show(on);
              },
              [](int) {}};
};
const DialogEntry<StateBattle> entry{"StateBattle", {.layout = "state_battle", .title = "国家战争", .full = true}};

}  // namespace
