// What a tap on a building of the city begins, played to its end against the local game.
#include "engine/time.h"
#include "engine/ui/image.h"
#include "engine/ui/loading_bar.h"
#include "game/city/building_manager.h"
#include "game/city/building_team.h"
#include "game/city/city.h"
#include "game/city/produce_team.h"
#include "game/config/ids.h"
#include "game/core/session.h"
#include "game/items/remedy.h"
#include "game/player/building.h"
#include "game/player/kept.h"
#include "game/player/soldier_operate.h"
#include "tests/stage.h"

namespace {

using namespace BuildingType;

class Buildings : public Stage {
 protected:
  void SetUp() override { enterCity(); }
  Widget item(int pos) const { return part(fmt::format("building_{}", pos)); }
  Widget panel(int pos) const { return part(fmt::format("state_{}", pos)); }
  bool waits(int pos) const { return item(pos)["harvest"].shown(); }
  void tapOn(int pos) {                                    // once it has come to the middle
    BuildingManager::gotoBuilding(pos);
    pass(1);
    tap(fmt::format("building_{}", pos));
    pass(0.7);
  }
  void tapOn(int pos, const char* button) {                // of its panel
    BuildingManager::gotoBuilding(pos);
    pass(1);
    ASSERT_TRUE(panel(pos) && panel(pos)[button].shown()) << button;
    tap(button);
    pass(0.5);
  }
  void later(double seconds) {                             // without all the updates in between; the screens hear of it
    Time::advance(seconds);
    EventCenter::dispatchEvent(EventName::PROCESS_ACTIVE);
    pass(1.5);
  }
  std::string menu() const {                               // the buttons that show, from left to right
    std::map<float, std::string> shown;
    for (const char* button : {"btn_in", "btn_up", "btn_speedup", "btn_speedup2", "btn_remove"})
      if (const Widget each = part(button))
        shown[each.place().x] += each.node()->child("circle_blue") && each.node()->child("circle_blue")->visible() ? "*" : "",
            shown[each.place().x] += std::string(button).substr(4);
    std::string all;
    for (const auto& [x, name] : shown) all += name + " ";
    return all;
  }
};

TEST_F(Buildings, AreRaisedByALevelFromTheirMenu) {
  const int level = Uinfo::getBuildingLvByType(WAREHOUSE);
  tapOn(WAREHOUSE);
  EXPECT_EQ(menu(), "up in ");
  tap("btn_up");
  tap("btn_upgrade");
  pass(0.5);
  EXPECT_TRUE(panel(WAREHOUSE));
  tapOn(WAREHOUSE);
  EXPECT_EQ(menu(), "speedup2 in ");                       // it serves on meanwhile
  later(static_cast<double>(BuildingTeam::getLeftTime(WAREHOUSE) - 300));
  tapOn(WAREHOUSE, "btn_free");
  EXPECT_FALSE(panel(WAREHOUSE));
  EXPECT_EQ(menu(), "");                                   // it has closed
  EXPECT_EQ(Uinfo::getBuildingLvByType(WAREHOUSE), level + 1);
  EXPECT_TRUE(says("Lv.22仓库建造完成！"));
}

TEST_F(Buildings, GiveTheirRecruitsSoonerWithWhatMonstersLeft) {
  const int64_t held = SoldierOperate::getSoldierNum(SoldierType::FOOT);
  later(1000);
  tapOn(BARRACKS_FOOT, "btn_free_recruit");                // five minutes: more than is left
  EXPECT_FALSE(panel(BARRACKS_FOOT));
  ASSERT_TRUE(waits(BARRACKS_FOOT));
  answer("gainSoldiers", Json::array({0, "兵营已满"}));
  tapOn(BARRACKS_FOOT);
  EXPECT_TRUE(waits(BARRACKS_FOOT) && says("兵营已满"));
  server.answer("gainSoldiers", *server::Command::find("gainSoldiers"));
  tapOn(BARRACKS_FOOT);
  EXPECT_FALSE(waits(BARRACKS_FOOT));
  EXPECT_EQ(SoldierOperate::getSoldierNum(SoldierType::FOOT), held + 900);
}

TEST_F(Buildings, ResearchSoonerByATalent) {
  const auto done = [this] { return panel(LIBRARY)["pb"].as<LoadingBar>()->percent(); };
  const double before = done();
  const int64_t left = ProduceTeam::getLeftTime("tech_1");
  tapOn(LIBRARY, "btn_free_lbr");
  EXPECT_TRUE(says("加速成功，研究时间减少20分钟"));
  EXPECT_NEAR(done(), before + 100.0 * 1200 / 9000, 1);
  EXPECT_FALSE(panel(LIBRARY)["btn_free_lbr"].shown());    // once for each research
  later(static_cast<double>(left));
  ASSERT_TRUE(waits(LIBRARY));
  tapOn(LIBRARY);
  EXPECT_TRUE(says("完成！"));
  EXPECT_FALSE(waits(LIBRARY) || panel(LIBRARY));
}

TEST_F(Buildings, ForgeAndRecastAtATime) {
  constexpr int kFromLevel = 168;
  asPlayer([](server::Player& player) {
    player.set("getPlayerInfo", "ulevel", kFromLevel);
    player.world.set("levelReward", kFromLevel + 1);
  });
  keepPeace();
  const Json bag = kept(InfoType::BAG);
  const auto pieces = [] { return kept(InfoType::BAG).size(); };
  const int64_t before = pieces();
  Json twins[2];
  for (const Json& piece : bag)
    if (piece["e_id"].whole() == 125) twins[twins[0] ? 1 : 0] = piece;
  ProduceTeam::produceEquip("equip", Json::map({{"model_id", 121}}));
  ProduceTeam::produceEquip("equipRecast", Json::map({{"equip", twins[0]}, {"stuff", twins[1]}}));
  pass(1.2);
  EXPECT_EQ(pieces(), before - 1);
  std::set<std::string> seals;
  for (int second = 0; second < 10; ++second, pass(1)) seals.insert(panel(BLACKSMITH)["img_type"].as<Image>()->picture()->name());
  EXPECT_EQ(seals, (std::set<std::string>{"ui/city_raw/btn_0318.png", "ui/city_raw/btn_0349.png"}));

  const int64_t left = ProduceTeam::getLeftTime("equip");
  tapOn(BLACKSMITH, "btn_free_bsm");                       // forging first
  EXPECT_LT(ProduceTeam::getLeftTime("equip"), left - 500);
  tapOn(BLACKSMITH, "btn_free_bsm");
  EXPECT_FALSE(panel(BLACKSMITH)["btn_free_bsm"].shown());
  later(static_cast<double>(left));
  EXPECT_TRUE(waits(BLACKSMITH) && panel(BLACKSMITH));     // the other goes on
  later(200'000);
  EXPECT_FALSE(panel(BLACKSMITH));
  tapOn(BLACKSMITH);
  EXPECT_EQ(times("gainCombEquip") + times("gainRecastEquip"), 2);
  EXPECT_EQ(pieces(), before);
  EXPECT_FALSE(waits(BLACKSMITH));
}

TEST_F(Buildings, GiveTheirMaterials) {
  const int64_t held = getItemNum(1101);
  tapOn(METERIALS_WORKSHOP);
  EXPECT_TRUE(isShow("showGetManyItem"));
  EXPECT_EQ(getItemNum(1101), held + 6);
  EXPECT_FALSE(waits(METERIALS_WORKSHOP));
  ProduceTeam::take(Json::parse(R"([{"type": "people", "pos": 2, "leftTime": 900, "data": {"total_time": 1000}},
                                    {"type": "people", "pos": 3, "leftTime": 101, "data": {"total_time": 400}},
                                    {"type": "people", "pos": 4, "leftTime": 500, "data": {"total_time": 1000}}])"));
  pass(1.1);
  EXPECT_EQ(panel(METERIALS_WORKSHOP)["lbl_time"].text(), "00:01:40");     // what is done next
  EXPECT_EQ(panel(METERIALS_WORKSHOP)["pb"].as<LoadingBar>()->percent(), 75);
}

TEST_F(Buildings, OfferWhatTheirStateAllows) {
  const auto make = [](const char* type) { ProduceTeam::take(Json::array({Json::map({{"type", type}, {"leftTime", 100}})})); };
  const auto task = [](std::string_view json) { changing(InfoType::TASK) = Json::parse(json); };
  changing(InfoType::TECH) = Json::array();
  task("[]");
  ProduceTeam::take(Json::array());
  const auto buttons = [this](int pos) {
    BuildingManager::openMenu(pos);
    pass(0.6);
    return menu();
  };
  EXPECT_EQ(buttons(LIBRARY), "up in ");
  task(R"([{"step": 60, "finished": 0}])");
  EXPECT_EQ(buttons(LIBRARY), "up *in ");
  task(R"([{"type": 1, "finished": 0, "typeneed": "11|25"}])");
  EXPECT_EQ(buttons(LIBRARY), "*up in ");
  EXPECT_EQ(buttons(BARRACKS_MILITIA), "up in ");
  changing(InfoType::TECH) = Json::array({Json::map({{"tid", 880}})});
  make("camp_1");
  pass(1.1);
  task(R"([{"type": 100003, "finished": 0}])");
  EXPECT_EQ(buttons(BARRACKS_FOOT), "*speedup2 in ");
  make("people");
  pass(1.1);
  EXPECT_EQ(buttons(METERIALS_WORKSHOP), "up in ");
}

TEST_F(Buildings, AreShownToWhomATaskLeadsThere) {
  City::findItemAndDo(TAVERN, "up", {}, false);            // has no menu
  pass(1);
  EXPECT_EQ(opened(), "HeroStore ");
  City::findItemAndDo(WAREHOUSE, "up", {}, false);
  pass(1);
  EXPECT_EQ(opened() + menu(), "*up in ");
  City::findItemAndDo(BLACKSMITH, "in", 121);
  pass(1);
  EXPECT_EQ(opened(), "EquipComb ");
  City::findItemAndDo(WALL, "in");                         // under construction: only he himself goes in
  pass(1);
  EXPECT_EQ(opened() + menu(), "speedup2 *in ");
  City::findItemAndDo(METERIALS_WORKSHOP, "in");           // what it has made comes first
  pass(1);
  BuildingManager::openMenu(METERIALS_WORKSHOP);
  pass(1);
  EXPECT_EQ(opened() + menu(), "");
  EXPECT_TRUE(waits(METERIALS_WORKSHOP));
  SoldierOperate::setSoldierNum(SoldierType::RIDER, 0);
  checkSoldierNum(SoldierType::RIDER, 100);
  pass(0.3);
  tap("btn1");
  pass(2);
  EXPECT_TRUE(isShow("SoldierEmploy"));
}

TEST_F(Buildings, OfTheMilitiaTrainWhatThePlayerChooses) {
  showDialog("BuildingSelect", Uinfo::getBinfoByPos(BARRACKS_MILITIA));
  tap("btn_upgrade");                                      // the last: riders
  EXPECT_EQ(SoldierOperate::getMilitiaType(), SoldierType::RIDER);
  EXPECT_EQ(SoldierOperate::getCampCaplv(BARRACKS_MILITIA), 0);
  EXPECT_FALSE(isShow("BuildingSelect"));
  EXPECT_TRUE(isShow("ModUpgrade"));
  showDialog("BuildingTransform", Uinfo::getBinfoByPos(BARRACKS_MILITIA));
  tap("btn_upgrade");
  EXPECT_TRUE(isShow("ModTransform"));
  DialogManager.closeAllDialog();
  const int level = Uinfo::getBuildingLvByType(BARRACKS_MILITIA);
  BuildingTeam::startTransform(session(), BARRACKS_MILITIA, {}, SoldierType::FOOT);   // as that does
  pass(0.5);
  EXPECT_EQ(panel(BARRACKS_MILITIA)["lbl_time"].text(), "24:00:00");
  BuildingTeam::quickBuild(BARRACKS_MILITIA);
  pass(0.3);
  tap("btn_yes");
  pass(0.5);
  EXPECT_FALSE(panel(BARRACKS_MILITIA));
  EXPECT_EQ(Uinfo::getBuildingLvByType(BARRACKS_MILITIA), level);
  EXPECT_EQ(SoldierOperate::getMilitiaType(), SoldierType::FOOT);
}

TEST_F(Buildings, SayWhyTheyCannotBeFinished) {
  answer("BuildingLvUpNowCharge", Json::array({0, "元宝不足"}));
  BuildingTeam::quickBuild(WALL);
  pass(0.3);
  tap("btn_yes");
  pass(0.5);
  EXPECT_TRUE(says("元宝不足"));
  EXPECT_GT(BuildingTeam::getLeftTime(WALL), 5000);
}

}  // namespace
