// The fields around the town: what their levels are called, what they show, and what a tap on them does.
#include "game/config/ids.h"
#include "game/config/level_stages.h"
#include "tests/stage.h"

using namespace ResourceField;

namespace {

class Fields : public Stage {};

TEST_F(Fields, AreImprovedAboveTheirLastLevel) {
  using BuildingType::FIELD_WOOD, BuildingType::PALACE;
  // Joins seven answers into one string, so that a row of the table shows all of a level at once.
  const auto all = [](int level, int building) {
    return fmt::format("{}|{}|{}|{}|{}|{}|{}", getLVStateName(level, building), getLVTitleName(level, building), isImproving(level, building),
                       getConvertLv(level, building), getNextLevel(level, building), getNextLVDesc(level, building), getPreLevel(level, building));
  };
  // A wood field goes up to 34 and continues at 101, shown as ★1, so 34 and 101 are neighbours
  // both ways. 40 lies between: it is shown as 6, which is 40 - 34, and also leads to 101. The
  // palace has no such stage, so its 101 is an ordinary level followed by 102.
  constexpr struct {
    int level, building;
    const char* is;
  } kLevels[] = {{0, FIELD_WOOD, "升级|Lv.0|false|0|1|下一等级 1|-1"},
                 {33, FIELD_WOOD, "升级|Lv.33|false|33|34|下一等级 34|32"},
                 {34, FIELD_WOOD, "改良|Lv.34|false|34|101|下一改良等级 ★1|33"},
                 {40, FIELD_WOOD, "改良|Lv.6|true|6|101|下一改良等级 ★1|39"},
                 {101, FIELD_WOOD, "改良|★1|true|1|102|下一改良等级 ★2|34"},
                 {102, FIELD_WOOD, "改良|★2|true|2|103|下一改良等级 ★3|101"},
                 {-1, FIELD_WOOD, "||false|-1|0||-2"},
                 {20, PALACE, "升级|Lv.20|false|20|21|下一等级 21|19"},
                 {101, PALACE, "升级|Lv.101|false|101|102|下一等级 102|100"}};
  // The level is printed on a failure, but 101 occurs for both buildings.
  for (const auto& [level, building, is] : kLevels) EXPECT_EQ(all(level, building), is) << level;
  EXPECT_EQ(getLVConditionName(34, FIELD_WOOD) + getLVDesc(33, FIELD_WOOD), "改良条件每小时产出");
}

}  // namespace
