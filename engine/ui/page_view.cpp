/*
 * Rests a sideways list on whole pages. A pull remembers its first page in from, and its end turns
 * one page on, one back or none, by how far the finger went.
 */
#include "engine/ui/page_view.h"

#include <algorithm>
#include <cmath>

#include "engine/log.h"

int PageView::pages() const { return size().width > 0 ? std::max(1, static_cast<int>(std::lround(contentSize().width / size().width))) : 1; }
int PageView::page() const { return 1 + static_cast<int>(std::lround(percent().x / 100 * static_cast<float>(pages() - 1))); }

void PageView::turnTo(int page, double seconds) {
  const int last = pages(), next = std::clamp(page, 1, last);
  // Page 2 of 3 lies at 100 * 1 / 2 = 50 percent; a single page would divide by 0.
  scrollTo({last > 1 ? 100 * static_cast<float>(next - 1) / static_cast<float>(last - 1) : 0, 0}, seconds);
}

void PageView::onTurn(std::function<void(int)> call) { turned = std::move(call); }

void PageView::arrange() {
  for (const NodePtr& page : items()) page->setSize(size());
  ListView::arrange();
}

void PageView::pull(Phase phase, const Finger& finger) {
  constexpr float kEnough = 50;                            // points
  if (phase == Phase::Began) from = page();
  ListView::pull(phase, finger);
  // Without a Began there is no page to count from.
  if (phase == Phase::Began || phase == Phase::Moved || from == 0) return;
  const float by = finger.at.x - finger.start.x;
  const int way = phase == Phase::Cancelled || std::abs(by) < kEnough ? 0 : by < 0 ? 1 : -1;
  const int next = std::clamp(std::exchange(from, 0) + way, 1, pages());
  turnTo(next);
  // Called through a copy, so the callback may set another with onTurn.
  if (const auto call = turned; call && phase == Phase::Ended) Errors::guarded("pages", [&] { call(next); });
}
