// Beside the city stand the ways to what the calendar brings. Each feature adds its own by citySide().
#include "game/config/screen.h"
#include "game/core/session.h"
#include "game/shell/game_ui.h"
#include "game/ui/side_column.h"

namespace {
constexpr int kOrder = ZORDER::MAIN_BTN - 1;               // "more" opens over them
const Loads entry{Loads::TOOLS, [] { citySide().stand(session(), GameUI::makeBar("city_side", kOrder, {"City"}), "act_btn_item"); }};
}   // namespace
