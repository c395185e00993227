// What towns make for the people of their state.
#include "engine/time.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/player/activity.h"
#include "game/player/lord.h"
#include "game/world/output.h"
#include "game/world/overlays.h"
#include "server/game_time.h"
#include "server/today.h"
#include "tests/world/map_stage.h"

namespace {

// Checks what towns make for a state and how a lord takes it. A table first reads outputs at a
// fixed moment; the other tests go to the map, tap the signs over towns and compare what he owns
// before and after. Rare goods depend on the hour, so comeInTheEvening() moves the clock before
// the lord logs in. Answers are replaced where a test needs a town that refuses to tell or an
// evening without cities.
TEST(CastleOutputs, AreReadyByTheirKind) {
  constexpr int64_t kNow = 1000;
  // Now is 1000. Plain goods are offered once ready_ts has come and ready at end_ts; a privilege
  // gives both early. Rare goods end at sp_pro_update_ts plus sp_pro_need_ts: 800 + 300 gives
  // 1100, still to come, while 800 + 200 gives 1000, which is ready. The capital and the imperial
  // rows go by new_inner_end_ts if they have one, and a receive count of 2 makes goods ready
  // before it. The famous city that isn't imperial keeps its end_ts of 1900.
  const struct {
    const char *castle, *shown;                            // shown: when it ends, then what he can do
    int type = LandType::TOWN;
    bool imperial = false;
  } kCases[] = {
      {R"({"start_ts": 100, "ready_ts": 1200, "end_ts": 1300})", "1300"},
      {R"({"start_ts": 100, "ready_ts": 900, "end_ts": 1300})", "1300 offered"},
      {R"({"start_ts": 100, "ready_ts": 900, "end_ts": 1000})", "1000 offered ready"},
      {R"({"start_ts": 100, "ready_ts": 1200, "end_ts": 1300, "hasPrivilege": 1})", "1300 offered ready"},
      {R"({"end_ts": 900, "sp_pro_drop": "2019", "sp_pro_update_ts": 800, "sp_pro_need_ts": 300, "sp_pro_limit_count": 7})", "1100 special 7"},
      {R"({"end_ts": 1900, "sp_pro_drop": "2019", "sp_pro_update_ts": 800, "sp_pro_need_ts": 200})", "1000 special 0 offered ready"},
      {R"({"end_ts": 900, "new_inner_end_ts": 1500, "new_inner_receive_count": 0})", "1500", LandType::NEW_FAMOUS, true},
      {R"({"end_ts": 1900, "new_inner_start_ts": 700, "new_inner_end_ts": 1500, "new_inner_receive_count": 2})", "1500 offered ready",
       LandType::NEW_CAPITAL},
      {R"({"end_ts": 1900, "new_inner_end_ts": 1000})", "1000 offered ready", LandType::NEW_FAMOUS, true},
      {R"({"end_ts": 1900, "new_inner_end_ts": 900})", "1900 offered", LandType::NEW_FAMOUS},
      {R"({"end_ts": 1900})", "1900 offered", LandType::NEW_FAMOUS, true},
  };
  for (const auto& [castle, shown, type, imperial] : kCases) {
    SCOPED_TRACE(castle);
    const CastleOutput output = outputAt(Json::parse(castle), {Json::map({{"land_type", type}})}, {.imperial = imperial}, kNow);
    // Flags are added in a fixed order, so one comparison covers them and a failure shows the
    // whole output.
    std::string text = std::to_string(output.end);
    if (output.isSpecial) text += fmt::format(" special {}", output.shares);
    if (output.isOffered) text += " offered";
    if (output.isReady) text += " ready";
    EXPECT_EQ(text, shown);
  }
}

class Levies : public MapStage {
 protected:
  static Widget sign(int64_t castle) { return overlays::find("levy", castle); }
  // 1,500 seconds after 19:00 is 19:25. The clock is moved before the login, so the lord comes
  // into an evening that has already begun. Another 305 seconds lead just past 19:30.
  void comeInTheEvening() {                                // when the first rare goods are nearly made
    const int64_t now = server::gameTime();
    Time::advance(static_cast<double>(server::nextHour(now, 19) + 1500 - now));
    logIn("season");
    enterCity();
    DialogManager.closeAllDialog();
  }
};

TEST_F(Levies, TheSignOverATownLeadsToThem) {
  constexpr int kReady = 1270270, kMaking = 1250270, kOrder = 15012;
  enterMap({268, 268});
  EXPECT_EQ(sign(kReady)["lbl_time"].text(), "生产完成");
  const int64_t prestige = getItemNum(PRESTIGE), orders = getItemNum(kOrder);
  World::jump({270, 270});
  pass(0.5);
  tap(sign(kReady)["btn_call"]);
  pass(0.3);
  EXPECT_TRUE(says("生产完成,请收获！") && cell("list_drop", 4));
  tap("btn_get");
  pass(0.3);
  EXPECT_TRUE(says("双倍征收"));
  // Counted before he agrees, because the harvest has to make the map ask for its fields again.
  const int fields = times("getLocalMapByPos");
  tap("btn_yes");
  pass(1);
  EXPECT_GT(times("getLocalMapByPos"), fields);
  EXPECT_FALSE(isShow("NwHarvest"));
  EXPECT_EQ(getItemNum(kOrder), orders - 1);
  EXPECT_LT(getItemNum(PRESTIGE), prestige);
  // The next goods take 4 hours, and a few seconds of them are gone by now. The last digit is left
  // open, as it depends on how long the steps took.
  EXPECT_TRUE(sign(kReady)["lbl_time"].text().starts_with("03:59:5")) << sign(kReady)["lbl_time"].text();
  EXPECT_FALSE(sign(kReady)["btn_item"].shown());
  World::jump({252, 268});
  pass(0.5);
  tap(sign(kMaking)["btn_call"]);
  pass(0.3);
  EXPECT_TRUE(says("距离生产完成: ") && says("生产进行中,请耐心等待") && !part("btn_get"));
}

TEST_F(Levies, OnlyTheOwnStateTakesThem) {
  constexpr int kEnemys = 1230250;
  enterMap({232, 250});
  tap(sign(kEnemys)["btn_call"]);
  pass(0.3);
  EXPECT_TRUE(says("此城池主人非我国人士"));
}

TEST_F(Levies, ATownThatTellsNothingSaysSoOnce) {
  answer("getCastleInfo", refuse("据点信息已封锁"));
  enterMap({268, 268});
  EXPECT_TRUE(says("据点信息已封锁"));
  // The first message is cleared away, or the check below would find it again. Coming back to the
  // town must bring neither a new message nor a sign.
  hostOf(Host::Info).closeAllDialog();
  World::jump({200, 200}), pass(0.5);
  World::jump({268, 268}), pass(0.5);
  EXPECT_FALSE(says("据点信息已封锁") || sign(1270270));
}

TEST_F(Levies, RareSharesCostNothing) {
  // The answer fills this while time passes, so it is declared outside the request and read after
  // pass().
  Json city;
  comeInTheEvening();
  ask(session(), Request("getAct145Info"),
      [&](const Reply& reply) { city = rows::find(reply.el(2)["sp_castle_info"], "state", Uinfo::getUState()); });
  pass(305);
  DialogManager.closeAllDialog();
  GameUI::switchUI("MapModNext");
  World::jump(Spot::of(city["castle_id"]));
  pass(0.5);
  tap(sign(city["castle_id"].whole())["btn_item"]);
  pass(0.3);
  EXPECT_TRUE(says("剩余20份"));
  const int64_t prestige = getItemNum(PRESTIGE);
  tap("btn_get");
  pass(0.5);
  EXPECT_TRUE(says("成功收取特殊产出！\n请前往背包查看。"));
  EXPECT_EQ(getItemNum(PRESTIGE), prestige);
}

TEST_F(Levies, WhoIsThereInTheEveningSeesTheRareOnes) {
  enterCity();
  const auto shows = [] { return static_cast<bool>(Uinfo::getActivityInfo(145)); };
  // Goes to the next midnight first and then to 18:00 of that day. At 17:45, today's 18:00 less
  // 1,800 seconds would already be over and the clock would have to run backwards.
  const int64_t evening = server::nextHour(server::nextHour(getSvcTime(), 0), 18);
  Time::advance(static_cast<double>(evening - 1800 - getSvcTime()));
  pass(2);
  EXPECT_FALSE(shows());
  Time::advance(1800);                                     // announced an hour before
  pass(2);
  EXPECT_TRUE(shows());
  // This leads to about 22:00, when the activity has to be gone.
  Time::advance(4 * 3600);
  pass(2);
  EXPECT_FALSE(shows());
}

TEST_F(Levies, CitiesWithSomethingRareAreShown) {
  comeInTheEvening();
  showDialog("SpecialHarvest");
  pass(0.3);
  EXPECT_TRUE(says("特殊物资已开始在以下名城生产。") && part("city_3"));
  tap("city_1");
  pass(2);
  EXPECT_FALSE(isShow("SpecialHarvest"));
  // The tap has to move the map as well as close the dialog, so there must be a land at its
  // centre.
  EXPECT_TRUE(World::landAt({static_cast<int>(World::centre().x), static_cast<int>(World::centre().y)}));
  // An answer without cities leaves the dialog with the general announcement.
  answer("getAct145Info", ok(Json::map()));
  showDialog("SpecialHarvest");
  pass(0.3);
  EXPECT_TRUE(says("主公，抢夺期间皇城会有3座名城生产特殊物资。") && !part("city_1"));
}

}  // namespace
