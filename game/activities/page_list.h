#pragma once
#include "game/ui/dialog.h"

// A dialog with the pages of activities in its pnl_act_frame. They are opened after holdPages().
class PageHolder : public Dialog {
 protected:
  void holdPages();
  void closed() override;
};

// Names on the left, the page of the chosen one beside them, in the layout "activity_list".
class PageList : public PageHolder {
 protected:
  PageList();
  static void drawName(const Widget& cell, const std::string& name, bool isChosen, bool calls);
};
