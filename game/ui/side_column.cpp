#include "game/ui/side_column.h"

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

void SideColumn::stand(Scope& scope, const Widget& itsColumn, const char* itsCell) {
  column = itsColumn;
  cell = itsCell;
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
  fillList(column, cell, shown, [](const Widget& made, const Shown& row) {
    const SideButton& button = *row.button;
    made["btn"].picture(button.picture).onTap(button.tap);
    made["lbl"].text(row.text).color(button.ink.value_or(kCream));
    highlight(made["btn"], ButtonEffect::CIRCLE_ORANGE, button.glows);
    redPoint(made["btn"], button.calls && button.calls() ? kCall : 0);
    if (made.has("img_time")) made["img_time"].show(static_cast<bool>(button.time));
    if (button.time) made["lbl_time"].text(button.time());
  });
}
