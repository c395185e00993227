// Who holds an office in the state: elections, appointments, and the court of an independent state.
#include "game/state/offices.h"

#include "engine/time.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/items/items.h"
#include "game/net/pushes.h"
#include "game/player/kept.h"
#include "game/player/lord.h"
#include "game/player/profile.h"
#include "game/player/records.h"
#include "game/state/season.h"
#include "game/state/state_info.h"
#include "server/mail.h"
#include "tests/stage.h"

namespace {

constexpr double kHour = 3600, kDay = 24 * kHour;

struct OfficesTest : Stage {
  void open(const char* dialog) {
    showDialog(dialog);
    pass(0.3);
  }
  void wait(double seconds) {
    Time::advance(seconds);
    pass(1.5);
  }
  void agree() {
    pass(0.2);
    tap("btn_yes");
    pass(0.4);
  }
  Widget rowOf(const char* list, const char* name) const {
    for (int number = 1; number <= 20; ++number)
      if (const Widget row = cell(list, number); row["lbl_name"].text() == name) return row;
    return {};
  }
};

TEST_F(OfficesTest, CostGoldWhereSomebodyHasToLeave) {
  const Json all =
      Json::parse(R"([{"uid": 1, "uchief": 3, "is_freefire": 0}, {"uid": 2, "uchief": 4, "is_freefire": 0}, {"uid": 3, "uchief": 4, "is_freefire": 1},
                                   {"uid": 4, "uchief": 0, "is_freefire": 0}])");
  const struct {
    int uid, office;
    int64_t price;
  } kCases[] = {{4, Post::General, 0},      {4, Post::Strategist, 100}, {2, Post::Strategist, 200},
                {3, Post::Strategist, 100}, {2, Post::Chancellor, 100}, {1, Post::General, 100}};
  for (const auto& row : kCases) EXPECT_EQ(appointPrice(all, rows::find(all, "uid", row.uid), row.office), row.price) << row.uid << " " << row.office;
  EXPECT_EQ(voteWeight(Json::parse(R"({"uoffice_lv": 0, "vip": 0, "uvote": 0})")), 1);
  EXPECT_EQ(voteWeight(Json::parse(R"({"uoffice_lv": 12, "vip": 5, "uvote": 7})")), 25);
}

TEST_F(OfficesTest, AreElected) {
  enterCity();
  open("state_mbr_next");
  EXPECT_EQ(text("pnl_king_name"), "山河主人");
  EXPECT_EQ(cell("list_mbr", 1)["lbl_office"].text(), "国王");
  EXPECT_TRUE(part("btn_set_gnl"));

  wait(kHour);                                             // the next election has begun: it shows so by itself
  const int64_t gold = getItemNum(GOLD);
  tap("btn_enroll");
  agree();
  EXPECT_EQ(text("btn_enroll"), "已报名");
  EXPECT_EQ(getItemNum(GOLD), gold - 100);

  wait(2 * kDay);
  EXPECT_TRUE(says("主公当前可投票数:37(超时未投票则自动弃权)(未投票)"));
  const auto votes = [this] { return Json(cell("list_mbr", 1)["lbl_count"].text()).whole(); };
  int64_t before = votes();
  tap(cell("list_mbr", 1)["btn_call"]);
  agree();
  EXPECT_EQ(votes(), before + 37);
  EXPECT_EQ(Uinfo::getInfoFromLocal(InfoType::PLAYER)["uvote"].whole(), 0);
  before = votes();
  tap(cell("list_mbr", 1)["btn_call_0"]);
  agree();
  EXPECT_EQ(votes(), before + 1);
  changing(InfoType::PLAYER).set("vip", 1);
  tap(cell("list_mbr", 1)["btn_call_0"]);
  pass(0.2);
  EXPECT_TRUE(says("请提升至VIP2"));
  EXPECT_EQ(times("voteToStateElectionByGold"), 1);
}

TEST_F(OfficesTest, AreLostByAKingWhoDoesNotStandAgain) {
  enterCity();
  for (const double step : {kHour, 2 * kDay, kDay}) wait(step);
  open("state_mbr_next");
  EXPECT_NE(text("pnl_king_name"), "山河主人");
  std::string letters;
  asPlayer([&](server::Player& player) { letters = server::mailsOf(player).write(); });
  for (const char* title : {"官员选举", "王位更替"}) EXPECT_NE(letters.find(title), std::string::npos) << "he hears of it";
}

TEST_F(OfficesTest, StayToBeVotedForWhileTheServerIsLate) {
  enterCity();
  answer("getStateElectionInfo", ok(Json::map({{"step", 2}, {"next_step_ts", getSvcTime() + 1}})));
  open("state_mbr_next");
  pass(10);
  EXPECT_LE(times("getStateElectionInfo"), 5);
  answer("getStateElectionInfo", refuse("稍后再试"));
  pass(20);
  EXPECT_TRUE(isShow("state_mbr_next") && !says("稍后再试"));
}

TEST_F(OfficesTest, CloseWhatTheyCannotShow) {
  enterCity();
  const std::pair<Json, const char*> kCases[] = {{Json::parse(R"([1, {"step": 0}])"), "州城开放时开启国家官员"},
                                                 {Json::parse(R"([1, {"step": 9}])"), "数据异常"},
                                                 {Json::array({0, "服务器繁忙"}), "服务器繁忙"}};
  for (const auto& [reply, words] : kCases) {
    answer("getStateElectionInfo", reply);
    open("state_mbr_next");
    EXPECT_FALSE(isShow("state_mbr_next"));
    EXPECT_TRUE(says(words));
    tap("btn1");
    pass(0.2);
  }
}

TEST_F(OfficesTest, AreGivenAndTakenByTheKing) {
  logIn("season");
  enterCity();
  push(511, R"({"info": [{"scid": 11, "step": 16, "next_step_ts": 1700090000}]})");
  open("state_mbr_next_new");
  EXPECT_TRUE(says("国王换任倒计时："));
  EXPECT_EQ(part("Image_important2")["lbl_name"].text(), "听雨");

  const int64_t before = getItemNum(GOLD);
  tap(cell("sl_general", 2));                              // an empty place
  pass(0.3);
  tap(rowOf("list_general", "半盏清茶")["btn_apt"]);
  agree();
  EXPECT_TRUE(says("任命成功"));
  EXPECT_EQ(sent("appointGoodBoy"), Json::array({2011, 4}));
  EXPECT_EQ(getItemNum(GOLD), before);
  tap("btn1");
  pass(0.2);
  tap("btn_close");
  pass(0.4);
  EXPECT_EQ(rowOf("sl_general", "半盏清茶")["lbl_lv"].text(), "Lv.98");

  tap(part("Image_important3"));                           // the strategist
  pass(0.3);
  tap(cell("lines", 2));
  agree();
  EXPECT_EQ(sent("fireGoodBoy"), Json::array({2005, 3}));
  tap("btn1");
  pass(0.2);
  EXPECT_EQ(part("Image_important3")["lbl_name"].text(), "空缺");

  tap(part("Image_important2"));
  pass(0.3);
  tap(cell("lines", 3));
  pass(0.4);
  EXPECT_TRUE(says("禅让成功，王位已由玩家听雨继承"));
  EXPECT_EQ(Uinfo::getPchief(), 0);
  EXPECT_EQ(StateInfo::getStateAuthName(), "听雨");
  tap("btn1");
  pass(0.2);
  tap(part("Image_important2"));                           // he has no say any more
  pass(0.2);
  EXPECT_FALSE(isShow("appointment_general"));
  openProfile(2003);
  pass(0.4);
  EXPECT_EQ(text("lbl_chief"), "王");                      // as all know him now
}

TEST_F(OfficesTest, HavePrivileges) {
  enterCity();
  const struct {
    int season, independent, rows;
    bool hasSeason;
  } kCases[] = {{1, 0, 5, false}, {1, 1, 7, true}, {2, 0, 5, true}, {2, 1, 9, true}};
  for (const auto& row : kCases) {
    BattleSeasonOperate::setImperialCityType(row.season);
    changing(InfoType::STATEINDEPENDENCE).set("state_independent", row.independent);
    pass(0.5);
    opened();                                              // he is told of a new season
    open("state_chief_fnc");
    EXPECT_TRUE(cell("ListFunc", row.rows)) << row.rows;
    EXPECT_FALSE(cell("ListFunc", row.rows + 1)) << row.rows;
    EXPECT_EQ(static_cast<bool>(part("btn_season")), row.hasSeason) << row.rows;
    EXPECT_EQ(cell("ListFunc", row.rows - 1)["TxtNum4"].text(), "5");
    tap("btn_close");
    pass(0.2);
  }
}

}  // namespace
