#include "game/ui/lists.h"

#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"

namespace {

constexpr const char* kEmpty = "empty";                    // the name of a cell without a row

// Cells bear the name of their layout, so that a place which changes its kind of cell is filled anew. kinds: of all places; the last ones may be
// without a row.
std::vector<Widget> renew(const Widget& list, const std::vector<const char*>& kinds, size_t rows) {
  const size_t all = kinds.size();
  std::vector<Widget> cells(rows);
  const NodePtr here = list.node();
  if (!here) return cells;
  Node& inside = here->inside();
  std::vector<NodePtr> old;
  for (const NodePtr& child : inside.children())
    if (!child->slot().apart) old.push_back(child);
  for (size_t i = all; i < old.size(); ++i) old[i]->remove();
  for (size_t i = 0; i < all; ++i) {
    const char* name = i < rows ? kinds[i] : kEmpty;
    NodePtr node = i < old.size() ? old[i] : nullptr;
    if (!node || node->name() != name) {
      const auto place = std::ranges::find(inside.children(), node) - inside.children().begin();
      if (node) node->remove();
      node = layouts::make(kinds[i]);
      node->setName(name);
      inside.insert(static_cast<size_t>(place), node);
    }
    if (i < rows) cells[i] = Widget(node);
  }
  return cells;
}

}  // namespace

std::vector<Widget> renewCells(const Widget& list, const char* cell, size_t rows) { return renewCells(list, std::vector(rows, cell)); }

std::vector<Widget> renewCells(const Widget& list, const std::vector<const char*>& kinds) {
  if (const NodePtr here = list.node(); here && here->inside().arrangement().flow == Flow::Free) {
    Arrangement how = here->inside().arrangement();
    how.flow = Flow::Column;
    here->setArrangement(how);
  }
  return renew(list, kinds, kinds.size());
}

std::vector<Widget> renewCells(const Widget& scroll, const char* cell, size_t rows, const Grid& grid) {
  if (const NodePtr here = scroll.node()) {
    Arrangement how = here->inside().arrangement();
    how.flow = Flow::Grid;
    if (how.spread == Spread::Start) how.spread = Spread::Middle;
    if (grid.columns > 0) how.columns = grid.columns;
    if (grid.gapX != 0) how.gap = grid.gapX;
    if (grid.gapY != 0) how.lineGap = grid.gapY;
    here->setArrangement(how);
  }
  return renew(scroll, std::vector(std::max(rows, static_cast<size_t>(std::max(0, grid.atLeast))), cell), rows);
}

void scrollTo(const Widget& list, int index, int count, double seconds) {
  const auto view = list.as<ScrollView>();
  if (!view) return;
  const float to = count > 1 ? 100 * static_cast<float>(index - 1) / static_cast<float>(count - 1) : 0;
  if (seconds > 0)
    view->scrollTo({to, to}, seconds);
  else
    view->jumpTo({to, to});
}

void scrollPage(const Widget& scroll, float pages) {
  const auto view = scroll.as<ScrollView>();
  if (!view) return;
  const Size page = view->size(), whole = view->contentSize();
  Point to = view->percent();
  if (whole.width > page.width) to.x += pages * 100 * page.width / (whole.width - page.width);
  if (whole.height > page.height) to.y += pages * 100 * page.height / (whole.height - page.height);
  view->scrollTo(to, 1);
}
