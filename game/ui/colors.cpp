#include "game/ui/colors.h"

#include <charconv>

#include "engine/log.h"
#include "game/core/texts.h"

Color Colors::hero(int64_t quality) {
  static constexpr Palette all{WHITE, WHITE, {0, 206, 252}, {0, 255, 0}, {255, 205, 4}, {253, 51, 47}, {203, 102, 255}};
  return all[quality];
}

Color Colors::heroStar(int64_t quality) {
  static constexpr Palette all{WHITE, WHITE, {5, 194, 228}, {147, 228, 5}, {226, 208, 61}, DarkWindowTxtColor::RED, {246, 62, 253}};
  return all[quality];
}

Color Colors::equip(int64_t quality) {
  if (quality < 0 || quality > 6) Errors::handle("colors", fmt::format("no equipment has the quality {}", quality), Errors::Harm::Slight);
  return QUA_CLR[quality];
}

Color Colors::state(int64_t state) { return state >= 1 && state <= 3 ? STATE_CLR[state] : WHITE; }

Color Colors::paperLowColor(int64_t quality) {
  static constexpr Color gold{120, 101, 10};               // the one that differs from the other texts on parchment
  return quality == 4 ? gold : LightWindowTxtColorByQua[quality];
}

Color Colors::paperDarkColor(int64_t quality) { return DarkWindowTxtColorByQua[quality >= 1 && quality <= 6 ? quality : 1]; }

Color Colors::xColor(int64_t quality) {
  static constexpr Palette all{WHITE, WHITE, {0, 160, 255}, {0, 255, 51}, {255, 204, 0}, {255, 51, 51}, {204, 102, 255}};
  return all[quality];
}

Color Colors::HexToRGB(std::string_view text) {
  if (text.size() != 6) return WHITE;
  const auto pair = [&](size_t at) -> uint8_t {
    uint8_t value = 0;
    const char* end = text.data() + at + 2;
    return std::from_chars(text.data() + at, end, value, 16).ptr == end ? value : 0;
  };
  return {pair(0), pair(2), pair(4)};
}

Color Colors::HexToRGB2(std::string_view text) { return text.size() == 7 ? HexToRGB(text.substr(1)) : WHITE; }

std::string QUA_CLR_STR(int64_t quality) {
  static constexpr const char* kWords[] = {"白", "蓝", "绿", "金", "红", "紫"};
  return quality >= 1 && quality <= 6 ? tr(kWords[quality - 1]) : "";
}
