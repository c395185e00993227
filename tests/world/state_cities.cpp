// The cities of a state: who becomes their lord, and how they are kept.
#include "game/config/ids.h"
#include "game/config/mail_types.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/state/season.h"
#include "server/changes.h"
#include "server/commands/state/relief.h"
#include "server/commands/world/castellans.h"
#include "server/commands/world/lands.h"
#include "server/commands/world/town_window.h"
#include "server/purse.h"
#include "tests/stage.h"

namespace {

struct StateCities : Stage {
  StateCities() { enterCity(); }
  Widget city(std::string_view name) const {               // the cell that shows it
    for (int row = 1; Widget shown = cell("list_city", row); ++row)
      if (shown["lbl_name"].text().ends_with(name)) return shown;
    return {};
  }
  void agree() {
    tap("btn_yes");
    pass(0.4);
  }
  void showCities() {
    showDialog("StateCity");
    pass(0.5);
  }
  // What the window shows of a city that the server describes so.
  std::string shownOf(const char* record) {
    showDialog("RebuildCity", Json::parse(record), "小沛");
    pass(0.1);
    std::string all;
    for (const char* one : {"main_1", "main_2", "btn_ok", "pnl_time"})
      if (part(one)) all += std::string(one) + " ";
    return all;
  }
};

TEST_F(StateCities, AreRebuiltByWhoWantsToBeTheirLord) {
  showCities();
  const Widget free = city("坎和城");
  EXPECT_FALSE(free["lbl_soldier"].shown() || free["btn_repair"].shown() || free["btn_giveup"].shown());
  EXPECT_EQ(free["lbl_owner"].text(), "所属：魏国");
  const int64_t wood = getItemNum(WOOD);
  tap(free["btn_rebuild"]);
  pass(0.2);
  tap("btn_ok");
  pass(0.2);
  agree();
  EXPECT_TRUE(says("恭喜主公成为坎和城城主。"));
  EXPECT_LT(getItemNum(WOOD), wood);
  EXPECT_FALSE(isShow("RebuildCity"));
  tap("btn1");
  pass(0.5);
  EXPECT_EQ(city("坎和城")["lbl_owner"].text(), "所属：山河主人");
  tap(city("坎和城")["btn_giveup"]);
  pass(0.2);
  EXPECT_TRUE(says("确定放弃坎和城么？"));
  agree();
  EXPECT_TRUE(city("坎和城")["btn_rebuild"].shown());
}

TEST_F(StateCities, ChooseAmongThoseWhoFoughtForThem) {
  showCities();
  tap(city("震贞城")["btn_rebuild"]);
  pass(0.2);
  EXPECT_FALSE(part("main_2"));
  tap("btn_ok");
  pass(0.2);
  agree();
  EXPECT_TRUE(says("已参与城主竞选"));
  tap("btn1");
  pass(0.3);
  EXPECT_TRUE(part("main_2") && says("山河主人") && says("后爵位最高的候选人当选城主"));
  passLong(3100);
  EXPECT_FALSE(isShow("RebuildCity"));
  showCities();
  EXPECT_EQ(city("震贞城")["lbl_owner"].text(), "所属：山河主人");   // his office is the highest
  Json mails;
  ask(session(), Request("getMailsInfoByPage2", 1, MailDisplayType::SYSTEM), [&](const Reply& reply) { mails = reply.el(2); });
  pass(0.3);
  EXPECT_TRUE(std::ranges::any_of(mails, [](const Json& mail) { return mail["title"].text() == "城主竞选"; }));
}

TEST_F(StateCities, TellWhoMayApplyAndWhen) {
  const struct {
    const char *record, *shows, *says;
  } kCases[] = {
      {R"({"castle_id": 1, "cqr_uid": 2, "rebuildItem": "2|10001,4|9000"})", "main_1 btn_ok ", "消耗: 木材\u00a010K  镔铁\u00a09000"},
      {R"({"castle_id": 1, "has_election": 1, "election_ts": 1, "is_apply": 1})", "main_1 btn_ok ", ""},
      {R"({"castle_id": 1, "has_election": 1, "election_ts": 4000000000, "isAtker": 1})", "main_1 btn_ok ", ""},
      {R"({"castle_id": 1, "has_election": 1, "election_ts": 4000000000, "isAtker": 1, "is_apply": 1})", "main_2 pnl_time ", "最高的候选人"},
      {R"({"castle_id": 1, "has_election": 1, "election_ts": 4000000000})", "main_1 pnl_time ", "您未参与攻城战不能立即申请城主"},
      {R"({"castle_id": 1, "has_election": 1, "election_ts": 4000000000, "applicatans": [{"uname": "听雨"}]})", "main_2 pnl_time ", "听雨"},
  };
  for (const auto& [record, shows, words] : kCases) {
    EXPECT_EQ(shownOf(record), shows) << record;
    EXPECT_TRUE(says(words)) << record;
  }
  shownOf(R"({"castle_id": 1, "cqr_uid": 1001})");
  EXPECT_TRUE(!isShow("RebuildCity") && says("恭喜主公成为小沛城主。"));
  tap("btn1");
  shownOf(R"({"castle_id": 1, "cqr_uid": 2, "rebuildItem": "1001|900000"})");
  tap("btn_ok");
  EXPECT_TRUE(says("不足，是否前往购买？"));
  agree();
  EXPECT_TRUE(isShow("GetResource"));
  DialogManager.closeDialogByName("GetResource");
  shownOf(R"({"castle_id": 1, "cqr_uid": 2, "rebuildItem": "10|900000000"})");
  tap("btn_ok");
  EXPECT_TRUE(says("当前元宝不足，是否前往购买？"));
  agree();
  EXPECT_TRUE(isShow("VIP"));
}

TEST_F(StateCities, OfTheCentreNeedNoLordsInASeason) {
  BattleSeasonOperate::setImperialCityType(2);
  answer("getAllCityInfo",
         Json::parse(R"([1, [{"castle_id": 1250270, "land_type": 5101, "castle_lv": 4, "uid": 1001, "nowleft": 1, "allleft": 9}], 0])"));
  showCities();
  const Widget own = cell("list_city", 1);
  EXPECT_TRUE(own["btn_giveup"].shown());
  EXPECT_FALSE(own["btn_repair"].shown() || own["btn_rebuild"].shown());
  DialogManager.closeDialogByName("StateCity");
  answer("getLocalMapByPos", refuse(""));                  // nobody tells its name
  showCities();
  hostOf(Host::Info).closeAllDialog();                     // what tells of the season
  tap(cell("list_city", 1)["btn_giveup"]);
  EXPECT_TRUE(says("确定放弃这座城池么？"));
}

TEST_F(StateCities, GoToOneOfThoseWhoWonThem) {
  asPlayer([](server::Player& player) { electCastellan(player, landAt(player, 1230290), false); });
  showCities();
  tap(city("坎和城")["btn_rebuild"]);
  pass(0.3);
  EXPECT_TRUE(part("main_2") && says("听雨") && says("您未参与攻城战不能立即申请城主"));
  EXPECT_FALSE(part("btn_ok"));
  passLong(1900);
  showCities();
  EXPECT_EQ(city("坎和城")["lbl_owner"].text(), "所属：听雨");
}

TEST_F(StateCities, PreferWhoHasFoughtAndPayTheOthersBack) {
  constexpr int64_t kTown = 1230290, kHighest = 12;        // office of the made-up lords who stand as well
  std::string price;
  int64_t last = 0;                                        // letter
  const struct {
    int64_t office;
    int state;                                             // whose town it is by then
    const char* words;
    bool isLord, isWonAgain = false;                       // isWonAgain: which begins another election
  } kCases[] = {{kHighest, 2, "无人当选。主公参选的花费随信退还", false},
                {kHighest, 1, "无人当选。主公参选的花费随信退还", false, true},
                {kHighest - 1, 1, "当选城主。主公参选的花费随信退还", false},
                {kHighest, 1, "当选城主。", true}};
  for (const auto& [office, state, words, isLord, isWonAgain] : kCases) {
    SCOPED_TRACE(words);
    const auto give = [](server::Player& player, int to) {
      keepTown(player, Spot::of(kTown), Json::map({{"state", to}, {"cqr_uid", to}, {"lord", ""}}));
    };
    asPlayer([&](server::Player& player) {
      player.set("getPlayerInfo", "uoffice_lv", office);
      give(player, player.profile().state());
      electCastellan(player, landAt(player, kTown), true);
      price = townRecord(player, landAt(player, kTown))["rebuildItem"].text();
      present(player, price);
    });
    ask(session(), Request("applyCityCastellan", kTown));
    pass(0.2);
    asPlayer([&](server::Player& player) {
      give(player, state);
      if (isWonAgain) electCastellan(player, landAt(player, kTown), true);
    });
    passLong(1900);
    Json letter;
    ask(session(), Request("getMailsInfoByPage2", 1, MailDisplayType::SYSTEM), [&](const Reply& reply) {
      for (const Json& mail : reply.el(2))
        if (mail["mid"].whole() > last && mail["title"].text() == "城主竞选") letter = mail;
    });
    pass(0.3);
    last = letter["mid"].whole();
    EXPECT_NE(letter["content"].text().find(words), std::string::npos) << letter.write();
    EXPECT_EQ(letter["content2"].text(), isLord ? "" : price);
    asPlayer([&](server::Player& player) { EXPECT_EQ(landAt(player, kTown).row["cqr_uid"].whole() == player.uid, isLord); });
  }
}

TEST_F(StateCities, HelpALordWhoseCastleWasBroken) {
  for (int time = 0; time < 2; ++time) asPlayer([](server::Player& player) { offerRelief(player); });    // before he has taken the first
  pass(0.5);
  const int64_t silver = getItemNum(SILVER);
  EXPECT_TRUE(says("高级重建家园"));
  tap("btn_get");
  pass(0.3);
  EXPECT_EQ(getItemNum(SILVER), silver + 2 * 500000);
  showDialog("RebuildHelp");
  tap("btn_get");
  pass(0.3);
  EXPECT_TRUE(says("救援物资已领取"));
}

TEST_F(StateCities, SendReliefToWhomEnemiesHaveBroken) {
  answer("gainRobBackReward", Json::parse(R"([1, [{"itemid": 1, "count": 150}]])"));
  int followed = 0;
  const int64_t silver = getItemNum(SILVER);
  showDialog("RebuildHelp", Json::parse(R"({"reward": "1|100,2|30,1|50", "max_type": 3})"), [&] { ++followed; });
  EXPECT_TRUE(says("x150") && says("国家分发了救援物资"));
  EXPECT_FALSE(says("x100"));
  tap("btn_get");
  pass(0.3);
  EXPECT_EQ(getItemNum(SILVER), silver + 150);
  EXPECT_EQ(followed, 1);
}

}  // namespace
