#include <gtest/gtest.h>

#include "game/ui/colors.h"

TEST(Words, ColoursHaveAnAnswerForEveryNumberAndText) {
  EXPECT_EQ(Colors::hero(7), Colors::WHITE);
  EXPECT_EQ(Colors::state(4), Colors::WHITE);
  EXPECT_EQ(Colors::paperLowColor(1), LightWindowTxtColor::CUSTOM);
  EXPECT_NE(Colors::paperLowColor(4), LightWindowTxtColor::YELLOW);
  EXPECT_EQ(Colors::paperDarkColor(7), DarkWindowTxtColor::CUSTOM);
  EXPECT_EQ(DarkWindowTxtColorByQua[-1], DarkWindowTxtColor::GRAY);
  EXPECT_EQ(ACT_CLR[8], DarkWindowTxtColor::CUSTOM);
  EXPECT_EQ(QUA_CLR[int64_t{1} << 40], (Color{155, 155, 155}));
  EXPECT_EQ(Colors::HexToRGB("FF8000"), (Color{255, 128, 0}));
  EXPECT_EQ(Colors::HexToRGB("GG8000"), (Color{0, 128, 0}));
  EXPECT_EQ(Colors::HexToRGB("FF80"), Colors::WHITE);
  EXPECT_EQ(Colors::HexToRGB2("#00FF00"), (Color{0, 255, 0}));
  EXPECT_EQ(Colors::HexToRGB2("00FF00"), Colors::WHITE);
}
