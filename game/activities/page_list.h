#pragma once
#include "game/ui/dialog.h"

// Names on the left, the page of the chosen one beside them, in the layout "activity_list". Pages are opened after holdPages().
class PageList : public Dialog {
 protected:
  PageList();
  void holdPages();
  void closed() override;
  static void drawName(const Widget& cell, const std::string& name, bool isChosen, bool calls);
};
