#pragma once
#include <string_view>

#include "game/ui/widget.h"

// The common frame of full-screen dialogs: title, way back and help above, the dialog's own buttons below.
class DialogTitlePart {
 public:
  DialogTitlePart(Widget dialog, std::string_view title, int help, Fn close);
  void setTitle(std::string_view) const;
  Widget ui;
};
