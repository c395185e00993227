// The government office against the local game: what it shows is what a levy brings, and what protects the city.
#include "engine/time.h"
#include "game/buildings/output.h"
#include "game/buildings/wall.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/core/time_text.h"
#include "game/items/gain.h"
#include "game/items/remedy.h"
#include "game/player/lord.h"
#include "game/state/state_info.h"
#include "server/purse.h"
#include "tests/stage.h"

namespace {

// Joins name and first amount of each row in order, so one comparison checks which rows there are,
// their order and their sums.
std::string tableOf(const char* sources, bool territory = false) {   // the first resource of each row
  std::string all;
  for (const OutputRow& row : outputRows(Json::parse(sources), territory)) all += fmt::format("{} {},", row.name, row.amounts[0]);
  return all;
}

TEST(Output, AddsUpItsSources) {
  const std::string none = "季节加成 0,活动加成 0,其他加成 0,";
  // A share counts from the base: 0.1 of 1000 is 100, which makes 1100. Sources that aren't given
  // still have their row, with 0.
  EXPECT_EQ(tableOf(R"([{"base": {"1": 1000}}, {"tech_buf": {"1": 0.1}}])"), "基础产量 1000,科技加成 100," + none + "内政官加成 0,总产量 1100,");
  // The talent's 1500 are parts of ten thousand, so 150 of 1000. The 0.5 of vip_buf has no row of
  // its own but is in the total: 1000 + 500 + 150 + 77 = 1727. The improvement is added as it is
  // and has a row only when given.
  EXPECT_EQ(tableOf(R"([{"base": {"1": 1000}, "vip_buf": {"1": 0.5}, "talent_buf": {"1": 1500}, "improve_buf": {"1": 77}}])"),
            "基础产量 1000,科技加成 0," + none + "内政官加成 150,改良加成 77,总产量 1727,");
  // In a territory one more row appears. Its share of a base of 0 is 0, so the fixed 77 are all
  // that is left.
  EXPECT_EQ(tableOf(R"([{"improve_buf": {"1": 77}, "new_inner_buff": {"1": 0.2}}])", true),
            "基础产量 0,科技加成 0," + none + "领土加成 0,内政官加成 0,改良加成 77,总产量 77,");
}

class OfficeTest : public Stage {
 protected:
  // Rows count from 1. They lie inside the first cell of the list, so the page of the city must be
  // open.
  Widget inForce(int number) const { return Widget(cell("list", 1)["rows"].node()->children().at(static_cast<size_t>(number - 1))); }
  void SetUp() override {
    enterCity();
    showDialog("Office");
    pass(0.2);
  }
};

TEST_F(OfficeTest, LeviesWhatTheCityYields) {
  // Read before the levy, as a promise that the silver gained has to match to the last digit.
  const std::string silver = cell("srw_resource", 8)["lbl_res_1"].text();
  const int64_t before = getItemNum(SILVER);
  EXPECT_EQ(text("lbl_tax_times"), "今日可征收次数：4/12");
  tap("btn_doTax");
  pass(0.3);
  EXPECT_EQ(numberFormat(getItemNum(SILVER) - before), silver);
  EXPECT_EQ(text("lbl_tax_times"), "今日可征收次数：3/12");
  // Closing the office after a levy makes the client fetch the fields again, once. The number so
  // far is noted to count from.
  const int asked = times("getAllResBuildingInfo");
  DialogManager.closeDialogByName("Office");
  pass(0.3);
  EXPECT_EQ(times("getAllResBuildingInfo"), asked + 1);    // the fields show the levies too

  showDialog("Office");
  pass(0.2);
  // Uses up the three levies that are left. Together they cause one further fetch of the fields,
  // not three.
  for (int levy = 0; levy < 3; ++levy) {
    tap("btn_doTax");
    pass(1);
  }
  remedy({SILVER});
  pass(0.1);
  // With no levy left, the office isn't offered as a way to get silver.
  EXPECT_FALSE(says("前往征收"));
  EXPECT_EQ(times("getAllResBuildingInfo"), asked + 2);
  EXPECT_TRUE(text("lbl_tax_times").starts_with("还有49:")) << text("lbl_tax_times");
  const int fetched = times("getGovInfo");
  // The wait shown is below 50 minutes, which are 3000 seconds, so it is over after the jump. The
  // office then asks the server by itself, once, and has one levy again.
  Time::advance(3000);
  pass(3);
  EXPECT_EQ(times("getGovInfo"), fetched + 1);
  EXPECT_EQ(text("lbl_tax_times"), "今日可征收次数：1/12");
  remedy({SILVER});
  pass(0.1);
  EXPECT_TRUE(says("前往征收"));                               // who lacks silver is shown that way
}

TEST_F(OfficeTest, TheFieldsHearOfALevyAlsoAfterMidnight) {
  keepPeace();
  tap("btn_doTax");
  pass(0.3);
  // Five seconds into the next day. The levy was made on the day before, and closing the office
  // must still fetch the fields.
  Time::advance(static_cast<double>(Time::nextMidnight(getSvcTime()) - getSvcTime() + 5));
  pass(2);
  // Counted after midnight, so that whatever the new day fetches by itself isn't mistaken for the
  // effect of closing.
  const int asked = times("getAllResBuildingInfo");
  DialogManager.closeDialogByName("Office");
  pass(0.3);
  EXPECT_EQ(times("getAllResBuildingInfo"), asked + 1);
}

TEST_F(OfficeTest, ShowsHowTheCityIsProtected) {
  tap("btn_city");
  pass(0.2);
  EXPECT_TRUE(says("我军在120,340击退"));
  EXPECT_EQ(inForce(3)["lbl_state"].text(), "剩余时间  01:59:55");
  // One second more than two hours, so the protection that was running has ended for certain.
  Time::advance(7201);
  pass(1);
  EXPECT_EQ(inForce(3)["lbl_state"].text(), "未开启");
  hostOf(Host::Info).closeAllDialog();                     // the officer has gone meanwhile

  // Both ways are provided for: with the item in stock it is used, otherwise one is bought for 80
  // gold, which asks for a confirmation. What is bought is used at once, so the stock is 0 then.
  const int64_t gold = getItemNum(GOLD), held = getItemNum(11006);
  tap(inForce(3)["btn_open"]);
  pass(0.2);
  tap(held > 0 ? "btn_use" : "btn_buy");
  pass(0.2);
  if (held == 0) tap("btn_yes");
  pass(0.5);
  EXPECT_EQ(getItemNum(GOLD), held > 0 ? gold : gold - 80);
  EXPECT_EQ(getItemNum(11006), std::max<int64_t>(0, held - 1));
  EXPECT_TRUE(says("城池保护时间增加8小时"));
  // The last digit is left open, as seconds have passed since the purchase.
  EXPECT_TRUE(inForce(3)["lbl_state"].text().starts_with("剩余时间  07:59:5")) << inForce(3)["lbl_state"].text();
  // 28800 seconds are the eight hours. Both sides drop their last digit before they are compared.
  EXPECT_EQ(Uinfo::getProtectTs() / 10, (getSvcTime() + 28800) / 10);

  // Closing the page of the city fetches the office's data again. Opened once more, it tells what
  // has happened meanwhile.
  const int asked = times("getGovInfo");
  DialogManager.closeDialogByName("OfficeInCity");
  pass(0.3);
  EXPECT_EQ(times("getGovInfo"), asked + 1);
  hostOf(Host::Info).closeAllDialog();
  tap("btn_city");
  pass(0.2);
  EXPECT_TRUE(says("城墙升至Lv.25"));                          // while he was there
}

TEST_F(OfficeTest, TellsOfAttacksOnTheCity) {
  // Has to reach the server before the time jump, as the attacks fall into these hours.
  ask(session(), Request("disableAutoEmployWallHero"));    // else they are cured at once
  pass(0.3);
  Time::advance(12 * 3600);                                // it was protected for two hours
  pass(1);
  hostOf(Host::Info).closeAllDialog();
  // The office is opened anew, so that it asks for the reports of the hours gone by.
  DialogManager.closeAllDialog();
  showDialog("Office");
  pass(0.3);
  hostOf(Host::Info).closeAllDialog();
  tap("btn_city");
  pass(0.2);
  EXPECT_TRUE(says("来犯"));
  // A guard counts as hurt as soon as he is below his own maximum.
  const auto isHurt = [](const Json& guard) { return guard["blood"].whole() < guard["h_blood_max"].whole(); };
  EXPECT_GT(std::ranges::count_if(Wall::guards(), isHurt), 1);             // one was before
}

TEST_F(OfficeTest, HiresBuilders) {
  const Json team = Json::map({{"build_team_ts", 0}, {"state", "lock"}});
  // Replaces the server's answer: one locked team and empty lists. SetUp() has opened the office
  // with the usual one, so it must be closed and opened again to take this in.
  answer("getGovInfo", ok(Json::array({team}), Json::array(), Json::array(), Json::array(), Json::map({{"free_count", 12}})));
  DialogManager.closeDialogByName("Office");
  showDialog("Office");
  pass(0.2);
  hostOf(Host::Info).closeAllDialog();
  tap("btn_city");
  pass(0.2);
  EXPECT_TRUE(says("暂无军事信息"));
  EXPECT_EQ(inForce(1)["lbl_state"].text(), "未开启");
  const int64_t gold = getItemNum(GOLD);
  tap(inForce(1)["btn_open"]);
  pass(0.2);
  tap("btn2");
  pass(0.2);
  tap("btn_yes");                                          // a thousand for a week
  pass(0.3);
  EXPECT_EQ(getItemNum(GOLD), gold - 1000);
  EXPECT_TRUE(inForce(1)["lbl_state"].text().starts_with("剩余时间  13d 23:59:")) << inForce(1)["lbl_state"].text();
  EXPECT_EQ(inForce(1)["btn_extend"].text(), "已开启");
}

// What he has learned makes a rank cheaper: for what is shown, what calls him and what is taken alike.
TEST_F(Stage, ARankHasOnePrice) {
  enterCity();
  // Gives goods on both sides: the server books them, and the client takes them from the second
  // element of the same answer without showing anything. Otherwise the two would disagree about
  // what he can pay.
  const auto gain = [this](const char* goods) {
    server.answer("test", [goods](server::Player& player, const Json&) { return ok(give(player, goods)); });
    ask(session(), Request("test").store(gained(2, Show::None)));
    pass(0.3);
  };
  constexpr int kStone = 1201, kTiles = 1203;
  gain("1201|6,1202|9,1203|17");                           // 18 of each are needed, not 21
  // With 17 of 1203 he is one short; the next gain makes it 18 and the rank is within reach.
  EXPECT_FALSE(StateInfo::canOfficeUp());
  gain("1203|1");
  EXPECT_TRUE(StateInfo::canOfficeUp());
  Json ranks = Json::array();                              // so that attack isn't what defence is
  // Attack becomes 30 times the rank's level while defence stays 1. The 360 and 390 expected below
  // are thus the levels 12 and 13, and a mix-up of the two values would show.
  for (Json rank : ConfigData::rows("lv_office"))
    rank.set("hero_stat", fmt::format("def|1;atk|{};blood|2", rank["office_lv"].whole() * 30)), ranks.add(rank);
  // Must be in place before the dialog opens, which reads its numbers from there.
  ConfigData::take(Json::map({{"cfg_lv_office", ranks}}));
  showDialog("StateOfficeUp");
  EXPECT_EQ(std::pair(text("lbl_atk"), text("lbl_atk_next")), std::pair(std::string("360"), std::string("390")));
  EXPECT_FALSE(says("获取"));
  tap("btn_up");
  pass(0.5);
  EXPECT_EQ(text("lbl_office"), "卫将军");
  // The promotion takes exactly what was given: nothing of the two is left, so the price taken is
  // the one that canOfficeUp() reckoned with.
  EXPECT_EQ(getItemNum(kStone) + getItemNum(kTiles), 0);
  EXPECT_FALSE(StateInfo::canOfficeUp());
}

TEST_F(OfficeTest, AsksNobodyWhoComesToHireWhetherHeWantsTo) {
  DialogManager.closeAllDialog();
  // Removes the hires on the server while the office is closed, so both openings below find the
  // officer gone.
  asPlayer([](server::Player& player) { player.world.set("hires", Json::array()); });
  for (const bool comesToHire : {false, true}) {
    showDialog("Office", "", Json(), comesToHire);
    pass(0.3);
    // The question comes up just when he has opened the office for another reason. If he comes to
    // hire, the dialog for it opens straight away.
    EXPECT_EQ(says("内政官已过期，是否重新招募？"), !comesToHire);
    EXPECT_EQ(isShow("EmployTalent"), comesToHire);
    // The question of the first pass has to be gone before the second, where it must not be found.
    hostOf(Host::Info).closeAllDialog();
    DialogManager.closeAllDialog();
  }
}

}  // namespace
