/*
 * Decodes UTF-8 one sign at a time and rebuilds a text from it, with U+FFFD in place of what can't
 * be read.
 */
#include "engine/signs.h"

#include <cstdint>

char32_t takeSign(std::string_view text, size_t& at) {
  const auto first = static_cast<uint8_t>(text[at++]);
  if (first < 0x80) return first;
  if (first < 0xc2 || first > 0xf4) return 0xfffd;
  const int more = first < 0xe0 ? 1 : first < 0xf0 ? 2 : 3;   // bytes that follow
  char32_t sign = first & (0x3f >> more);
  for (int i = 0; i < more; ++i, ++at) {
    // The byte that breaks a sign is not consumed, so it is read afresh as a first byte.
    if (at == text.size() || (text[at] & 0xc0) != 0x80) return 0xfffd;
    sign = sign << 6 | (text[at] & 0x3f);
  }
  // Forms longer than needed are refused: e0 80 80 gives 0, below 0x800.
  const char32_t least = more == 3 ? 0x10000 : more == 2 ? 0x800 : 0x80;
  return sign < least || sign > 0x10ffff || (sign >= 0xd800 && sign < 0xe000) ? 0xfffd : sign;
}

std::string validText(std::string_view bytes) {
  std::string valid;
  valid.reserve(bytes.size());
  for (size_t at = 0; at < bytes.size();) {
    const size_t first = at;
    if (takeSign(bytes, at) == 0xfffd)
      valid += "\ufffd";
    else
      valid += bytes.substr(first, at - first);
  }
  return valid;
}
