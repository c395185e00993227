#include "game/ui/red_point.h"

#include "engine/ui/layout.h"

void redPoint(const Widget& widget, int count) {
  constexpr const char* kName = "red_point";
  const NodePtr node = widget.node();
  if (!node) return;
  NodePtr point = node->child(kName);
  if (!point && count == 0) return;
  if (!point) {
    point = layouts::make(kName);
    node->add(point);
  }
  constexpr int kMost = 99;
  const Widget shown(point);
  shown.show(count != 0);
  shown["lbl_count"].text(count < 0 ? "!" : count > kMost ? "99+" : std::to_string(count));
}

void redPoint(Scope& scope, const Widget& widget, std::initializer_list<Event> on, std::function<int()> count) {
  redPoint(widget, count());
  scope.on(on, [widget, count = std::move(count)](const Json&) { redPoint(widget, count()); });
}
