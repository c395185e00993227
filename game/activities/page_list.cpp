/*
 * Gives activity pages a frame to stand in, takes it back when the dialog closes, and draws the
 * names beside it. Both ends close the open pages before they change the parent node, so no page
 * stays behind from an earlier list.
 */
#include "game/activities/page_list.h"

#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/ui/red_point.h"

PageList::PageList() {
  constexpr float kHalf = 0.5f;
  ui["btn_up"].onTap([this] { scrollPage(ui["list_act"], -kHalf); });
  ui["btn_down"].onTap([this] { scrollPage(ui["list_act"], kHalf); });
}

void PageHolder::holdPages() {
  ActivityManager.closeAllDialog();
  ActivityManager.setParentNode(ui["pnl_act_frame"]);
}

void PageHolder::closed() {
  ActivityManager.closeAllDialog();
  ActivityManager.setParentNode({});
}

void PageList::drawName(const Widget& cell, const std::string& name, bool isChosen, bool calls) {
  constexpr Color kChosen{255, 241, 207}, kOther{214, 189, 138};
  cell["img_select"].show(isChosen);
  cell["lbl_name"].text(name).color(isChosen ? kChosen : kOther);
  redPoint(cell["pnl_point"], calls ? kCall : 0);
}
