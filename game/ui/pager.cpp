#include "game/ui/pager.h"

#include "engine/ui/scroll_view.h"

void Pager::next() {
  if (!last) fetch(now + 1);
}

void Pager::previous() {
  if (now > 1) fetch(now - 1);
}

bool Pager::arrived(int page, int rows, int total) {
  longest = page == 1 ? rows : std::max(longest, rows);
  last = rows == 0 || (total >= 0 && (int64_t{page} - 1) * longest + rows >= total);
  if (rows == 0 && page > 1) return false;
  now = page;
  return true;
}

void Pager::turnByPulling(const Widget& list) {
  constexpr float kFar = 200;
  const auto view = list.as<ScrollView>();
  if (!view) return;
  view->onScroll([this, view = view.get()](ScrollEvent event) {
    const float out = view->pulledOut().y;
    if (event == ScrollEvent::BounceBottom && out > kFar) view->after(0, [this] { next(); });
    if (event == ScrollEvent::BounceTop && out < -kFar) view->after(0, [this] { previous(); });
  });
}
