#pragma once
#include <algorithm>
#include <functional>
#include <iterator>
#include <memory>
#include <type_traits>
#include <vector>

#include "game/ui/widget.h"

// How the cells of a grid stand. What is 0 is as the layout says; without columns as many as fit, centred.
struct Grid {
  int columns = 0;
  float gapX = 0, gapY = 0;
  int atLeast = 0;                                         // fewer rows are followed by empty cells
};

// The cells that show so many rows, all of them at once, each a copy of the layout of that name. What their places already hold is used again.
std::vector<Widget> renewCells(const Widget& list, const char* cell, size_t rows);
std::vector<Widget> renewCells(const Widget& list, const std::vector<const char*>& kinds);   // a layout for each, for lists of different rows

// draw(cell, row) sets every part that it owns, for the cell has shown another row before. The list stays where it was scrolled to.
// Any list, scroll or panel will do; what stands "apart" in it is no cell. An "empty" among its parts shows while there are no rows.
//
// In what scrolls, rows after the thirtieth are drawn when they come into sight. So draw() may hold "this", but no reference to a variable of its
// caller, and sums up nothing: it may take the number of the row, from 1, as a third argument. cellAt() has any cell, seen or not.
//
// Several kinds of rows: in place of the layout's name give a function, [](const Json& row) { return row["own"] ? "ChatOwn" : "ChatOther"; }.
template <class Rows, class Cell, class Draw> void fillList(const Widget& list, Cell cell, const Rows& rows, Draw draw);
template <class Rows, class Draw> void fillGrid(const Widget& scroll, const char* cell, const Rows& rows, Draw draw, const Grid& grid = {});
Widget cellAt(const Widget& list, int row);                // counted from 1
void drawAgain(const Widget& list);                        // all cells that have been drawn

void townBelow(const Widget& screen, const Widget& list);  // at the foot of its wood, where the rows leave it room: after filling the list

void scrollTo(const Widget& list, int index, int count, double seconds = 0);   // cell index of count, counted from 1
void scrollPage(const Widget& scroll, float pages);        // in a second; below 0 to the left, or up

// ---- how it is done ----

using Kinds = std::vector<const char*>;                    // the layout of each cell; those after the last row stay empty
bool scrolls(const Widget& list);
std::vector<Widget> renewCells(const Widget& list, const Kinds&, size_t rows, const Grid*);
void showRows(const Widget& scroll, Kinds, size_t rows, const Grid*, std::function<void(const Widget& cell, size_t row)> draw);

template <class Rows, class Cell, class Draw> void fillCells(const Widget& list, const Cell& cell, const Rows& rows, Draw draw, const Grid* grid) {
  const size_t count = std::size(rows);
  Kinds kinds;
  if constexpr (std::is_convertible_v<Cell, const char*>)
    kinds.assign(std::max(count, static_cast<size_t>(grid ? std::max(0, grid->atLeast) : 0)), cell);
  else
    for (const auto& row : rows) kinds.push_back(cell(row));
  using Row = std::remove_cvref_t<decltype(*std::begin(rows))>;
  auto drawOne = [draw = std::move(draw)](const Widget& made, const Row& row, size_t place) mutable {
    if constexpr (std::is_invocable_v<Draw, const Widget&, const Row&, int>)
      draw(made, row, static_cast<int>(place) + 1);
    else
      draw(made, row);
  };
  if (!scrolls(list)) {
    const std::vector<Widget> cells = renewCells(list, kinds, count, grid);
    size_t place = 0;
    for (const auto& row : rows) {
      drawOne(cells[place], row, place);
      ++place;
    }
    return;
  }
  const auto kept = std::make_shared<const std::vector<Row>>(std::begin(rows), std::end(rows));   // as long as the list shows them
  showRows(list, std::move(kinds), count, grid,
           [kept, drawOne = std::move(drawOne)](const Widget& made, size_t row) mutable { drawOne(made, (*kept)[row], row); });
}
template <class Rows, class Cell, class Draw> void fillList(const Widget& list, Cell cell, const Rows& rows, Draw draw) {
  fillCells(list, cell, rows, std::move(draw), nullptr);
}
template <class Rows, class Draw> void fillGrid(const Widget& scroll, const char* cell, const Rows& rows, Draw draw, const Grid& grid) {
  fillCells(scroll, cell, rows, std::move(draw), &grid);
}
