#include "game/ui/side_column.h"

#include <ranges>

#include "game/core/session.h"
#include "game/ui/effects.h"
#include "game/ui/lists.h"
#include "game/ui/red_point.h"

namespace {

constexpr Color kCream{255, 241, 207};                     // as the cells have it

struct State {
  Scope& session;
  SideColumn city{}, map{};
};
SessionState<State> my;

}  // namespace

SideColumn& citySide() { return my->city; }
SideColumn& mapSide() { return my->map; }

void SideColumn::stand(Scope& scope, const Widget& itsColumn, const char* itsCell, const Widget& itsFold) {
  column = itsColumn;
  cell = itsCell;
  fold = itsFold;
  fold.onTap([this] {
    isOpen = !isOpen;
    redraw();
  });
  scope.every(1, [this] { redraw(); });
  redraw();
}

void SideColumn::add(Scope& scope, SideButton button) {
  const auto place = std::ranges::upper_bound(all, button.place, {}, [](const Entry& entry) { return entry.button.place; });
  all.insert(place, {scope.life(), std::move(button)});
  redraw();
}

void SideColumn::redraw() {
  if (!column) return;
  std::erase_if(all, [](const Entry& entry) { return entry.owner.expired(); });
  struct Shown {
    const SideButton* button;
    std::string text;
  };
  std::vector<Shown> shown;
  for (const Entry& entry : all)
    if (auto text = entry.button.text()) shown.push_back({&entry.button, std::move(*text)});
  const auto isCleared = [all = shown](const Shown& row) {
    return std::ranges::any_of(all, [&](const Shown& other) { return std::ranges::count(other.button->clears, row.button->place) > 0; });
  };
  std::erase_if(shown, isCleared);
  if (fold) {
    constexpr size_t kFew = 4;
    const auto calls = [](const Shown& row) { return row.button->calls && row.button->calls(); };
    const bool folds = shown.size() > kFew + 1, isFolded = folds && !isOpen;   // it takes a place itself
    redPoint(fold, isFolded && std::ranges::any_of(shown | std::views::drop(kFew), calls) ? kCall : 0);
    if (isFolded) shown.resize(kFew);
    fold.show(folds)["arrow"].node()->setRotation(isOpen ? 180 : 0);
  }
  fillList(column, cell, shown, [](const Widget& made, const Shown& row) {
    const SideButton& button = *row.button;
    made["btn"].picture(button.picture).onTap(button.tap);
    if (made.has("plate")) made["plate"].onTap(button.tap);            // a finger that misses the medal would else tap the map
    made["lbl"].text(row.text).color(button.ink.value_or(kCream));
    highlight(made["btn"], ButtonEffect::CIRCLE_ORANGE, button.glows);
    redPoint(made["btn"], button.calls && button.calls() ? kCall : 0);
    if (made.has("img_time")) made["img_time"].show(static_cast<bool>(button.time));
    if (button.time) made["lbl_time"].text(button.time());
  });
}
