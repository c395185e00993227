#pragma once
#include <algorithm>
#include <array>
#include <initializer_list>
#include <string>
#include <string_view>

#include "engine/basics.h"

// The colours that code gives to texts; layouts have theirs in res/theme.json.
// Qualities: 1 white, 2 blue, 3 green, 4 gold, 5 red, 6 purple; 0 is grey where a palette has it.

// Colours by number. The first one is that of 0, and of every number without a colour of its own.
class Palette {
 public:
  constexpr Palette(std::initializer_list<Color> all) : count(static_cast<int64_t>(all.size())) { std::ranges::copy(all, colors.begin()); }
  constexpr Color operator[](int64_t number) const { return colors[static_cast<size_t>(number > 0 && number < count ? number : 0)]; }

 private:
  std::array<Color, 9> colors;
  int64_t count;
};

namespace Colors {
inline constexpr Color WHITE{255, 255, 255}, GREEN{0, 255, 0}, RED{255, 80, 80}, PURPLE{255, 54, 255}, BLUE{5, 175, 255}, GOLD{255, 215, 0},
    LIGHT_YELLOW{237, 232, 174}, GRAY{155, 155, 155}, BROWN{233, 110, 0};
Color hero(int64_t quality);                               // names of heroes
Color heroStar(int64_t quality);
Color equip(int64_t quality);
Color state(int64_t state);
Color paperLowColor(int64_t quality);                      // in marked texts, on light grounds
Color paperDarkColor(int64_t quality);                     // and on dark ones
Color xColor(int64_t quality);
Color HexToRGB(std::string_view);                          // "ff8000"; white when it has another length
Color HexToRGB2(std::string_view);                         // "#ff8000"
}  // namespace Colors

// Texts on parchment; CUSTOM is the usual one.
namespace LightWindowTxtColor {
inline constexpr Color CUSTOM{75, 52, 35}, GRAY{62, 62, 62}, YELLOW{114, 96, 9}, RED{141, 29, 29}, GREEN{3, 81, 1}, PURPLE{101, 37, 134},
    BLUE{42, 77, 123};
}
// Texts on dark wood.
namespace DarkWindowTxtColor {
inline constexpr Color GRAY{151, 150, 147}, CUSTOM{215, 202, 193}, CUSTOM_YELLOW{250, 242, 190}, BLUE{128, 170, 255}, GREEN{138, 255, 68},
    GOLD{254, 235, 106}, RED{255, 80, 80}, PURPLE{197, 128, 255};
}
namespace CustomWindowTextColor {
inline constexpr Color BASE_COLOR = DarkWindowTxtColor::CUSTOM, YELLOW = DarkWindowTxtColor::GOLD;
}
inline constexpr Color BuildingFinishTVColor{255, 217, 168};

inline constexpr Palette LightWindowTxtColorByQua = [] {
  namespace Light = LightWindowTxtColor;
  return Palette{Light::CUSTOM, Light::CUSTOM, Light::BLUE, Light::GREEN, Light::YELLOW, Light::RED, Light::PURPLE};
}();
inline constexpr Palette DarkWindowTxtColorByQua = [] {
  namespace Dark = DarkWindowTxtColor;
  return Palette{Dark::GRAY, Dark::CUSTOM, Dark::BLUE, Dark::GREEN, Dark::GOLD, Dark::RED, Dark::PURPLE};
}();
inline constexpr Palette ACT_CLR = [] {                    // the rows of a ranking's prizes
  namespace Dark = DarkWindowTxtColor;
  return Palette{Dark::CUSTOM, Dark::PURPLE, Dark::RED, Dark::GOLD, Dark::GREEN, Dark::BLUE};
}();
inline constexpr Palette QUA_CLR{{155, 155, 155}, {204, 204, 204}, {0, 204, 255}, {0, 255, 51}, {255, 204, 0}, {255, 51, 51}, {204, 102, 255}};
inline constexpr Palette STATE_CLR{Colors::GOLD, Colors::BLUE, Colors::RED, Colors::GREEN};   // 0: of no state
inline constexpr Palette STATE_CLR_DARK{DarkWindowTxtColor::GOLD, DarkWindowTxtColor::BLUE, DarkWindowTxtColor::RED, DarkWindowTxtColor::GREEN};

std::string QUA_CLR_STR(int64_t quality);                  // "金", translated; "" for none of the six
