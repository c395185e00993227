// The gold in the title of every dialog, and the way to the recharge page.
#include "game/config/ids.h"
#include "game/items/items.h"
#include "game/items/remedy.h"
#include "game/player/player_events.h"
#include "game/ui/dialog_title_part.h"
#include "game/ui/managers.h"

namespace {

void keepGold(Scope& life, const Widget& badge) {
  const auto update = [badge] { badge["lbl_gold"].text(numberFormat(getItemNum(GOLD), Short::SixDigits)); };
  update();
  life.on(EventName::PLAYER_INFO_UPDATED, [update](const Json&) { update(); });
  badge["btn_charge_gold"].onTap([] { openCharge(); });
}

const bool entered = (DialogTitlePart::setGoldBadge(keepGold), true);

}  // namespace
