/*
 * Draws pictures in a grid, each in a square cell with its name and size below, and saves the
 * sheet as a PNG file. Places and scales are worked out in drawContactSheet(), while write() fits
 * a caption to the width of a cell. Each picture needs at least one name. The cairo objects are
 * released by their owners, also when the file can't be written and an error is thrown.
 */
#include "tools/painter/contact.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace {
constexpr int kCell = 180, kCaption = 34;

// Long names are written smaller, so that none lies over the next.
void write(cairo_t* cairo, double x, double y, const std::string& text) {
  cairo_text_extents_t size;
  cairo_set_font_size(cairo, 12);
  cairo_text_extents(cairo, text.c_str(), &size);
  // The width was measured at size 12 and shrinks with the size: 340 against the 170 allowed gives
  // size 6. Short texts stay at 12.
  cairo_set_font_size(cairo, 12 * std::min(1.0, (kCell - 10) / size.x_advance));
  cairo_move_to(cairo, x, y);
  cairo_show_text(cairo, text.c_str());
}
}  // namespace

void drawContactSheet(const std::vector<Painted>& pictures, const std::string& file) {
  const int count = int(pictures.size());
  const int columns = std::max(8, int(std::sqrt(count)) + 1);   // about square: no side may have more than 32767 pixels
  // Rounded up: 100 pictures make 11 columns and 10 rows, 10 pictures 8 columns and 2 rows. With
  // none, the surface still gets the height of one row.
  const int rows = (count + columns - 1) / columns;
  const Surface surface(cairo_image_surface_create(CAIRO_FORMAT_RGB24, columns * kCell, std::max(1, rows) * (kCell + kCaption)),
                        cairo_surface_destroy);
  const std::shared_ptr<cairo_t> made(cairo_create(surface.get()), cairo_destroy);
  cairo_t* cairo = made.get();
  cairo_set_source_rgb(cairo, 0.42, 0.47, 0.42);
  cairo_paint(cairo);
  cairo_select_font_face(cairo, "Noto Sans CJK SC", CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_NORMAL);

  for (size_t i = 0; i < pictures.size(); i++) {
    const Painted& picture = pictures[i];
    const double x = double(int(i) % columns * kCell), y = double(int(i) / columns * (kCell + kCaption));
    // At most 1, so small pictures aren't enlarged. One of 312 x 100 gets 156 / 312 = 0.5, becomes
    // 156 x 50 and starts 12 from the left and 65 from the top of its cell.
    const double scale = std::min(1.0, (kCell - 24.0) / std::max(picture.width, picture.height));
    const Surface pixels = picture.pixels();
    cairo_save(cairo);
    cairo_rectangle(cairo, x, y, kCell, kCell);
    cairo_clip(cairo);
    cairo_translate(cairo, x + (kCell - picture.width * scale) / 2, y + (kCell - picture.height * scale) / 2);
    cairo_scale(cairo, scale, scale);
    cairo_set_source_surface(cairo, pixels.get(), picture.left, picture.top);
    cairo_paint(cairo);
    // Takes back the clip, the shift and the scale, which would otherwise cut off and misplace the
    // caption.
    cairo_restore(cairo);

    cairo_set_source_rgb(cairo, 1, 1, 1);
    const std::string more = picture.names.size() > 1 ? fmt::format(" +{}", picture.names.size() - 1) : "";
    write(cairo, x + 4, y + kCell + 12, picture.names[0] + more);
    write(cairo, x + 4, y + kCell + 26, fmt::format("{} x {}", picture.width, picture.height));
  }
  if (const auto status = cairo_surface_write_to_png(surface.get(), file.c_str()); status != CAIRO_STATUS_SUCCESS)
    throw std::runtime_error(fmt::format("can't write {}: {}", file, cairo_status_to_string(status)));
}
