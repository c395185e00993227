#include "game/ui/screen_shot.h"

#include "engine/data/files.h"
#include "engine/draw/screen.h"
#include "engine/ui/image.h"

bool shotWithClean(const Widget& widget, std::string_view file) {
  const NodePtr node = widget.node();
  return node && Screen::present() && savePng(pictureOf(*node), Files::writable(file));
}

void drawQrCode(const Widget& widget, std::string_view text) {
  if (const auto image = widget.as<Image>()) image->setPicture(pictures::qrCode(text));
}
