#include "engine/draw/stretch.h"

#if defined(__x86_64__)
#include <immintrin.h>

#include <algorithm>

namespace {

using Share = Stretcher::Share;
constexpr int kAtOnce = 8;                                 // pixels

[[gnu::target("avx2")]] __m256i load(const void* from) { return _mm256_loadu_si256(static_cast<const __m256i*>(from)); }
[[gnu::target("avx2")]] void store(void* to, __m256i values) { _mm256_storeu_si256(static_cast<__m256i*>(to), values); }
[[gnu::target("avx2")]] __m256i twice(const void* from) { return _mm256_broadcastsi128_si256(_mm_loadu_si128(static_cast<const __m128i*>(from))); }

[[gnu::target("avx2")]] __m256i product(__m256i one, __m256i other) {         // of 16 bits a colour, each from 0 to 255
  return _mm256_mulhi_epu16(_mm256_add_epi16(_mm256_mullo_epi16(one, other), _mm256_set1_epi16(128)), _mm256_set1_epi16(257));
}

struct Factors {                                           // of 16 bits a colour, for each pixel
  __m256i alpha, color;
  bool fades, dyes;
};

[[gnu::target("avx2")]] __m256i tinted(__m256i ink, const Factors& by) {
  const __m256i zero = _mm256_setzero_si256();
  __m256i low = _mm256_unpacklo_epi8(ink, zero), high = _mm256_unpackhi_epi8(ink, zero);
  if (by.fades) low = product(low, by.alpha), high = product(high, by.alpha);
  if (by.dyes) {
    low = _mm256_srli_epi16(_mm256_mullo_epi16(low, by.color), 8);
    high = _mm256_srli_epi16(_mm256_mullo_epi16(high, by.color), 8);
  }
  return _mm256_packus_epi16(low, high);
}

[[gnu::target("avx2")]] __m256i shining(__m256i ink, __m256i below) {         // through the ink
  const __m256i alpha = _mm256_shufflehi_epi16(_mm256_shufflelo_epi16(ink, 0xff), 0xff);
  return product(below, _mm256_xor_si256(alpha, _mm256_set1_epi16(255)));
}

[[gnu::target("avx2")]] __m256i over(__m256i ink, __m256i below) {
  const __m256i zero = _mm256_setzero_si256();
  const __m256i low = shining(_mm256_unpacklo_epi8(ink, zero), _mm256_unpacklo_epi8(below, zero));
  const __m256i high = shining(_mm256_unpackhi_epi8(ink, zero), _mm256_unpackhi_epi8(below, zero));
  return _mm256_adds_epu8(ink, _mm256_packus_epi16(low, high));
}

int shareOf(int64_t at) { return static_cast<int>(at >> 9 & 127); }   // of the next pixel

// At least four pixels. next: how far it is to the line after these.
[[gnu::target("avx2")]] void mixLines(const uint32_t* upper, const uint32_t* lower, int share, int count, uint16_t* to, ptrdiff_t next) {
  constexpr int kAhead = 6;                                // lines: few pictures lie in the cache when they are drawn again
  const __m256i above = _mm256_set1_epi16(static_cast<int16_t>(128 - share)), below = _mm256_set1_epi16(static_cast<int16_t>(share));
  const auto* const last = upper + count - 4;
  for (;; upper += 4, lower += 4, to += 16) {
    if (upper > last) {                                    // some once more, for beyond the end may be nothing
      const auto back = upper - last;
      upper -= back, lower -= back, to -= back * 4;
    }
    _mm_prefetch(reinterpret_cast<const char*>(reinterpret_cast<uintptr_t>(lower) + static_cast<uintptr_t>(next * kAhead * 4)), _MM_HINT_T0);
    const __m256i one = _mm256_cvtepu8_epi16(_mm_loadu_si128(reinterpret_cast<const __m128i*>(upper)));
    const __m256i other = _mm256_cvtepu8_epi16(_mm_loadu_si128(reinterpret_cast<const __m128i*>(lower)));
    store(to, _mm256_add_epi16(_mm256_mullo_epi16(one, above), _mm256_mullo_epi16(other, below)));
    if (upper == last) return;
  }
}

// A pixel, and the fourth after it.
[[gnu::target("avx2")]] __m256i mixed(const uint16_t* line, const Share* of) {
  const __m256i both = _mm256_blend_epi32(twice(line + of[0].column * 4), twice(line + of[4].column * 4), 0xf0);
  const __m256i shares = _mm256_blend_epi32(_mm256_set1_epi32(of[0].both), _mm256_set1_epi32(of[4].both), 0xf0);
  return _mm256_srli_epi32(_mm256_madd_epi16(_mm256_unpacklo_epi16(both, _mm256_unpackhi_epi64(both, both)), shares), 14);
}

[[gnu::target("avx2")]] __m256i inkOf(const uint16_t* line, const Share* of, const Factors& tint) {
  const __m256i ink =
      _mm256_packus_epi16(_mm256_packs_epi32(mixed(line, of), mixed(line, of + 1)), _mm256_packs_epi32(mixed(line, of + 2), mixed(line, of + 3)));
  return tint.fades || tint.dyes ? tinted(ink, tint) : ink;
}

[[gnu::target("avx2")]] void drawLine(const uint16_t* line, const Share* of, const Factors& tint, int count, uint32_t* to) {
  for (; count >= kAtOnce; count -= kAtOnce, of += kAtOnce, to += kAtOnce) {
    const __m256i ink = inkOf(line, of, tint);
    if (_mm256_testz_si256(ink, ink)) continue;
    const bool isSolid = _mm256_testc_si256(ink, _mm256_set1_epi32(static_cast<int>(0xff000000)));
    store(to, isSolid ? ink : over(ink, load(to)));
  }
  if (count == 0) return;
  uint32_t rest[kAtOnce]{};
  std::copy_n(to, count, rest);
  store(rest, over(inkOf(line, of, tint), load(rest)));
  std::copy_n(rest, count, to);
}

[[gnu::target("avx2")]] void drawLines(const uint32_t* from, int wide, Stretcher::Way down, const Stretcher::Tint& tint,
                                       const std::vector<Share>& shares, std::vector<uint16_t>& line, int width, int height, uint32_t* to,
                                       int pitch) {
  const auto& [blue, green, red, alpha] = tint.color;
  const auto color = static_cast<int64_t>(blue | uint64_t{green} << 16 | uint64_t{red} << 32 | uint64_t{alpha} << 48);
  const Factors factors{_mm256_set1_epi16(static_cast<int16_t>(tint.alpha)), _mm256_set1_epi64x(color), tint.alpha < 255,
                        tint.color != Stretcher::Tint().color};
  for (int y = 0; y < height; ++y, to += pitch) {
    const int64_t at = down.at(y);
    const uint32_t* const upper = from + (at >> 16) * wide;
    mixLines(upper, upper + wide, shareOf(at), static_cast<int>(line.size() / 4), line.data(), down.step < 0 ? -wide : wide);
    drawLine(line.data(), shares.data(), factors, width, to);
  }
}

}  // namespace

bool Stretcher::works() { return __builtin_cpu_supports("avx2"); }

bool Stretcher::draw(const Pixels& from, Way across, Way down, const Tint& tint, int width, int height, uint32_t* to, int pitch) {
  const auto ends = [](Way way, int length) { return std::minmax({way.at(0) >> 16, way.at(length - 1) >> 16}); };
  const auto [left, right] = ends(across, width);
  const auto [top, bottom] = ends(down, height);
  const auto columns = static_cast<int>(right - left) + 2;
  if (left < 0 || top < 0 || right + 1 >= from.width || bottom + 1 >= from.height || columns < 4) return false;
  shares.clear();
  for (int x = 0; x < width; ++x) {
    const int64_t at = across.at(x);
    shares.push_back({static_cast<int>((at >> 16) - left), (128 - shareOf(at)) | shareOf(at) << 16});
  }
  shares.resize(shares.size() + kAtOnce, shares.back());
  line.resize(static_cast<size_t>(columns) * 4);
  drawLines(from.rgba.data() + left, from.width, down, tint, shares, line, width, height, to, pitch);
  return true;
}

#else
bool Stretcher::works() { return false; }
bool Stretcher::draw(const Pixels&, Way, Way, const Tint&, int, int, uint32_t*, int) { return false; }
#endif
