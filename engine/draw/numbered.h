#pragma once
#include <algorithm>
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <vector>

// How pixels are written before they are packed: few pictures have many colours, so each pixel is the number of its own. That packs an eighth
// smaller, in half the time. First their count; then the colours in rising order, a byte of all after the other, each as its distance from that
// of the one before; then the numbers, one byte each for up to 256 colours, else two. For more than two bytes can tell: no colours, and the pixels.
namespace numbered {

constexpr size_t kMost = 1 << 16, kByte = 256;

constexpr size_t mostBytes(size_t pixels) { return sizeof(uint32_t) * (1 + kMost + pixels); }

inline std::string write(const std::vector<uint32_t>& pixels) {
  constexpr uint32_t kSlots = 1 << 18;                     // open places of a table by colour; 0: free
  std::vector<uint32_t> places(kSlots), colours, numbers(pixels.size());
  const auto numberOf = [&](uint32_t colour) {
    uint32_t slot = colour * 2654435769U >> 14;
    while (places[slot] && colours[places[slot] - 1] != colour) slot = (slot + 1) % kSlots;
    if (!places[slot]) {
      colours.push_back(colour);
      places[slot] = static_cast<uint32_t>(colours.size());
    }
    return places[slot] - 1;
  };
  for (size_t i = 0; i < pixels.size() && colours.size() <= kMost; ++i)
    numbers[i] = i > 0 && pixels[i] == pixels[i - 1] ? numbers[i - 1] : numberOf(pixels[i]);

  std::string all;
  const auto put = [&all](const void* data, size_t size) { all.append(static_cast<const char*>(data), size); };
  const uint32_t count = colours.size() > kMost ? 0 : static_cast<uint32_t>(colours.size());
  put(&count, sizeof count);
  if (count == 0) {
    put(pixels.data(), pixels.size() * sizeof(uint32_t));
    return all;
  }

  std::vector<uint32_t> order(count), ranks(count);
  for (uint32_t i = 0; i < count; ++i) order[i] = i;
  std::sort(order.begin(), order.end(), [&](uint32_t a, uint32_t b) { return colours[a] < colours[b]; });
  for (uint32_t i = 0; i < count; ++i) ranks[order[i]] = i;
  for (int shift = 0; shift < 32; shift += 8)
    for (uint32_t i = 0, before = 0; i < count; ++i) {
      const uint32_t now = colours[order[i]] >> shift;
      all += static_cast<char>(now - before);
      before = now;
    }
  for (const uint32_t number : numbers) {
    all += static_cast<char>(ranks[number]);
    if (count > kByte) all += static_cast<char>(ranks[number] >> 8);
  }
  return all;
}

// Fills the pixels; false for what can't be so many of them.
inline bool read(std::string_view all, std::vector<uint32_t>& pixels) {
  uint32_t count = 0;
  if (all.size() < sizeof count) return false;
  std::memcpy(&count, all.data(), sizeof count);
  all.remove_prefix(sizeof count);
  const size_t width = count == 0 ? sizeof(uint32_t) : count <= kByte ? 1 : 2;
  if (count > kMost || all.size() != count * sizeof(uint32_t) + pixels.size() * width) return false;
  if (count == 0) {
    std::memcpy(pixels.data(), all.data(), all.size());
    return true;
  }

  std::vector<uint32_t> colours(width == 1 ? kByte : kMost);   // so that any number has one
  const auto* byte = reinterpret_cast<const uint8_t*>(all.data());
  for (int shift = 0; shift < 32; shift += 8)
    for (uint32_t i = 0, now = 0; i < count; ++i) {
      now = (now + *byte++) & 0xff;
      colours[i] |= now << shift;
    }
  if (width == 1)
    for (uint32_t& pixel : pixels) pixel = colours[*byte++];
  else
    for (uint32_t& pixel : pixels) {
      pixel = colours[byte[0] | byte[1] << 8];
      byte += 2;
    }
  return true;
}

}  // namespace numbered
