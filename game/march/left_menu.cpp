#include "game/march/left_menu.h"

#include <array>

#include "engine/action.h"
#include "engine/ui/layout.h"
#include "game/core/session.h"
#include "game/ui/actions.h"
#include "game/ui/hold.h"
#include "game/ui/managers.h"
#include "game/world/world.h"

namespace {

using LeftMenu::Page;
constexpr size_t kPages = 3;
constexpr const char* kTags[] = {"", "tag_hero", "tag_battle"};

struct Entry {
  const char* layout = "";
  LeftPage::Make make{};
};
std::array<Entry, kPages>& entries() {
  static std::array<Entry, kPages> all;                    // they enter themselves before main() starts
  return all;
}

struct Shown {
  Widget widget{};
  Fn opened{};
};
struct State {
  Scope& session;
  std::array<Shown, kPages> pages{};
  Page current = Page::Main;
  bool isTurning = false;
};
SessionState<State> my;
Shown& pageOf(Page page) { return my->pages[static_cast<size_t>(page)]; }

void slide(const Widget& page, bool in) {
  constexpr double kSeconds = 0.1;
  const Point away{-page.size().width, page.place().y};
  page.node()->stopActions();
  page.node()->run(moveTo(kSeconds, in ? Point{0, away.y} : away));
}

const WorldPart entry{[](const Widget& screen, Scope& life) {
  for (size_t page = 0; page < kPages; ++page) {
    const NodePtr node = layouts::make(entries()[page].layout);
    node->setSlot({.x = Side::Left, .y = Side::Fill});
    screen["left_frm"].add(node);
    my->pages[page].widget = Widget(node).show(page == 0);
  }
  for (size_t page = 0; page < kPages; ++page) my->pages[page].opened = entries()[page].make(my->pages[page].widget, life);
  closeAtEscape([] {
    if (my->current == Page::Main || !pageOf(my->current).widget.node()->shownInScene()) return false;
    LeftMenu::turnTo(Page::Main);
    return true;
  });
}};

}  // namespace

void LeftMenu::turnTo(Page page) {
  constexpr double kGone = 0.1, kComes = 0.2;
  if (page == my->current || my->isTurning || !pageOf(page).widget) return;
  my->isTurning = true;
  slide(pageOf(my->current).widget, false);
  my->session.after(kGone, [page, hold = holdTouches()] {
    pageOf(my->current).widget.hide();
    my->current = page;
    const Widget next = pageOf(page).widget;
    next.show().place({-next.size().width, next.place().y});
    my->session.after(kComes, [page, hold] {
      slide(pageOf(page).widget, true);
      my->isTurning = false;
      if (const Fn& opened = pageOf(page).opened) opened();
    });
  });
}

void LeftMenu::call(Page page, bool on) {
  const Widget tag = pageOf(Page::Main).widget[kTags[static_cast<size_t>(page)]];
  if (tag.shown() == on) return;
  tag.show(on).node()->stopActions();
  tag.node()->setRotation(0);
  if (on) tag.node()->run(Actions::getShakeAction(0.1, 10));
}

LeftPage::LeftPage(Page page, const char* layout, Make make) { entries()[static_cast<size_t>(page)] = {layout, std::move(make)}; }
