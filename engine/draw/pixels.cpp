#include "engine/draw/pixels.h"

#include <SDL_image.h>
#include <zstd.h>

#include <memory>
#include <string_view>

#include "engine/data/bytes.h"
#include "engine/data/files.h"
#include "engine/draw/atlas.h"
#include "engine/draw/numbered.h"

namespace {
struct FreeSurface {
  void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

bool fits(int64_t width, int64_t height, int most = Atlas::kLargest) { return width > 0 && height > 0 && width <= most && height <= most; }

// A JPG file is a row of parts, each with its length; one of them begins with the picture's height and width.
std::string_view jpgFrame(std::string_view bytes) {
  for (size_t at = 2; at + 4 <= bytes.size();) {
    const auto kind = static_cast<uint8_t>(bytes[at + 1]);
    if (kind >= 0xc0 && kind <= 0xcf && kind != 0xc4 && kind != 0xc8 && kind != 0xcc) return bytes.substr(std::min(at + 5, bytes.size()), 4);
    at += kind == 0xff ? 1 : 2 + (readUint32(bytes.substr(at)) & 0xffff);   // more than one 0xff fills up
  }
  return {};
}

// Told by the first bytes, before room is made for the pixels.
Size sizeOf(std::string_view bytes) {
  int64_t width = 0, height = 0;
  if (bytes.starts_with("\x89PNG\r\n\x1a\n") && bytes.size() >= 24) {
    width = readUint32(bytes.substr(16));
    height = readUint32(bytes.substr(20));
  } else if (bytes.starts_with("\xff\xd8")) {
    const std::string_view frame = jpgFrame(bytes);
    if (frame.size() == 4) {
      height = readUint32(frame) >> 16;
      width = readUint32(frame) & 0xffff;
    }
  }
  return fits(width, height) ? Size{static_cast<float>(width), static_cast<float>(height)} : Size{};
}
}  // namespace

// Looks at cells first: each keeps how many solid ones stand above it, and every row is a skyline, in which a large box is found. That then
// grows by single pixels.
Rect solidBox(const Pixels& all) {
  constexpr int kCell = 8;
  const auto isSolid = [&](int left, int top, int right, int bottom) {
    for (int y = top; y < bottom; ++y)
      for (int x = left; x < right; ++x)
        if (all.at(x, y) < 0xff000000) return false;
    return true;
  };
  const int across = all.width / kCell, down = all.height / kCell;
  std::vector<int> heights(static_cast<size_t>(across) + 1), rising;   // the last ends each row
  int left = 0, top = 0, right = 0, bottom = 0;
  for (int row = 0; row < down; ++row) {
    rising.clear();
    for (int column = 0; column <= across; ++column) {
      const auto heightAt = [&](int at) -> int& { return heights[static_cast<size_t>(at)]; };
      int& height = heightAt(column);
      const int x = column * kCell, y = row * kCell;
      height = column < across && isSolid(x, y, x + kCell, y + kCell) ? height + 1 : 0;
      while (!rising.empty() && heightAt(rising.back()) >= height) {
        const int its = heightAt(rising.back()) * kCell;
        rising.pop_back();
        const int from = rising.empty() ? 0 : (rising.back() + 1) * kCell;
        if ((x - from) * its > (right - left) * (bottom - top)) {
          left = from;
          right = x;
          top = y + kCell - its;
          bottom = y + kCell;
        }
      }
      rising.push_back(column);
    }
  }
  if (left == right) return {};
  while (left > 0 && isSolid(left - 1, top, left, bottom)) --left;
  while (right < all.width && isSolid(right, top, right + 1, bottom)) ++right;
  while (top > 0 && isSolid(left, top - 1, right, top)) --top;
  while (bottom < all.height && isSolid(left, bottom, right, bottom + 1)) ++bottom;
  const auto within = [](int side, int edge) { return side == edge ? 0 : 0.5f; };   // smoothing mixes the next pixel in
  const float x = static_cast<float>(left) + within(left, 0), y = static_cast<float>(top) + within(top, 0);
  return {x, y, static_cast<float>(right) - within(right, all.width) - x, static_cast<float>(bottom) - within(bottom, all.height) - y};
}

Pixels withoutEdge(const Pixels& whole) {
  if (whole.width < 3 || whole.height < 3) return {};
  Pixels inner{whole.width - 2, whole.height - 2, {}};
  inner.rgba.reserve(static_cast<size_t>(inner.width) * static_cast<size_t>(inner.height));
  for (int y = 1; y <= inner.height; ++y) {
    const auto from = whole.rgba.begin() + static_cast<ptrdiff_t>(y) * whole.width + 1;
    inner.rgba.insert(inner.rgba.end(), from, from + inner.width);
  }
  return inner;
}

Pixels halved(const Pixels& whole) {
  constexpr uint32_t kOdd = 0x00ff00ff, kHalf = 0x00020002;   // two of the four bytes at a time, and rounding
  const int width = (whole.width + 1) / 2, height = (whole.height + 1) / 2;
  Pixels half{width, height, std::vector<uint32_t>(static_cast<size_t>(width) * static_cast<size_t>(height))};
  const auto mean = [](uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
    const uint32_t low = (a & kOdd) + (b & kOdd) + (c & kOdd) + (d & kOdd) + kHalf;
    const uint32_t high = (a >> 8 & kOdd) + (b >> 8 & kOdd) + (c >> 8 & kOdd) + (d >> 8 & kOdd) + kHalf;
    return (low >> 2 & kOdd) | (high >> 2 & kOdd) << 8;
  };
  uint32_t* to = half.rgba.data();
  for (int y = 0; y < whole.height; y += 2) {
    const uint32_t* const upper = whole.rgba.data() + static_cast<ptrdiff_t>(y) * whole.width;
    const uint32_t* const lower = y + 1 < whole.height ? upper + whole.width : upper;
    for (int x = 0; x + 1 < whole.width; x += 2) *to++ = mean(upper[x], upper[x + 1], lower[x], lower[x + 1]);
    if (whole.width % 2) *to++ = mean(upper[whole.width - 1], upper[whole.width - 1], lower[whole.width - 1], lower[whole.width - 1]);
  }
  return half;
}

Size imageSize(std::string_view path) {
  std::string head(24, '\0');
  std::ifstream(std::string(path), std::ios::binary).read(head.data(), static_cast<std::streamsize>(head.size()));
  return sizeOf(head.starts_with("\xff\xd8") ? Files::read(path).value_or("") : head);
}

Pixels readImage(std::string_view path) {
  const std::string bytes = Files::read(path).value_or("");
  if (sizeOf(bytes).width < 1) return {};
  const Surface read(IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), 1));
  const Surface surface(read ? SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0) : nullptr);
  if (!surface || !fits(surface->w, surface->h)) return {};
  Pixels all{surface->w, surface->h, std::vector<uint32_t>(static_cast<size_t>(surface->w) * static_cast<size_t>(surface->h))};
  auto* to = reinterpret_cast<uint8_t*>(all.rgba.data());
  for (int y = 0; y < surface->h; ++y) {
    const auto* from = static_cast<const uint8_t*>(surface->pixels) + static_cast<ptrdiff_t>(y) * surface->pitch;
    for (int x = 0; x < surface->w; ++x, from += 4, to += 4) {
      const unsigned alpha = from[3];
      for (int i = 0; i < 3; ++i) to[i] = static_cast<uint8_t>((from[i] * alpha + 127) / 255);
      to[3] = from[3];
    }
  }
  return all;
}

PackedPixels::PackedPixels(const std::string& path) : file(path, std::ios::binary | std::ios::ate) {
  length = std::max<int64_t>(0, file ? static_cast<int64_t>(file.tellg()) : 0);
}

Pixels PackedPixels::read(const Place& place) {
  static const std::unique_ptr<ZSTD_DCtx, decltype(&ZSTD_freeDCtx)> unpacker(ZSTD_createDCtx(), ZSTD_freeDCtx);
  if (place.from < 0 || place.length <= 0 || place.length > length - place.from || !fits(place.width, place.height, Atlas::kPage)) return {};
  const auto packedSize = static_cast<size_t>(place.length);
  const auto packed = std::make_unique_for_overwrite<char[]>(packedSize);
  file.clear();
  file.seekg(place.from);
  if (!file.read(packed.get(), place.length)) return {};
  const size_t count = static_cast<size_t>(place.width) * static_cast<size_t>(place.height);
  const size_t size = ZSTD_getFrameContentSize(packed.get(), packedSize);    // what is no frame tells more than any picture has
  if (size > numbered::mostBytes(count)) return {};
  const auto bytes = std::make_unique_for_overwrite<char[]>(size);
  Pixels all{place.width, place.height, std::vector<uint32_t>(count)};
  const bool whole = ZSTD_decompressDCtx(unpacker.get(), bytes.get(), size, packed.get(), packedSize) == size;
  return whole && numbered::read({bytes.get(), size}, all.rgba) ? std::move(all) : Pixels{};
}
