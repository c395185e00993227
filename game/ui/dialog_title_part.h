#pragma once
#include <string_view>

#include "game/core/scope.h"
#include "game/ui/widget.h"

// The common frame of full-screen dialogs: title, way back, help and the player's gold above, the dialog's own buttons below.
class DialogTitlePart {
 public:
  DialogTitlePart(Scope& life, const Widget& dialog, std::string_view title, int help, Fn close);
  void setTitle(std::string_view) const;
  void setHelp(int page) const;                            // 0: none
  Widget addBottomIcon(std::string_view picture, std::string_view text, float x, Fn act) const;   // x: from the middle of the bar

  using GoldBadge = std::function<void(Scope& life, const Widget& badge)>;
  static void setGoldBadge(GoldBadge);                     // who keeps lbl_gold up to date; the part comes from VipPart2

 private:
  void takeButtons(const Widget& panel) const;
  Widget ui;
};
