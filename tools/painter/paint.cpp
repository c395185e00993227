#include "tools/painter/paint.h"

#include <fmt/format.h>
#include <fontconfig/fontconfig.h>
#include <gdk-pixbuf/gdk-pixbuf.h>
#include <librsvg/rsvg.h>
#include <link.h>
#include <zstd.h>

#include <algorithm>
#include <array>
#include <cstring>
#include <map>
#include <set>
#include <stdexcept>

#include "engine/draw/numbered.h"
#include "tools/painter/cache.h"
#include "tools/painter/parallel.h"

namespace fs = std::filesystem;
namespace {

std::string takeMessage(GError* error) {
  const std::string message = error ? error->message : "unknown fault";
  g_clear_error(&error);
  return message;
}

Surface surfaceOf(int width, int height) { return {cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height), cairo_surface_destroy}; }

uint32_t* rowOf(const Surface& surface, int y) {
  return reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface.get()) + ptrdiff_t(y) * cairo_image_surface_get_stride(surface.get()));
}

// Colours keep seven bits, and the last repeats the first, so that white stays white: nobody sees it, and a fifth less is packed.
uint32_t rounded(uint32_t rgba) { return (rgba & 0xfffefefeU) | (rgba >> 7 & 0x00010101U); }

// With a rim of a point, which repeats the edge where the picture fills its box, so that it stays sharp when it is stretched.
std::vector<uint32_t> withRim(const Painted& picture, const Surface& drawn, int margin) {
  const int fine = picture.fine, wide = picture.inkWidth * fine, high = picture.inkHeight * fine;
  const auto source = [](int i, int start, int size, int box) {
    if (i < 0) return start == 0 ? 0 : -1;
    if (i >= size) return start + size == box ? size - 1 : -1;
    return i;
  };
  const size_t width = size_t(wide + 2 * fine);
  std::vector<uint32_t> all(width * size_t(high + 2 * fine));
  for (int row = -fine; row < high + fine; row++) {
    const int y = source(row, picture.top * fine, high, picture.height * fine);
    if (y < 0) continue;
    const uint32_t* const from = rowOf(drawn, (margin + picture.top) * fine + y) + (margin + picture.left) * fine;
    uint32_t* const to = &all[width * size_t(row + fine) + size_t(fine)];
    std::transform(from, from + wide, to, [](uint32_t argb) { return rounded(swapped(argb)); });
    for (int rim = 1; rim <= fine; rim++)
      for (const int at : {-rim, wide - 1 + rim})
        if (const int x = source(at, picture.left * fine, wide, picture.width * fine); x >= 0) to[at] = to[x];
  }
  return all;
}

std::string packed(const std::vector<uint32_t>& pixels) {
  constexpr int kLevel = 7, kShortest = 4;                 // higher ones take many times as long to make a hundredth less
  const std::unique_ptr<ZSTD_CCtx, decltype(&ZSTD_freeCCtx)> packer(ZSTD_createCCtx(), ZSTD_freeCCtx);
  ZSTD_CCtx_setParameter(packer.get(), ZSTD_c_compressionLevel, kLevel);
  ZSTD_CCtx_setParameter(packer.get(), ZSTD_c_minMatch, kShortest);
  ZSTD_CCtx_setParameter(packer.get(), ZSTD_c_checksumFlag, 1);
  const std::string bytes = numbered::write(pixels);
  std::string data(ZSTD_compressBound(bytes.size()), '\0');
  const size_t length = ZSTD_compress2(packer.get(), data.data(), data.size(), bytes.data(), bytes.size());
  if (ZSTD_isError(length)) throw std::runtime_error(fmt::format("can't pack a picture: {}", ZSTD_getErrorName(length)));
  data.resize(length);
  return data;
}

// The picture without its empty edges. Its box lies in the drawn surface with a margin of so many points.
Painted cut(const Drawing& drawing, const Surface& drawn, int margin) {
  const int fine = drawing.fine;
  const int width = cairo_image_surface_get_width(drawn.get()), height = cairo_image_surface_get_height(drawn.get());
  int left = width, right = 0, top = height, bottom = 0;
  for (int y = 0; y < height; y++) {
    const uint32_t *const row = rowOf(drawn, y), *const end = row + width;
    const auto seen = [](uint32_t argb) { return argb >> 24 > 2; };        // less is the faint end of a shadow
    const uint32_t* const first = std::find_if(row, end, seen);
    if (first == end) continue;
    const uint32_t* last = end;
    while (!seen(last[-1])) last--;
    left = std::min(left, int(first - row));
    right = std::max(right, int(last - row));
    top = std::min(top, y);
    bottom = y + 1;
  }
  if (right == 0) throw std::runtime_error(fmt::format("{}: nothing can be seen", drawing.name));
  left /= fine;                                            // whole points
  top /= fine;
  right = (right + fine - 1) / fine;
  bottom = (bottom + fine - 1) / fine;
  Painted picture{{drawing.name},
                  width / fine - 2 * margin,
                  height / fine - 2 * margin,
                  fine,
                  drawing.centre,
                  left - margin,
                  top - margin,
                  right - left,
                  bottom - top,
                  {}};
  picture.packed = packed(withRim(picture, drawn, margin));
  return picture;
}

Painted paint(const Drawing& drawing) {
  GError* error = nullptr;
  const std::shared_ptr<RsvgHandle> handle(rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(drawing.svg.data()), drawing.svg.size(), &error),
                                           [](RsvgHandle* h) {
                                             if (h) g_object_unref(h);
                                           });
  if (!handle) throw std::runtime_error(fmt::format("{}: {}", drawing.name, takeMessage(error)));
  const int width = (drawing.width + 2 * kBleed) * drawing.fine, height = (drawing.height + 2 * kBleed) * drawing.fine;
  const Surface surface = surfaceOf(width, height);
  const std::shared_ptr<cairo_t> cairo(cairo_create(surface.get()), cairo_destroy);
  const RsvgRectangle all{0, 0, double(width), double(height)};
  if (!rsvg_handle_render_document(handle.get(), cairo.get(), &all, &error))
    throw std::runtime_error(fmt::format("{}: {}", drawing.name, takeMessage(error)));
  cairo_surface_flush(surface.get());
  return cut(drawing, surface, kBleed);
}

Painted load(const Drawing& drawing) {
  GError* error = nullptr;
  const std::shared_ptr<GdkPixbuf> picture(gdk_pixbuf_new_from_file(drawing.finished.c_str(), &error), [](GdkPixbuf* p) {
    if (p) g_object_unref(p);
  });
  if (!picture) throw std::runtime_error(fmt::format("{}: {}", drawing.finished.string(), takeMessage(error)));
  const int width = gdk_pixbuf_get_width(picture.get()), height = gdk_pixbuf_get_height(picture.get()),
            channels = gdk_pixbuf_get_n_channels(picture.get());
  if (width > kLargest || height > kLargest)
    throw std::runtime_error(fmt::format("{}: more than {} pixels wide or high", drawing.finished.string(), kLargest));
  const Surface surface = surfaceOf(width, height);
  for (int y = 0; y < height; y++) {
    const uint8_t* from = gdk_pixbuf_read_pixels(picture.get()) + size_t(y) * gdk_pixbuf_get_rowstride(picture.get());
    uint32_t* to = rowOf(surface, y);
    for (int x = 0; x < width; x++, from += channels) {
      const uint32_t alpha = channels == 4 ? from[3] : 255;
      const auto times = [&](uint32_t colour) { return (colour * alpha + 127) / 255; };
      to[x] = alpha << 24 | times(from[0]) << 16 | times(from[1]) << 8 | times(from[2]);
    }
  }
  return cut(drawing, surface, 0);
}

// What decides the pixels of a drawing beside its text: this file, the libraries by their versions, and the fonts.
std::string surroundings() {
  std::set<std::string> all{PAINTING};
  const auto library = [](dl_phdr_info* info, size_t, void* found) {
    std::error_code error;
    const fs::path file = fs::canonical(info->dlpi_name, error);
    if (!error) static_cast<std::set<std::string>*>(found)->insert(fmt::format("{} {}", file.filename().string(), fs::file_size(file)));
    return 0;
  };
  dl_iterate_phdr(library, &all);
  const FcFontSet* const fonts = FcInit() ? FcConfigGetFonts(nullptr, FcSetSystem) : nullptr;
  for (int i = 0; fonts && i < fonts->nfont; i++) {
    FcChar8* file = nullptr;
    int version = 0;
    if (FcPatternGetString(fonts->fonts[i], FC_FILE, 0, &file) != FcResultMatch) continue;
    FcPatternGetInteger(fonts->fonts[i], FC_FONTVERSION, 0, &version);
    all.insert(fmt::format("{} {}", reinterpret_cast<const char*>(file), version));
  }
  return fmt::format("{}\n", fmt::join(all, "\n"));
}

// What the cache keeps of a picture: the place of its pixels, and they themselves.
using Place = std::array<int, 4>;

std::string kept(const Painted& picture) {
  const Place place{picture.left, picture.top, picture.inkWidth, picture.inkHeight};
  return std::string(reinterpret_cast<const char*>(place.data()), sizeof place) + picture.packed;
}

Painted known(const Drawing& drawing, const std::string& data) {
  Place place{};
  std::memcpy(place.data(), data.data(), sizeof place);
  return {{drawing.name}, drawing.width, drawing.height, drawing.fine, drawing.centre,
          place[0],       place[1],      place[2],       place[3],     data.substr(sizeof place)};
}

}  // namespace

std::vector<Painted> paintAll(const std::vector<Drawing>& drawings) {
  std::map<std::string_view, size_t> places;
  std::vector<std::vector<const Drawing*>> groups;
  for (const Drawing& drawing : drawings) {
    const auto [place, isNew] = places.try_emplace(drawing.svg, groups.size());
    if (isNew || drawing.svg.empty()) groups.emplace_back();
    (drawing.svg.empty() ? groups.back() : groups[place->second]).push_back(&drawing);
  }
  Cache cache;
  const std::string around = surroundings();
  const auto drawn = [&](const Drawing& drawing) {
    const std::string key = around + drawing.svg;
    if (const auto data = cache.find(key)) return known(drawing, *data);
    Painted picture = paint(drawing);
    cache.keep(key, kept(picture));
    return picture;
  };
  std::vector<Painted> painted(groups.size());
  inParallel(groups.size(), [&](size_t i) {
    const Drawing& first = *groups[i][0];
    painted[i] = first.svg.empty() ? load(first) : drawn(first);
    for (size_t k = 1; k < groups[i].size(); k++) painted[i].names.push_back(groups[i][k]->name);
  });
  return painted;
}
