/*
 * Makes the screen's edges pulse in one colour at a time. Each change of the marches sets the glow
 * anew: red while there are attacks, otherwise none, whatever another caller had asked for.
 */
#include "game/march/battle_alert.h"

#include "engine/action.h"
#include "game/config/screen.h"
#include "game/core/session.h"
#include "game/heroes/marches.h"
#include "game/shell/game_ui.h"

namespace {

struct State {
  Scope& session;
  Widget ui = GameUI::makeBar("BattleAlert", ZORDER::TIP, {"City", "MapModNext"});
};
SessionState<State> my;

void glow(const char* colour, bool on) {
  const Widget edges = my->ui[colour];
  // A colour already in the wanted state is left alone, so repeated calls do not restart its
  // pulse.
  if (edges.shown() == on) return;
  edges.show(on).fade(0).node()->stopActions();
  if (on) edges.node()->run(forever(sequence(fadeTo(1, 255), fadeTo(1, 0))));
}

void refresh() { attacks().empty() ? BattleAlert::hide() : BattleAlert::show(BattleAlert::Glow::Red); }

const Loads entry{Loads::TOOLS, [] {
                    session().on(EventName::MARCHES_CHANGED, [](const Json&) { refresh(); });
                    // Attacks may be known before the first change is reported.
                    refresh();
                  }};

}  // namespace

void BattleAlert::show(Glow colour) {
  glow("img_red", colour == Glow::Red);
  glow("img_yellow", colour == Glow::Yellow);
}
void BattleAlert::hide() {
  glow("img_red", false);
  glow("img_yellow", false);
}
