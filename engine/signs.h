#pragma once
#include <string>
#include <string_view>

// Texts are UTF-8: a sign takes up to four bytes.
char32_t takeSign(std::string_view text, size_t& at);      // one sign; broken bytes read as U+FFFD
std::string validText(std::string_view bytes);             // broken UTF-8 becomes signs that can be drawn
