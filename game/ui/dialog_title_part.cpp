#include "game/ui/dialog_title_part.h"

#include "engine/ui/layout.h"

DialogTitlePart::DialogTitlePart(Widget dialog, std::string_view title, int /*help*/, Fn close) {
  const NodePtr bar = layouts::make("DialogTitlePart");
  bar->setOrder(10);
  dialog.add(bar);
  ui = Widget(bar);
  setTitle(title);
  ui["btn_close"].onTap(std::move(close));
}

void DialogTitlePart::setTitle(std::string_view title) const { ui["lbl_title_com"].text(title); }
