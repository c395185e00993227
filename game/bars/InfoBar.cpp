#include "game/bars/InfoBar.h"

#include "game/core/session.h"
#include "game/ui/widget.h"

namespace {

struct State {
  Scope& session;
  Widget ui{};
};
SessionState<State> my;

}  // namespace

void PlayerInfoBar::showTili(bool visible) {
  if (my->ui) my->ui["pnl_tili"].show(visible);
}
void PlayerInfoBar::showVip(bool visible) {
  if (my->ui) my->ui["img_vip"].show(visible);
}
