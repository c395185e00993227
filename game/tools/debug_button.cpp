/*
 * Puts a titled button on the current scene and ties its tap to a call. The console order at the
 * end builds on it: the order's text is both the title and what each tap gives again.
 */
#include "game/tools/debug_button.h"

#include "engine/director.h"
#include "engine/ui/button.h"
#include "engine/ui/layout.h"
#include "game/config/screen.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/shell/console_order.h"

Widget createButton(Point at, const std::string& title, Fn call) {
  const auto button = make<Button>("", title);
  button->setName(title);
  button->setSize({127, 60});
  layouts::setStyle(*button, "button-wood");
  button->setPosition(at);
  button->setOrder(ZORDER::MESSAGE);
  director().scene()->add(button);
  // The lambda shares ownership, so the button still exists when the session ends and it is taken
  // off the scene.
  session().atEnd([button] { button->remove(); });
  Widget made(button);
  made.onTap(std::move(call));
  return made;
}

namespace {

// For what is ordered often.
const ConsoleOrder entry{"button", "X,Y ORDER", [](const std::string& place, const std::string& order, const Print&) {
                           const auto [x, y] = numbers<2>(place);
                           createButton({static_cast<float>(x), static_cast<float>(y)}, order, [order] { giveOrder(order); });
                         }};

}  // namespace
