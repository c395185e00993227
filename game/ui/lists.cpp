#include "game/ui/lists.h"

#include "engine/action.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "game/ui/empty_list.h"

namespace {

constexpr const char* kEmpty = "empty";                    // the name of a cell without a row

// What the layout has put in as "none" takes the place of the rows while there are none. It comes slowly, for the server may still be asked.
void setNone(Node& none, Node& holder, bool on) {
  Slot slot = none.slot();
  slot.apart = !on;
  none.setSlot(slot);
  Arrangement how = holder.arrangement();
  if (on && how.flow == Flow::Grid) how.flow = Flow::Column;
  if (!on && how.columns > 0) how.flow = Flow::Grid;
  holder.setArrangement(how);
}
void showNone(Node& holder, bool on) {
  constexpr double kWait = 0.3, kComes = 0.2;
  const NodePtr none = holder.child("none");
  if (!none) return;
  setNone(*none, holder, on);
  if (none->visible() == on) return;
  none->setVisible(on);
  none->stopActions();
  none->setOpacity(0);
  if (on) none->run(sequence(wait(kWait), fadeIn(kComes)));
}

// The street at the foot of a page, beside its list, would peep out between the rows of a long one.
void hideFoot(const ScrollView& list) {
  if (const NodePtr foot = list.parent() ? list.parent()->child("corners") : nullptr)
    foot->setVisible(list.contentSize().height <= list.size().height);
}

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
  if (const NodePtr none = here->inside().child("none")) setNone(*none, here->inside(), false);   // it is no cell
  arrange(here->inside(), grid);
  if (const auto view = list.as<ScrollView>()) view->setRows({});
  Rows rows(here->inside(), sourceOf(kinds, count, nullptr));
  rows.all();
  showNone(here->inside(), kinds.empty());
  for (size_t row = 0; row < count; ++row) cells[row] = Widget(rows.at(row));
  return cells;
}
std::vector<Widget> renewCells(const Widget& list, const Kinds& kinds) { return renewCells(list, kinds, kinds.size(), nullptr); }
std::vector<Widget> renewCells(const Widget& list, const char* cell, size_t rows) { return renewCells(list, Kinds(rows, cell)); }

void showRows(const Widget& scroll, Kinds kinds, size_t rows, const Grid* grid, std::function<void(const Widget&, size_t)> draw) {
  const auto view = scroll.as<ScrollView>();
  const bool isEmpty = kinds.empty();
  if (const NodePtr none = view->inside().child("none")) setNone(*none, view->inside(), false);
  arrange(view->inside(), grid);
  view->setRows(sourceOf(std::move(kinds), rows, std::move(draw)));
  showNone(view->inside(), isEmpty);
  hideFoot(*view);
}

void townBelow(const Widget& screen, const Widget& list) {
  constexpr float kMoon = 470;                             // the highest of it, above the lower edge
  const auto view = list.node();
  const float end = screen.node()->toLocal(view->toWorld({0, view->size().height - view->inside().needed().height})).y;
  const bool isEmpty = !cellAt(list, 1);                   // then a text stands where the moon would be
  screen.picture(!isEmpty && end > kMoon ? "look/wood.png" : "look/wood-plain.png");
}

void sayNothing(const Widget& list) {
  if (const NodePtr here = list.node()) showNone(here->inside(), false);
}

Widget cellAt(const Widget& list, int row) {
  const NodePtr here = list.node();
  if (!here || row < 1) return {};
  const auto number = static_cast<size_t>(row - 1);
  if (const auto view = list.as<ScrollView>(); view && view->rows()) return Widget(view->rows()->at(number));
  const auto& all = here->inside().children();
  return number < all.size() && all[number]->name() != "none" ? Widget(all[number]) : Widget();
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
