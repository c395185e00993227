#include "game/ui/lists.h"

#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"

namespace {

constexpr const char* kEmpty = "empty";                    // the name of a cell without a row

void arrange(Node& holder, const Grid* grid) {
  Arrangement how = holder.arrangement();
  if (!grid && how.flow == Flow::Free) how.flow = Flow::Column;
  if (grid) {
    how.flow = Flow::Grid;
    if (how.spread == Spread::Start) how.spread = Spread::Middle;
    if (grid->columns > 0) how.columns = grid->columns;
    if (grid->gapX != 0) how.gap = grid->gapX;
    if (grid->gapY != 0) how.lineGap = grid->gapY;
  }
  holder.setArrangement(how);
}

// Cells bear the name of their layout, so that a row of another kind gets another cell.
Rows::Source sourceOf(Kinds itsKinds, size_t rows, std::function<void(const Widget&, size_t)> draw) {
  const auto kinds = std::make_shared<const Kinds>(std::move(itsKinds));
  return {.count = kinds->size(),
          .kind = [kinds, rows](size_t row) { return row < rows ? (*kinds)[row] : kEmpty; },
          .make = [kinds](size_t row) { return layouts::make((*kinds)[row]); },
          .draw =
              [rows, draw = std::move(draw)](const NodePtr& cell, size_t row) {
                if (draw && row < rows) draw(Widget(cell), row);
              }};
}

}  // namespace

bool scrolls(const Widget& list) { return list.as<ScrollView>().get(); }

std::vector<Widget> renewCells(const Widget& list, const Kinds& kinds, size_t count, const Grid* grid) {
  std::vector<Widget> cells(count);
  const NodePtr here = list.node();
  if (!here) return cells;
  arrange(here->inside(), grid);
  if (const auto view = list.as<ScrollView>()) view->setRows({});
  Rows rows(here->inside(), sourceOf(kinds, count, nullptr));
  rows.all();
  for (size_t row = 0; row < count; ++row) cells[row] = Widget(rows.at(row));
  return cells;
}
std::vector<Widget> renewCells(const Widget& list, const Kinds& kinds) { return renewCells(list, kinds, kinds.size(), nullptr); }
std::vector<Widget> renewCells(const Widget& list, const char* cell, size_t rows) { return renewCells(list, Kinds(rows, cell)); }

void showRows(const Widget& scroll, Kinds kinds, size_t rows, const Grid* grid, std::function<void(const Widget&, size_t)> draw) {
  const auto view = scroll.as<ScrollView>();
  arrange(view->inside(), grid);
  view->setRows(sourceOf(std::move(kinds), rows, std::move(draw)));
}

Widget cellAt(const Widget& list, int row) {
  const NodePtr here = list.node();
  if (!here || row < 1) return {};
  const auto number = static_cast<size_t>(row - 1);
  if (const auto view = list.as<ScrollView>(); view && view->rows()) return Widget(view->rows()->at(number));
  const auto& all = here->inside().children();
  return number < all.size() ? Widget(all[number]) : Widget();
}

void drawAgain(const Widget& list) {
  const auto view = list.as<ScrollView>();
  if (const std::shared_ptr rows = view ? view->rows() : nullptr) rows->drawAgain();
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
