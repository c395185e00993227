// The edges of the screen glow while other players march against the castle.
#include "engine/action.h"
#include "game/config/screen.h"
#include "game/core/session.h"
#include "game/heroes/marches.h"
#include "game/shell/game_ui.h"

namespace {

void glow(const Widget& edges, bool on) {
  if (edges.shown() == on) return;
  edges.show(on).fade(0).node()->stopActions();
  if (on) edges.node()->run(forever(sequence(fadeTo(1, 255), fadeTo(1, 0))));
}

const Loads entry{Loads::TOOLS, [] {
                    const Widget edges = GameUI::makeBar("BattleAlert", ZORDER::TIP, {"City", "MapModNext"})["img_red"];
                    const auto refresh = [edges](const Json& = {}) { glow(edges, !attacks().empty()); };
                    session().on(EventName::MARCHES_CHANGED, refresh);
                    edges.hide();
                    refresh();
                  }};

}  // namespace
