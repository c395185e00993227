#pragma once
#include <iterator>
#include <vector>

#include "game/ui/widget.h"

// How the cells of a grid stand. What is 0 is as the layout says; without columns as many as fit, centred.
struct Grid {
  int columns = 0;
  float gapX = 0, gapY = 0;
  int atLeast = 0;                                         // fewer rows are followed by empty cells
};

// The cells that show so many rows, each a copy of the layout of that name. What their places already hold is used again.
std::vector<Widget> renewCells(const Widget& list, const char* cell, size_t rows);
std::vector<Widget> renewCells(const Widget& list, const std::vector<const char*>& kinds);   // a layout for each, for lists of different rows
std::vector<Widget> renewCells(const Widget& scroll, const char* cell, size_t rows, const Grid&);

// draw(cell, row) sets every part that it owns, for the cell has shown another row before. The list stays where it was scrolled to.
// Any list, scroll or panel will do; what stands "apart" in it is no cell.
template <class Rows, class Draw> void fillList(const Widget& list, const char* cell, const Rows& rows, Draw draw) {
  const std::vector<Widget> cells = renewCells(list, cell, std::size(rows));
  auto next = cells.begin();
  for (const auto& row : rows) draw(*next++, row);
}
template <class Rows, class Draw> void fillGrid(const Widget& scroll, const char* cell, const Rows& rows, Draw draw, const Grid& grid = {}) {
  const std::vector<Widget> cells = renewCells(scroll, cell, std::size(rows), grid);
  auto next = cells.begin();
  for (const auto& row : rows) draw(*next++, row);
}

void scrollTo(const Widget& list, int index, int count, double seconds = 0);   // cell index of count, counted from 1
void scrollPage(const Widget& scroll, float pages);        // in a second; below 0 to the left, or up
