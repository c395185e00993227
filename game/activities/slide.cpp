/*
 * Slides one widget out by the given offset while another comes to its own place from the opposite
 * side, then hides the first and restores its position.
 */
#include "game/activities/slide.h"

#include "engine/action.h"
#include "game/ui/hold.h"

void slide(Scope& scope, const Widget& leaving, const Widget& coming, Point by) {
  constexpr double kSeconds = 0.5;
  const auto out = leaving.node(), in = coming.show().node();   // they move as nodes, for a widget that is placed fills its page no longer
  const Point from = out->position(), home = in->position();
  in->setPosition(home - by);
  const ActionId goes = out->run(moveTo(kSeconds, from + by, ease::out)), comes = in->run(moveTo(kSeconds, home, ease::out));
  const auto moving = std::make_shared<Scope>();
  moving->keep(holdTouches());
  moving->atEnd([=] {
    out->stop(goes);
    in->stop(comes);
    leaving.hide();
    out->setPosition(from);
    in->setPosition(home);
  });
  // The slide's end or the page's, whichever comes first, stops both moves and settles the places.
  scope.after(kSeconds, [moving] { moving->end(); });
  scope.atEnd([moving] { moving->end(); });
}
