/*
 * Shows packs page by page and turns them by a timer. fetch() asks for the offers, take() keeps
 * those with a price and draws their pages, and turnTo() brings the view, the dots and the
 * caller's own part to the same page. The timer lives in the scope turning, which is ended before
 * a new one starts. A page turned by the timer goes through settle(), so that whoever handles a
 * buyer's tap can hold it back for a second.
 */
#include "game/shop/offer_banner.h"

#include "engine/host/window.h"
#include "engine/ui/page_view.h"
#include "game/core/memo.h"
#include "game/ui/lists.h"
#include "game/ui/pan.h"

namespace {

double usualSeconds() {
  Memo seen{"actFirstIn", Keep::Device};
  const bool isFirst = !seen.flag();
  // fetch() asks only when there are offers, so an empty answer doesn't use up the first time.
  seen.set();
  return isFirst ? 3 : 5;
}

Json offersIn(const Json& answer) {                        // some answers say first whether there are any
  return answer.kind() == Json::Kind::List && answer.el(1).whole() == 1 ? answer.el(2)["cfg"] : answer["cfg"];
}

bool covers(const Widget& part, Point at) { return part.node()->shownInScene() && part.node()->covers(at); }

}  // namespace

OfferBanner::OfferBanner(Scope& itsShown, Widget itsPages, Widget itsDots, Look itsLook)
    : shown(itsShown), pages(std::move(itsPages)), dots(std::move(itsDots)), look(std::move(itsLook)) {
  pages.as<PageView>()->onTurn([this](int page) {
    turnTo(page);
    // Not rest(false), which would start no timer after a start on a given page.
    run();
  });
  pages.node()->listen({.together = [this](const auto&, const std::vector<Finger>& down) {
    isHeld = std::ranges::any_of(down, [this](const Finger& finger) { return isAbout(finger.at); });
  }});
  onPan(dots, {.tapped = [this](Point at) {                // a dot is smaller than a finger
          turnTo(dotAt(at.x));
          rest(false);
        }});
}

int OfferBanner::dotAt(float x) const {
  const auto away = [&](int place) { return std::abs(cellAt(dots, place).place().x - x); };
  int nearest = 1;
  for (int place = 2; place <= static_cast<int>(all.size()); ++place)
    if (away(place) < away(nearest)) nearest = place;
  return nearest;
}

void OfferBanner::open(int start, Fn arrived) {
  fresh = isHeld = false;
  runs = start == 0;
  shown.atEnd([turning = turning] { turning->end(); });
  // Set up before the first fetch, since take() sets its time.
  next.emplace(shown, [this] { fetch(0, Wait::Quiet, [this] { settle(); }); });
  fetch(start, Wait::Box, std::move(arrived));
}

void OfferBanner::fetch(int start, Wait wait, Fn arrived) {
  ask(shown, Request(look.question).wait(wait), [this, start, arrived = std::move(arrived)](const Reply& reply) {
    take(offersIn(reply.el(2)));
    if (!all.empty()) seconds = look.seconds > 0 ? look.seconds : usualSeconds();
    pages.show(!all.empty());
    dots.show(!all.empty());
    // A refetch passes 0 and stays on its page if it can: page 5 becomes 3 when three are left,
    // and 1 when there are none.
    turnTo(std::clamp(start == 0 ? now : start, 1, std::max(1, static_cast<int>(all.size()))));
    rest(false);
    if (arrived) arrived();
  });
}

void OfferBanner::take(const Json& rows) {
  constexpr size_t kMost = 40;                             // each is a page of its own
  all.clear();
  for (const Json& row : rows)
    if (const auto price = list.pack(row); price && all.size() < kMost) all.push_back({row, *price});
  // The minimum of an empty list is undefined, hence the 0.
  next->due(all.empty() ? 0 : std::ranges::min(all, {}, &PackOffer::end).end());
  fillList(pages, look.page, all, [this](const Widget& page, const PackOffer& offer) { drawPage(page, offer); });
}

void OfferBanner::drawPage(const Widget& page, const PackOffer& offer) const {
  const auto worth = static_cast<double>(offer.worth()), cost = static_cast<double>(offer.gold());
  const double left = worth > 0 ? std::clamp(100 * cost / worth, 0., 100.) : 100;
  page["img_back"].picture(look.picture(offer.type()));
  page["img_sale"].show(left < 100);
  // A cost of 1000 for a worth of 3000 leaves 33.3, floored to 33, and shows -67%. Flooring also
  // keeps a visible badge from saying -0%: 99.9 left gives -1%.
  page["lbl_account"].text(fmt::format("-{:.0f}%", 100 - std::floor(left)));
  if (look.draw) look.draw(page, offer);
}

void OfferBanner::drawDots() {
  fillList(dots, "page_dot", all, [this](const Widget& dot, const PackOffer&, int place) {
    dot.picture(place == now ? "ui_1334/img_activity/img_34_09.png" : "ui_1334/img_activity/img_34_10.png");
  });
}

void OfferBanner::turnTo(int page) {
  now = page;
  pages.as<PageView>()->turnTo(page);
  drawDots();
  if (look.turned) look.turned();
}

void OfferBanner::rest(bool on) {
  turning->end();
  if (!on && runs) run();
}

void OfferBanner::run() {
  turning->end();
  turning->every(seconds, [this] {
    const auto view = pages.as<PageView>();
    const int last = view->pages();
    const std::optional<Point>& mouse = hostEvents().mouse;
    // A turn that is held back isn't made up for; the next try comes after another full interval.
    if (last <= 1 || view->held() || isHeld || (mouse && isAbout(*mouse))) return;
    turnTo(now >= last ? 1 : now + 1);
    settle();
  });
}

bool OfferBanner::isAbout(Point at) const { return covers(pages, at) || covers(look.below, at); }

void OfferBanner::settle() {
  fresh = true;
  shown.after(1, [this] { fresh = false; });
}
