#include "game/ui/choice.h"

#include "engine/ui/button.h"
#include "engine/ui/layout.h"

void setTabButtonFontColor(const Widget& tab, bool current) {
  if (const auto button = tab.as<Button>())
    layouts::setStyle(*button, current ? "tab-on" : "tab-off");
  else
    tab.color(current ? kWhite : Color{196, 177, 168});
}
