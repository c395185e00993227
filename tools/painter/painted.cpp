#include "tools/painter/painted.h"

#include <fmt/format.h>
#include <zstd.h>

#include <algorithm>
#include <cstdint>
#include <fstream>
#include <stdexcept>

#include "engine/draw/numbered.h"

namespace {

std::string frame(const Painted& picture) {
  std::string text = fmt::format("\"at\": [0, 0, {}, {}]", picture.inkWidth, picture.inkHeight);
  if (picture.left || picture.top || picture.inkWidth != picture.width || picture.inkHeight != picture.height)
    text += fmt::format(", \"trim\": [{}, {}], \"size\": [{}, {}]", picture.left, picture.top, picture.width, picture.height);
  if (picture.fine > 1) text += fmt::format(", \"fine\": {}", picture.fine);
  if (!picture.centre.empty()) text += fmt::format(", \"centre\": [{}]", fmt::join(picture.centre, ", "));
  return text;
}

}  // namespace

Surface Painted::pixels() const {
  const int wide = inkWidth * fine, high = inkHeight * fine, row = wide + 2 * fine;
  std::vector<uint32_t> rgba(size_t(row) * size_t(high + 2 * fine));
  std::string bytes(ZSTD_getFrameContentSize(packed.data(), packed.size()), '\0');
  ZSTD_decompress(bytes.data(), bytes.size(), packed.data(), packed.size());
  numbered::read(bytes, rgba);
  const Surface surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, wide, high), cairo_surface_destroy);
  for (int y = 0; y < high; y++) {
    auto* to =
        reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface.get()) + ptrdiff_t(y) * cairo_image_surface_get_stride(surface.get()));
    const uint32_t* const from = &rgba[size_t(y + fine) * size_t(row) + size_t(fine)];
    std::transform(from, from + wide, to, swapped);
  }
  cairo_surface_set_device_scale(surface.get(), fine, fine);
  cairo_surface_mark_dirty(surface.get());
  return surface;
}

void writePictures(const std::vector<Painted>& pictures, const std::filesystem::path& folder) {
  std::ofstream pixels(folder / "pictures.zst", std::ios::binary), table(folder / "pages.json", std::ios::binary);
  size_t from = 0;
  std::vector<std::string> frames;
  for (const Painted& picture : pictures) {
    pixels << picture.packed;
    for (const std::string& name : picture.names)
      frames.push_back(fmt::format("\"{}\": {{\"packed\": [{}, {}], {}}}", name, from, picture.packed.size(), frame(picture)));
    from += picture.packed.size();
  }
  std::sort(frames.begin(), frames.end());
  table << fmt::format("{{\"packed\": \"pictures.zst\", \"frames\": {{\n{}\n}}}}\n", fmt::join(frames, ",\n"));
  if (!pixels.flush() || !table.flush()) throw std::runtime_error(fmt::format("can't write into {}", folder.string()));
}
