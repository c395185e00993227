#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// Whole numbers of four bytes, the highest first, as files and networks keep them.
constexpr uint32_t readUint32(std::string_view bytes) {    // of the first four
  const auto at = [&](size_t i) { return uint32_t{static_cast<unsigned char>(bytes[i])}; };
  return at(0) << 24 | at(1) << 16 | at(2) << 8 | at(3);
}
inline void addUint32(std::string& bytes, uint32_t number) {
  for (const int shift : {24, 16, 8, 0}) bytes += static_cast<char>(number >> shift);
}
