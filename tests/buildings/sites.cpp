// The pages of the places of the town: what the next level brings and takes, and what a field or a camp can be turned into.
#include "game/city/building_team.h"
#include "game/city/jobs.h"
#include "game/city/produce_team.h"
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/player/building.h"
#include "game/player/resources.h"
#include "game/player/soldier_operate.h"
#include "tests/stage.h"

namespace {

using namespace BuildingType;

// Checks the pages for raising, choosing and converting places of the town against the
// configuration, the player's holdings and the requests that go out. The fixture enters the city,
// plot() fetches the record of a position and upgrade() shows its page, which read() condenses
// into one line for comparison. Cases set building levels locally before a page opens, or while it
// is open to see it follow. Starting work is judged by the job found at the position and by what
// was paid.
class Sites : public Stage {
 protected:
  Sites() { enterCity(); }
  static Json plot(int pos) { return Uinfo::getBinfoByPos(pos); }
  void upgrade(int pos) { showDialog("ModUpgrade", plot(pos)); }
  // Joins the present state, the next one, up to three changes and the button's text. Changes that
  // are absent are skipped, so an expected line also proves that no further change of the three is
  // shown.
  std::string read() const {
    std::string all = text("lbl_now") + " > " + text("lbl_next");
    for (const char* change : {"change_1", "change_2", "change_3"})
      if (part(change)) all += " / " + part(change)["text"].text();
    return all + " [" + text("btn_upgrade") + "]";
  }
};

TEST_F(Sites, TakeWhatTheirPageSays) {
  const int64_t silver = getItemNum(SILVER), wood = getItemNum(WOOD);
  const Json plan = ConfigData::getBuildingInfo(LIBRARY, 25);
  upgrade(LIBRARY);
  EXPECT_TRUE(says("官府 等级25级") && says("主公 等级1级"));
  EXPECT_TRUE(says(fmt::format("银币 {}/\n{}\n", numberFormat(plan["need_coin"].whole()), numberFormat(silver))));
  // Read before the tap, because the page closes once the work has begun; below it is compared
  // with the time of the real job.
  const std::string time = text("lbl_time");
  tap("btn_upgrade");
  pass(0.1);
  EXPECT_FALSE(isShow("ModUpgrade"));
  EXPECT_EQ(getItemNum(SILVER), silver - plan["need_coin"].whole());
  EXPECT_EQ(getItemNum(WOOD), wood - plan["need_wood"].whole());
  EXPECT_EQ(time, "升级时间 " + timeText(BuildingTeam::getLeftTime(LIBRARY), TimeText::HourClock));
  EXPECT_LT(BuildingTeam::getLeftTime(LIBRARY), plan["need_time"].whole());    // a technology helps
}

TEST_F(Sites, SayWhatTheNextLevelBrings) {
  PropertyInfo::setBuildingLvByType(METERIALS_WORKSHOP, 2);
  PropertyInfo::setBuildingLvByType(JU_BAO_PEN, 1);
  PropertyInfo::setBuildingLvByType(PALACE, 27);
  PropertyInfo::setBuildingLvByType(BARRACKS_FOOT, 0);
  // Yields read as present plus gain: 0+480 is a first level, and 49000+10000 is followed by its
  // sum 59000. A place at its highest level shows no changes and has its own word on the button.
  const std::pair<int, const char*> cases[] = {{HELP, "Lv.1 指路亭 > 下一等级 1 [满级]"},
                                               {PALACE, "Lv.27 官府 > 下一等级 28 / 升级解锁新的建筑和功能 / 解锁Lv.4 铁匠 [升级]"},
                                               {METERIALS_WORKSHOP, "Lv.2 材料作坊 > 下一等级 3 / 可生产红色材料 [升级]"},
                                               {JU_BAO_PEN, "Lv.1 聚宝盆 > 下一等级 2 / 聚宝可获得资源和道具 / 解锁换宝功能 [升级]"},
                                               {BARRACKS_FOOT, "Lv.0 步兵营 > 下一等级 1 / 步兵营可招募步兵 / 容量：0+480 [建造]"},
                                               {102, "Lv.34 民居 > 下一改良等级 ★1 / 民居可生产银币 / 改良加成：49000+10000：59000 [改良]"},
                                               {214, "Lv.0 木场 > 下一等级 1 / 木场可生产木材 / 每小时产出：0+250 [建造]"}};
  for (const auto& [pos, expected] : cases) {
    upgrade(pos);
    EXPECT_EQ(read(), expected);
  }
  // The page still open is that of the last case, a wood field that can be built, so it lists
  // conditions and a time. The signpost opened next is at its highest level and has neither.
  EXPECT_TRUE(part("pnl_conditions") && part("clock"));
  upgrade(HELP);
  EXPECT_FALSE(part("pnl_conditions") || part("clock"));
  tap("btn_upgrade");                                      // the server says why not
  pass(0.3);
  EXPECT_TRUE(isShow("ModUpgrade") && says("已达到最高等级"));
}

TEST_F(Sites, LeadToThePalaceAndBack) {
  PropertyInfo::setBuildingLvByType(PALACE, 3);
  upgrade(LIBRARY);
  // The library at 24 needs the palace at 25, so this button leads to the palace. Closing that
  // page must return to the library, not to the town.
  tap("btn");
  EXPECT_EQ(text("lbl_now"), "Lv.3 官府");
  tap("btn_close");
  EXPECT_EQ(text("lbl_now"), "Lv.24 太学院");
  PropertyInfo::setBuildingLvByType(PALACE, 25);           // it has been raised
  pass(0.1);
  // The condition is met while the page is open, so the button that led to the palace has to go
  // without reopening it.
  EXPECT_FALSE(part("btn"));
  tap("btn_close");
  EXPECT_FALSE(isShow("ModUpgrade"));
}

TEST_F(Sites, StayOpenAfterARefusalAndShowWhatHasChanged) {
  answer("doBuildingLvUp", refuse("官府等级不足"));
  upgrade(WAREHOUSE);
  // The second round proves that a refusal releases the button: a page still waiting for its
  // answer would not send again.
  for (int times = 1; times <= 2; ++times) {
    tap("btn_upgrade");
    pass(0.3);
    EXPECT_TRUE(says("官府等级不足") && isShow("ModUpgrade"));
    tap("btn1");
    // The loop variable hides the fixture's method of the same name, hence this->.
    EXPECT_EQ(this->times("doBuildingLvUp"), times);
  }
  ProduceTeam::take(Json::parse(R"([{"type": "people", "leftTime": 500}])"));
  upgrade(METERIALS_WORKSHOP);
  tap("btn_upgrade");
  EXPECT_TRUE(says("材料生产未完成无法升级"));
  // Unfinished material production is noticed before a request is made, so the count stays at the
  // two refused ones.
  EXPECT_EQ(times("doBuildingLvUp"), 2);
  PropertyInfo::setResInfoByType(ResType::WOOD, 3);
  pass(0.1);
  // The open page is redrawn when a resource changes: 3 is the wood now held, after the slash that
  // follows the price.
  EXPECT_TRUE(says("/\n3\n"));
}

TEST_F(Sites, YieldWhatThePlayerHasChosen) {
  showDialog("ResourceSwitch", plot(214));                 // a place for wood
  tap(cell("srw_list", 1)["btn_upgrade"]);
  EXPECT_EQ(read(), "Lv.0 农田 > 下一等级 1 / 农田可生产粮草 / 每小时产出：0+210 [建造]");
  tap("btn_upgrade");
  pass(0.3);
  // The choice travels with the position; the job that follows must be for food although the place
  // was listed for wood.
  EXPECT_EQ(sent("doBuildingLvUp"), Json::array({214, 3}));
  EXPECT_EQ(jobAt(214)->building, FIELD_FOOD);
}

TEST_F(Sites, AreTurnedIntoAnotherKindForAThird) {
  // The price is looked up for the kind the field will become, at the level the field has now.
  const Json field = plot(206), plan = ConfigData::getBuildingInfo(FIELD_FOOD, field["building_level"].as<int>());
  showDialog("ModTransform", field, FIELD_WOOD);
  tap("btn_upgrade");
  EXPECT_TRUE(says("不能改建成同类型建筑"));
  showDialog("ModTransform", field, FIELD_FOOD);
  EXPECT_TRUE(says("农田可生产粮草") && says("改造时间 24:00:00"));
  // A third is rounded up: a price of 100 gives 102 / 3 = 34, and 99 gives 101 / 3 = 33.
  const int64_t silver = getItemNum(SILVER), third = (plan["need_coin"].whole() + 2) / 3;
  EXPECT_TRUE(says("银币 " + numberFormat(third)));
  tap("btn_upgrade");
  pass(0.3);
  EXPECT_FALSE(isShow("ModTransform"));
  EXPECT_EQ(getItemNum(SILVER), silver - third);
  // 86400 seconds are the 24:00:00 that the page announced.
  EXPECT_EQ(jobAt(206)->total, 86400);

  // Picks barracks that differ from the militia's present type, whichever that is, so that the
  // last conversion is a real change.
  const int other = SoldierOperate::getMilitiaType() == SoldierType::RIDER ? BARRACKS_FOOT : BARRACKS_CAVALRY;
  showDialog("ModTransform", plot(BARRACKS_MILITIA), barracksOf(SoldierOperate::getMilitiaType()));
  tap("btn_upgrade");
  // The one request is that of the field. Converting to the same kind sends nothing, neither for
  // the field nor for the militia.
  EXPECT_EQ(times("alterBuilding"), 1);
  showDialog("ModTransform", plot(BARRACKS_MILITIA), other);
  tap("btn_upgrade");
  pass(0.3);
  // Barracks are sent as their building type less 20, together with the position 27.
  EXPECT_EQ(sent("alterBuilding"), Json::array({27, other - 20}));
}

}  // namespace
