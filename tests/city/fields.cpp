// The fields around the town: how they grow, are opened and levied, played against the local game.
#include "engine/time.h"
#include "engine/ui/image.h"
#include "game/city/building_manager.h"
#include "game/city/building_team.h"
#include "game/city/harvest_ranks.h"
#include "game/city/resource_field.h"
#include "game/config/ids.h"
#include "game/config/level_stages.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/items/remedy.h"
#include "game/player/building.h"
#include "game/player/hero_operate.h"
#include "game/shell/game_ui.h"
#include "tests/stage.h"

using namespace ResourceField;

namespace {

using BuildingType::FIELD_COIN, BuildingType::FIELD_WOOD, BuildingType::FIELD_FOOD, BuildingType::PALACE;

TEST(FieldLevels, AreImprovedAboveTheLastOne) {
  const auto all = [](int level, int building) {
    return fmt::format("{}|{}|{}|{}|{}|{}|{}", getLVStateName(level, building), getLVTitleName(level, building), isImproving(level, building),
                       getConvertLv(level, building), getNextLevel(level, building), getNextLVDesc(level, building), getPreLevel(level, building));
  };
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
  for (const auto& [level, building, is] : kLevels) EXPECT_EQ(all(level, building), is) << level;
  EXPECT_EQ(getLVConditionName(34, FIELD_WOOD) + getLVDesc(33, FIELD_WOOD), "改良条件每小时产出");
}

TEST(FieldLevies, FillTheRankedFieldsOnceAndThenAgain) {
  HarvestRanks ranks(Json::parse(R"([
      {"building_pos": 101, "building_type": 1, "building_level": 5, "is_unlock": 1}, {"building_pos": 102, "building_type": 1, "building_level": 7, "is_unlock": 1},
      {"building_pos": 103, "building_type": 1, "building_level": 5, "is_unlock": 1}, {"building_pos": 104, "building_type": 1, "building_level": 0, "is_unlock": 1}])"));
  const auto signs = [&](int levies) {                     // of 102, 101, 103 and 104
    std::string all;
    for (const int pos : {102, 101, 103, 104}) all += ".gG"[ranks.kindOf(pos, FIELD_COIN, levies)];
    return all;
  };
  constexpr std::pair<int, const char*> kLevies[] = {{0, "...."}, {2, "gg.."}, {3, "ggg."}, {4, "Ggg."}, {5, "GGg."}, {6, "GGGG"}, {12, "GGGG"}};
  for (const auto& [levies, are] : kLevies) EXPECT_EQ(signs(levies), are) << levies;
  ranks.put(104, FIELD_COIN);                              // has been built
  ranks.put(102, FIELD_FOOD);                              // has been turned into another kind
  EXPECT_EQ(signs(2), ".gg.");
  EXPECT_EQ(ranks.kindOf(102, FIELD_FOOD, 1), HARVEST_TYPE::GREEN);
  ranks.remove(101);
  EXPECT_EQ(signs(2), "..gg");
}

class Fields : public Stage {
 protected:
  void SetUp() override { enterCity(); }
  Widget field(int pos) const { return part(fmt::format("fields_{}", pos)); }
  bool hasSign(int pos) const { return static_cast<bool>(part(fmt::format("building_bubble_{}", pos))); }
  void tapOn(int pos) {                                    // once it has come to the middle
    BuildingManager::gotoBuilding(pos);
    pass(1);
    tap(fmt::format("fields_{}", pos));
    pass(0.8);
  }
  void tapSign(int pos) {
    BuildingManager::gotoBuilding(pos);
    pass(1);
    tap(fmt::format("building_bubble_{}", pos));
    pass(0.3);
  }
  std::string plate(int pos) const {
    const Widget name = part(fmt::format("name_{}", pos));
    if (!name) return "";
    std::string all = name["Image_star"].shown() ? "*" : "";
    for (const char* digit : {"Image_lv_2", "Image_lv_1"})
      if (name[digit].shown()) all += name[digit].as<Image>()->picture()->name().substr(19, 1);
    return all;
  }
  static int level(int pos) { return Uinfo::getBinfoByPos(pos)["building_level"].as<int>(); }
  static bool isOpen(int pos) { return Uinfo::getBinfoByPos(pos)["is_unlock"].whole() == 1; }
};

TEST_F(Fields, AreRaisedAndShowIt) {
  EXPECT_EQ(plate(105) + " " + plate(202) + " " + plate(214), "30 *2 ");
  tapOn(102);
  EXPECT_EQ(part("btn_up")["lbl_name"].text(), "改良");
  EXPECT_FALSE(part("btn_delete"));
  tap("btn_up");
  tap("btn_close");
  EXPECT_FALSE(part("btn_up"));
  tapOn(102);
  tap("btn_up");
  tap("btn_upgrade");
  pass(1.2);
  EXPECT_FALSE(part("btn_up"));
  EXPECT_TRUE(part("state_102"));
  EXPECT_FALSE(hasSign(102));
  tapOn(102);
  tap(part("now")["btn"]);
  tap("btn_yes");
  pass(0.5);
  EXPECT_TRUE(says("★1民居2号建造完成！"));
  EXPECT_EQ(level(102), 101);
  EXPECT_EQ(plate(102), "*1");
  EXPECT_FALSE(part("state_102"));
  EXPECT_EQ(opened(), "");
}

TEST_F(Fields, CanYieldSomethingElse) {
  tapOn(105);
  EXPECT_TRUE(part("btn_up") && part("btn_delete"));
  tap("btn_delete");
  pass(0.2);
  EXPECT_TRUE(isShow("ResourceTransform"));
  tap("btn_close");
  BuildingTeam::startTransform(session(), 105, {}, FIELD_FOOD);
  pass(1.2);
  EXPECT_EQ(part("state_105")["lbl_time"].text().substr(0, 3), "23:");
  Time::advance(86400);
  EventCenter::dispatchEvent(EventName::PROCESS_ACTIVE);
  pass(2);
  EXPECT_EQ(Uinfo::getBinfoByPos(105)["building_type"].as<int>(), FIELD_FOOD);
  EXPECT_TRUE(field(105)["img_field"].as<Image>()->picture()->name().starts_with("city/3"));
  BuildingTeam::startTransform(session(), 101, {}, FIELD_FOOD);            // one of the first four
  pass(0.5);
  EXPECT_EQ(BuildingTeam::workAt(101), BuildingState::NONE);
}

TEST_F(Fields, AreOpenedByPlansAndStories) {
  tapOn(113);
  ASSERT_TRUE(isShow("ResourcePiece"));
  const int64_t plans = getItemNum(30005);
  tap("btn_unlock");
  pass(0.5);
  EXPECT_TRUE(isOpen(113) && says("成功解锁！"));
  EXPECT_EQ(getItemNum(30005), plans - 10);
  EXPECT_FALSE(hasSign(113));

  const Point before = part("map").node()->position();
  drag("building_bubble_115", {60, 0});                    // the map moves, the sign isn't meant
  EXPECT_GT(part("map").node()->position().x, before.x);
  EXPECT_FALSE(isShow("ResourceUnlock2"));
  tapSign(412);
  tap("btn_unlock");
  EXPECT_TRUE(opened().ends_with("MapPve "));              // he has no plan for it
  tapSign(115);
  tap("btn_go");
  pass(0.5);
  EXPECT_EQ(GameUI::getCurUIName(), "Battle");             // the robbers fall
  EXPECT_FALSE(isOpen(115));
  pass(10);
  EXPECT_EQ(GameUI::getCurUIName(), "City");
  EXPECT_TRUE(isOpen(115));
  opened();
  tapSign(215);
  tap("btn_go");
  pass(0.5);
  EXPECT_TRUE(isOpen(215));
  EXPECT_TRUE(HeroOperate::getHeroByHid(2000029).id());
  EXPECT_EQ(opened(), "GetNewHero ");
  tapOn(113);
  EXPECT_TRUE(isShow("ResourceSwitch"));                   // nothing stands there yet
}

TEST_F(Fields, LeadToTheOfficeWhileTheyCanBeLevied) {
  EXPECT_TRUE(hasSign(101) && hasSign(103));
  EXPECT_FALSE(hasSign(108) || hasSign(114));
  tapSign(204);
  EXPECT_EQ(opened(), "Office ");
  tapOn(203);                                              // right behind that sign
  EXPECT_EQ(opened(), "");
  EXPECT_TRUE(part("btn_up"));
  for (int times = 0; times < 4; ++times) ask(session(), Request("doTax"));
  pass(0.5);
  push(44);                                                // the fields have changed
  pass(0.5);
  EXPECT_FALSE(hasSign(101));
}

TEST_F(Fields, AreShownToWhomATaskLeadsThere) {
  const auto lead = [this](int pos, bool press) {
    findItemAndDo(pos, press);
    pass(1.3);
    return opened();
  };
  EXPECT_EQ(lead(301, false), "");
  EXPECT_TRUE(part("btn_up") && part("circle_blue"));
  EXPECT_EQ(lead(302, true), "ModUpgrade ");
  EXPECT_EQ(lead(214, true), "ResourceSwitch ");           // empty: what shall it yield?
  EXPECT_EQ(lead(116, true) + lead(417, true), "");
  EXPECT_EQ(getResItemByTypeLv(FIELD_COIN, 31), 105);
}

struct FieldsOfABeginner : Fields {
  FieldsOfABeginner() { logIn("beginner"); }
};
TEST_F(FieldsOfABeginner, AppearWhenTheServerTellsOfThem) {
  EXPECT_TRUE(field(105) && !field(106) && !field(401)); // a mission opens that
  std::string heard;
  session().on(EventName::BUILDING_UNLOCK, [&](const Json& row) { heard += row["building_pos"].text() + " "; });
  const Json more = Json::parse(R"([{"building_pos": 107, "building_type": 1, "building_level": 0, "is_unlock": 0, "free_count": 0},
                                    {"building_pos": 999, "building_type": 9, "building_level": 0, "is_unlock": 1}])");
  answer("getAllResBuildingInfo", Json::array({1, more}));
  for (int times = 0; times < 2; ++times) push(44);
  pass(0.5);
  EXPECT_EQ(heard, "107 ");
  EXPECT_TRUE(field(107));
  tapOn(107);                                              // the campaign opens it
  EXPECT_EQ(opened(), "");
}

}  // namespace
