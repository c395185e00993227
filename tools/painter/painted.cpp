#include "tools/painter/painted.h"

#include <fmt/format.h>
#include <zstd.h>

#include <algorithm>
#include <cstdint>
#include <fstream>
#include <stdexcept>

#include "tools/painter/parallel.h"

namespace {

constexpr int kLevel = 9;  // higher ones take many times as long to make a tenth less

// The rim repeats the edge where a picture fills its box, so that it stays sharp when it is stretched.
std::vector<uint32_t> withRim(const Painted& picture) {
  const int width = picture.inkWidth(), height = picture.inkHeight(), stride = cairo_image_surface_get_stride(picture.pixels.get()) / 4;
  const auto* pixels = reinterpret_cast<const uint32_t*>(cairo_image_surface_get_data(picture.pixels.get()));
  const auto source = [](int i, int start, int size, int box) {
    if (i < 0) return start == 0 ? 0 : -1;
    if (i >= size) return start + size == box ? size - 1 : -1;
    return i;
  };
  const auto rgba = [](uint32_t argb) { return (argb & 0xff00ff00) | (argb & 0xff) << 16 | (argb >> 16 & 0xff); };
  std::vector<uint32_t> all;
  all.reserve(size_t(width + 2) * size_t(height + 2));
  for (int row = -1; row <= height; row++)
    for (int column = -1; column <= width; column++) {
      const int x = source(column, picture.left, width, picture.width), y = source(row, picture.top, height, picture.height);
      all.push_back(x >= 0 && y >= 0 ? rgba(pixels[y * stride + x]) : 0);
    }
  return all;
}

std::string packed(const std::vector<uint32_t>& pixels) {
  const std::unique_ptr<ZSTD_CCtx, decltype(&ZSTD_freeCCtx)> packer(ZSTD_createCCtx(), ZSTD_freeCCtx);
  ZSTD_CCtx_setParameter(packer.get(), ZSTD_c_compressionLevel, kLevel);
  ZSTD_CCtx_setParameter(packer.get(), ZSTD_c_checksumFlag, 1);
  const size_t size = pixels.size() * sizeof(uint32_t);
  std::string data(ZSTD_compressBound(size), '\0');
  const size_t length = ZSTD_compress2(packer.get(), data.data(), data.size(), pixels.data(), size);
  if (ZSTD_isError(length)) throw std::runtime_error(fmt::format("can't pack a picture: {}", ZSTD_getErrorName(length)));
  data.resize(length);
  return data;
}

std::string frame(const Painted& picture) {
  std::string text = fmt::format("\"at\": [0, 0, {}, {}]", picture.inkWidth(), picture.inkHeight());
  if (picture.left || picture.top || picture.inkWidth() != picture.width || picture.inkHeight() != picture.height)
    text += fmt::format(", \"trim\": [{}, {}], \"size\": [{}, {}]", picture.left, picture.top, picture.width, picture.height);
  if (!picture.centre.empty()) text += fmt::format(", \"centre\": [{}]", fmt::join(picture.centre, ", "));
  return text;
}

}  // namespace

void writePictures(const std::vector<Painted>& pictures, const std::filesystem::path& folder) {
  std::vector<std::string> all(pictures.size());
  inParallel(all.size(), [&](size_t i) { all[i] = packed(withRim(pictures[i])); });

  std::ofstream pixels(folder / "pictures.zst", std::ios::binary), table(folder / "pages.json", std::ios::binary);
  size_t from = 0;
  std::vector<std::string> frames;
  for (size_t i = 0; i < all.size(); from += all[i++].size()) {
    pixels << all[i];
    for (const std::string& name : pictures[i].names)
      frames.push_back(fmt::format("\"{}\": {{\"packed\": [{}, {}], {}}}", name, from, all[i].size(), frame(pictures[i])));
  }
  std::sort(frames.begin(), frames.end());
  table << fmt::format("{{\"packed\": \"pictures.zst\", \"frames\": {{\n{}\n}}}}\n", fmt::join(frames, ",\n"));
  if (!pixels.flush() || !table.flush()) throw std::runtime_error(fmt::format("can't write into {}", folder.string()));
}
