#include "tools/painter/sheets.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstring>
#include <fstream>
#include <map>
#include <stdexcept>

#include "tools/painter/parallel.h"

namespace {

constexpr int kPage = 1024, kLarge = 512 * 512;

struct Placed {
  const Painted* picture;
  int x, y;
};
struct Page {
  int width = 0, height = 0;
  std::vector<Placed> pictures;
};

// In rows; pictures of one folder stay together, so that a screen touches few pages.
std::vector<Page> pack(const std::vector<Painted>& pictures) {
  const auto folder = [](const Painted& picture) { return picture.names[0].substr(0, picture.names[0].find('/')); };
  std::map<std::string, size_t> folders;
  for (const Painted& picture : pictures) folders.try_emplace(folder(picture), folders.size());
  std::vector<const Painted*> order;
  for (const Painted& picture : pictures) order.push_back(&picture);
  const auto key = [&](const Painted* picture) { return std::pair(folders[folder(*picture)], -picture->inkHeight()); };
  std::stable_sort(order.begin(), order.end(), [&](auto a, auto b) { return key(a) < key(b); });

  std::vector<Page> pages, large;
  int x = kPage, y = kPage, row = 0;
  for (const Painted* picture : order) {
    const int width = picture->inkWidth() + 2, height = picture->inkHeight() + 2;  // with a rim
    if (width * height > kLarge || width > kPage || height > kPage) {
      large.push_back({width, height, {{picture, 1, 1}}});
      continue;
    }
    if (x + width > kPage || height > row) x = 0, y += row, row = height;  // higher than its row: the next folder
    if (y + row > kPage) pages.emplace_back(), x = y = 0;
    Page& page = pages.back();
    page.pictures.push_back({picture, x + 1, y + 1});
    x += width;
    page.width = std::max(page.width, x), page.height = std::max(page.height, y + row);
  }
  pages.insert(pages.end(), large.begin(), large.end());
  return pages;
}

// The rim repeats the edge where a picture fills its box, so that it stays sharp when it is stretched.
void copy(const Painted& from, int x, int y, uint32_t* to, int stride) {
  const int width = from.inkWidth(), height = from.inkHeight(), fromStride = cairo_image_surface_get_stride(from.pixels.get()) / 4;
  const auto* pixels = reinterpret_cast<const uint32_t*>(cairo_image_surface_get_data(from.pixels.get()));
  const auto source = [](int i, int start, int size, int box) {
    if (i < 0) return start == 0 ? 0 : -1;
    if (i >= size) return start + size == box ? size - 1 : -1;
    return i;
  };
  for (int row = -1; row <= height; row++)
    for (int column = -1; column <= width; column++) {
      const int sx = source(column, from.left, width, from.width), sy = source(row, from.top, height, from.height);
      if (sx >= 0 && sy >= 0) to[(y + row) * stride + x + column] = pixels[sy * fromStride + sx];
    }
}

std::string frames(const Page& page) {
  std::vector<std::string> lines;
  for (const auto& [picture, x, y] : page.pictures) {
    std::string frame = fmt::format("{{\"at\": [{}, {}, {}, {}]", x, y, picture->inkWidth(), picture->inkHeight());
    if (picture->left || picture->top || picture->inkWidth() != picture->width || picture->inkHeight() != picture->height)
      frame += fmt::format(", \"trim\": [{}, {}], \"size\": [{}, {}]", picture->left, picture->top, picture->width, picture->height);
    if (!picture->centre.empty()) frame += fmt::format(", \"centre\": [{}]", fmt::join(picture->centre, ", "));
    for (const std::string& name : picture->names) lines.push_back(fmt::format("\"{}\": {}}}", name, frame));
  }
  std::sort(lines.begin(), lines.end());
  return fmt::format("{}", fmt::join(lines, ",\n"));
}

void write(const std::filesystem::path& path, std::string_view text) {
  std::ofstream file(path, std::ios::binary);
  file << text;
  if (!file.flush()) throw std::runtime_error(fmt::format("can't write {}", path.string()));
}

}  // namespace

void writeSheets(const std::vector<Painted>& pictures, const std::filesystem::path& folder) {
  const std::vector<Page> pages = pack(pictures);
  std::vector<std::string> list(pages.size());
  inParallel(pages.size(), [&](size_t i) {
    const Page& page = pages[i];
    const std::string name = fmt::format("page-{}", i + 1);
    const Surface surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, page.width, page.height), cairo_surface_destroy);
    cairo_surface_flush(surface.get());
    auto* pixels = reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface.get()));
    for (const auto& [picture, x, y] : page.pictures) copy(*picture, x, y, pixels, cairo_image_surface_get_stride(surface.get()) / 4);
    cairo_surface_mark_dirty(surface.get());
    const std::string file = (folder / (name + ".png")).string();
    if (const auto status = cairo_surface_write_to_png(surface.get(), file.c_str()); status != CAIRO_STATUS_SUCCESS)
      throw std::runtime_error(fmt::format("can't write {}: {}", file, cairo_status_to_string(status)));
    write(folder / (name + ".json"), fmt::format("{{\"image\": \"{}.png\", \"frames\": {{\n{}\n}}}}\n", name, frames(page)));
    list[i] = fmt::format("\"{}.json\"", name);
  });
  write(folder / "pages.json", fmt::format("[{}]\n", fmt::join(list, ", ")));
}
