// Beside the city stand the ways to what the calendar brings. Each feature adds its own by citySide().
#include "game/config/screen.h"
#include "game/core/session.h"
#include "game/shell/game_ui.h"
#include "game/ui/side_column.h"

namespace {
constexpr int kOrder = ZORDER::MAIN_BTN - 1;               // "more" opens over them
const Loads entry{Loads::TOOLS, [] {
                    const Widget bar = GameUI::makeBar("city_ways", kOrder, {"City"});
                    citySide().stand(session(), bar["city_side"], "act_btn_item", bar["btn_fold"]);
                  }};
}  // namespace
