#pragma once
#include <cairo.h>

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

using Surface = std::shared_ptr<cairo_surface_t>;

// A drawn picture. Several names may share one drawing.
struct Painted {
  std::vector<std::string> names;
  int width = 0, height = 0;                               // its box
  int fine = 1;                                            // pixels of a point, in which all but "packed" counts
  std::vector<int> centre;
  int left = 0, top = 0;                                   // of its pixels in the box, without empty edges; below 0: a shadow falls outside
  int inkWidth = 0, inkHeight = 0;                         // of these
  std::string packed;                                      // they themselves, as the client reads them

  Surface pixels() const;
};

inline uint32_t swapped(uint32_t colour) { return (colour & 0xff00ff00) | (colour & 0xff) << 16 | (colour >> 16 & 0xff); }   // RGBA and cairo's ARGB

// Writes into the folder:
// - pictures.zst: the pixels of each picture under zstd, one after the other, so that the client reads only what it shows. RGBA, multiplied
//   by alpha, written as engine/draw/numbered.h says, rows from the top, with a rim of one point that repeats the edge where the picture fills its
//   box.
// - pages.json: {"packed": "pictures.zst", "frames": {"item/5.jpg": {"packed": [from, length], "at": [0, 0, width, height],
//   "size": [width, height], "trim": [left, top], "centre": [x, y, width, height]}}}. "packed" counts bytes. "size" is the picture's box,
//   "trim" the place of its pixels in it, below zero where a shadow falls outside; both are left out when the pixels fill the box.
//   "centre" is what a nine-patch stretches. All y from the top. "fine": 2 says that each point has four pixels.
void writePictures(const std::vector<Painted>&, const std::filesystem::path& folder);
