#include "game/ui/pager.h"

#include "game/ui/touch.h"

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
  const auto back = [this, list] { list.node()->after(0, [this] { previous(); }); };
  const auto on = [this, list] { list.node()->after(0, [this] { next(); }); };
  onPull(list, back, on);
}
