// The page of the state's wars: what is fought for, by whom, and how long still.
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/core/time_text.h"
#include "game/heroes/marches.h"
#include "game/march/left_menu.h"
#include "game/march/war_level.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/shell/game_ui.h"
#include "game/state/state_look.h"
#include "game/ui/lists.h"
#include "game/wars/war_group.h"
#include "game/world/land_look.h"
#include "game/world/war_groups.h"

namespace {

std::string nameOf(const Land& town) {
  const std::string given = town.name();
  return given.empty() ? trDb(town.townName()).text() : given;
}

// Keeps the list of wars behind the page. fetch() replaces it as a whole, add() puts in a single
// war that was pushed, and tick() takes out those that are over; the first two redraw when their
// replies arrive.
class WarPage {
 public:
  WarPage(Widget itsPage, Scope& itsLife) : page(std::move(itsPage)), life(itsLife) {
    using namespace EventName;
    page["btn_back"].onTap([] { LeftMenu::turnTo(LeftMenu::Page::Main); });
    // Any of these may change which wars there are or how they stand, so the whole list is asked
    // for again instead of being patched.
    life.on({MARCHES_CHANGED, NATION_WAR_END, PROCESS_ACTIVE, CASTLE_MOVED, FLY_AWAY}, [this](const Json&) { fetch(); });
    life.on(WORLD_TIME_CLICK, [this](const Json&) { tick(); });
    // The push is used for its group id alone; add() asks for the rest.
    onDecoded(life, PUSH_STATE_BATTLE, [this](const Json& push) { add(push["gtid"]); });
    fetch();
  }

  void fetch() {
    ask(life, warsAround().once(), [this](const Reply& reply) {
      constexpr int64_t kOther = 103;
      wars.clear();
      for (const Json& war : reply.el(2))
        if (const int64_t kind = war["g_type"].whole(); kind == BATTLE_TYPE::NATION_WAR || kind == kOther) wars.push_back(readWarGroup(war));
      // Sorted downwards by end, then by id, so that wars ending together keep their order from
      // one fetch to the next: ends 500, 900, 900 with ids 1, 2, 3 are shown as 3, 2, 1.
      std::ranges::sort(wars, std::greater(), [](const WarGroup& war) { return std::pair(war.end, war.id()); });
      if (wars.empty()) LeftMenu::call(LeftMenu::Page::Wars, false);
      // The mark is taken away for everyone when there is no war, but set through callHim(), which
      // looks at his level first.
      if (!wars.empty()) callHim();
      draw();
    });
  }

 private:
  static void callHim() {                                  // once he may join them
    if (Uinfo::getPlayerLv() >= kWarLevel) LeftMenu::call(LeftMenu::Page::Wars, true);
  }
  void add(const Json& group) {
    callHim();
    // Used twice, before asking and again on the reply, because a fetch() or a second push may
    // have listed the war meanwhile. It looks at wars anew each time, while the id is captured by
    // value.
    const auto isListed = [this, id = group.whole()] { return std::ranges::count(wars, id, &WarGroup::id) > 0; };
    if (isListed()) return;
    ask(life, Request("getGroupsByGtid", group).quiet(), [this, isListed](const Reply& reply) {
      if (reply.el(2).size() == 0 || isListed()) return;
      // Goes to the front whatever its end; the next fetch() sorts it into place.
      wars.insert(wars.begin(), readWarGroup(reply.el(2)));
      draw();
    });
  }

  void draw() {
    fillList(page["list_battle"], "MapBattleItem", wars, [](const Widget& cell, const WarGroup& war) {
      const int state = war.defender.state;
      constexpr float kSmall = 0.45f, kSmaller = 0.26f;    // large towns
      drawLand(cell["place"].scale(war.target.side() > 1 ? kSmaller : kSmall), war.target);
      cell["img_side"].picture(state == Uinfo::getUState() ? "ui_hp/icon/icon_075.png" : "ui_hp/icon/icon_076.png");
      cell["name"].text(nameOf(war.target)).color(stateLook(state).color);
      drawTime(cell, war);
      // The id is captured by value because wars is changed while the cells are on show.
      cell.onTap([aim = war.target.castleId()] { GameUI::switchToWorldCastle(aim); });
    });
  }
  static void drawTime(const Widget& cell, const WarGroup& war) {
    // Clamped at 0, as a war may have run out since the last tick and would show a negative time.
    cell["time"].text(timeText(std::max<int64_t>(0, war.end - getSvcTime()), TimeText::HourClock));
  }

  void tick() {
    // A war whose end is the present second stays and shows 0; it goes with a later tick. Once one
    // is gone the rows move up, so everything is drawn again; otherwise just the times are
    // written.
    if (std::erase_if(wars, [now = getSvcTime()](const WarGroup& war) { return war.end < now; }) > 0) return draw();
    // Cells count from 1, wars from 0. A place without a cell at the moment is skipped.
    for (size_t place = 0; place < wars.size(); ++place)
      if (const Widget cell = cellAt(page["list_battle"], static_cast<int>(place) + 1)) drawTime(cell, wars[place]);
  }

  Widget page;
  Scope& life;
  std::vector<WarGroup> wars{};
};

const LeftPage entry{LeftMenu::Page::Wars, "MenuBattle", [](const Widget& page, Scope& life) -> Fn {
                       // The handlers in WarPage capture this, and the returned function holds the
                       // one lasting reference to it, so that function has to be kept for as long
                       // as life can call them.
                       const auto wars = std::make_shared<WarPage>(page, life);
                       return [wars] { wars->fetch(); };
                     }};

}  // namespace
