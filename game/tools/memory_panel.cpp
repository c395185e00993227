// The pictures in memory, and a walk through all dialogs, main screens and activities that finds those that fail.
#include "engine/data/files.h"
#include "engine/director.h"
#include "engine/draw/picture.h"
#include "engine/ui/layout.h"
#include "game/activities/calendar.h"
#include "game/core/game_state.h"
#include "game/core/session.h"
#include "game/platform/config.h"
#include "game/shell/developer_tools.h"
#include "game/shell/game_ui.h"
#include "game/ui/colors.h"
#include "game/ui/managers.h"
#include "game/ui/runs.h"

namespace {

// Both the name of the layout and that of the node, by which show() finds a panel that is already
// there.
constexpr const char* kPanel = "TextureManager";
constexpr int kAboveAll = 1001;
constexpr double kSeen = 2;                                // seconds, of each in the walk

void showMemInfo(const Widget& panel) {
  const std::string report = pictures::report();
  if (Config::MEM_USAGE_LOG) Files::write("mem.txt", report);
  // The search starts before the final line break. In "a\nbb\n" it finds the break at 1, so sum is
  // 2, where bb begins. Without an earlier break, npos + 1 wraps to 0 and the whole report counts
  // as the last line.
  const size_t sum = report.rfind('\n', report.size() - 2) + 1;   // its last line
  panel["pnl_info"].show();
  writeScrolling(panel["lines"], {RTE(report.substr(0, sum), 25, Colors::WHITE), RTE(report.substr(sum), 30, Colors::GREEN)});
}

void walkActivities(const std::vector<Activity>& all, size_t next = 0) {
  DialogManager.closeAllDialog();
  if (next == all.size()) return;
  openDialog("ActivityList", all[next].id());
  // The timer belongs to the session and carries its own copy of the list, so nothing outside has
  // to keep the walk alive.
  session().after(kSeen, [all, next] { walkActivities(all, next + 1); });
}

void walkScreens() {                                       // to the map, and back to the city
  const Fn home = [] { GameUI::fadeTo("City", [] { walkActivities(activitiesOf(ActivitySet::Normal)); }); };
  GameUI::fadeTo("MapModNext", [home] { session().after(kSeen, home); });
}

// Opens the dialogs one by one with their samples, skipping those not hosted as windows. Each call
// first closes what the one before has opened.
void oneKeyTest(const std::vector<std::string>& names, size_t next = 0) {
  DialogManager.closeAllDialog();
  while (next < names.size() && DialogList::spec(names[next])->host != Host::Window) ++next;
  // The names have run out. The walk goes on to the screens only inside the game; elsewhere it
  // ends here.
  if (next == names.size()) return getGameState() == GameState::IN_GAME ? walkScreens() : void();
  DialogList::open(names[next], Args(DialogList::spec(names[next])->sample));
  session().after(kSeen, [names, next] { oneKeyTest(names, next + 1); });
}

void show() {
  const NodePtr& scene = director().scene();
  if (scene->child(kPanel)) return;
  const NodePtr panel = layouts::make(kPanel);
  panel->setName(kPanel);
  panel->setOrder(kAboveAll);
  scene->add(panel);
  const Widget ui(panel);
  ui["btn_info"].onTap([ui] { showMemInfo(ui); });
  ui["btn_test"].onTap([] { oneKeyTest(DialogList::names()); });
  ui["btn_close"].onTap([ui] { ui["pnl_info"].hide(); });
}
const Tool entry{Config::ENABLE_MEM_DEBUG, show};

}  // namespace
