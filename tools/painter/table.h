#pragma once
#include <filesystem>
#include <string>
#include <vector>

#include "tools/painter/signs.h"

// Shadows may fall outside a picture's box, this far.
inline constexpr int kBleed = 16;
// What a page of the client's atlas takes.
inline constexpr int kLargest = 2046;

// One picture to draw, as the table describes it.
struct Drawing {
  std::string name, svg;                                   // svg with a margin of kBleed; none: a finished picture
  std::filesystem::path finished;
  int width = 0, height = 0;                               // in points
  int fine = 1;                                            // pixels of a point
  std::vector<int> centre;                                 // of a nine-patch: x, y from the top left, width, height
};

// Reads res/art/pictures.json, which explains itself, with the templates and the finished pictures beside it.
// Faults are collected, each with its place; the rest is read all the same.
struct Table {
  std::vector<Drawing> drawings;                           // finished ones first, then as the table has them
  std::vector<std::string> faults;
};
Table readTable(const std::filesystem::path& table, const std::filesystem::path& database, const Signs&);
