#pragma once
#include <cairo.h>

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

using Surface = std::shared_ptr<cairo_surface_t>;

// A drawn picture. Several names may share one drawing.
struct Painted {
  std::vector<std::string> names;
  int width = 0, height = 0;  // its box
  std::vector<int> centre;
  int left = 0, top = 0;  // of its pixels in the box; below zero where a shadow falls outside
  Surface pixels;         // without empty edges

  int inkWidth() const { return cairo_image_surface_get_width(pixels.get()); }
  int inkHeight() const { return cairo_image_surface_get_height(pixels.get()); }
};

// Small pictures share pages of at most 1024 x 1024, a large one has a page of its own. Writes into the folder:
// - page-1.png ... and beside each a page-1.json:
//   {"image": "page-1.png", "frames": {"item/5.jpg": {"at": [x, y, width, height], "size": [width, height], "trim": [left, top],
//   "centre": [x, y, width, height]}}}. "size" is the picture's box, "trim" the place of its pixels in it, below zero where a shadow
//   falls outside; both are left out when the pixels fill the box. "centre" is what a nine-patch stretches. All y from the top.
// - pages.json: the list of those files.
void writeSheets(const std::vector<Painted>&, const std::filesystem::path& folder);
