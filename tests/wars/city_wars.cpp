// Wars between players: over one castle, and the call for help.
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/player/lord.h"
#include "game/shell/game_ui.h"
#include "game/state/state_look.h"
#include "game/ui/managers.h"
#include "game/wars/city_war.h"
#include "game/world/world.h"
#include "tests/stage.h"

namespace {

// Plays wars over a single castle through the dialog cst_cw_info and through the call for help
// that starts from it. openAt() opens the dialog for a castle and a state, and what follows
// depends on whether a war is found there: a message, a way to attack, or the war with its buttons
// to join. Some tests replace the server's answer to get a war that is over or led by the unrest.
// Others log in as "season", where fields are fought over as well as castles.
constexpr int64_t kOwn = 1255262, kEnemy = 1261264, kFriend = 1241262;

class CityWarDialogs : public Stage {
 protected:
  CityWarDialogs() { enterCity(); }
  void openAt(int64_t castle, int state) {
    // The id holds the coordinates: 1261264 is the place [261,264], as the texts of the calls
    // below show.
    const Spot spot = Spot::of(castle);
    showDialog("cst_cw_info", Json::map({{"castle_id", castle}, {"pos_x", spot.x}, {"pos_y", spot.y}, {"land_type", 10001}, {"state", state}}), 98);
    pass(0.3);
  }
};

TEST_F(CityWarDialogs, WhereNoneIsOneBegins) {
  openAt(kOwn, 1);
  EXPECT_TRUE(says("本城没有城战"));
  EXPECT_FALSE(isShow("cst_cw_info"));
  DialogManager.closeAllDialog();
  openAt(kEnemy, 2);
  // With no war at a foreign castle the dialog gives way to the choice of heroes, so a new attack
  // can begin at once.
  EXPECT_FALSE(isShow("cst_cw_info"));
  EXPECT_TRUE(isShow("ModAtkCfg"));
}

TEST_F(CityWarDialogs, FriendsAreJoinedInAttackAndDefence) {
  openAt(1249278, 3);
  // Here both sides can be chosen, to join the attack or to start one's own; at a friend's castle
  // below only the defence is left.
  EXPECT_TRUE(says("参加进攻") && says("踏月归来") && part("btn_atk"));
  openAt(kFriend, 1);
  EXPECT_TRUE(says("参加防守") && !part("btn_atk"));
  tap("btn_jion");
  pass(0.5);
  EXPECT_TRUE(isShow("ModAtkCfg"));
}

TEST_F(CityWarDialogs, AreLeftOnceTheirWarIsOver) {
  openAt(kFriend, 1);
  EXPECT_TRUE(isShow("cst_cw_info"));
  // The dialog is open already and has to learn from a later answer that the war is gone.
  answer("getPlayerGroupInfoDetailByPos", refuse("此处没有城战"));
  pass(5);
  EXPECT_FALSE(isShow("cst_cw_info"));
}

TEST_F(CityWarDialogs, HelpIsCalledThreeTimes) {
  ask(session(), Request("createAtkUserGroup", kEnemy, "2000304,2000306", 3));
  pass(0.3);
  openAt(kEnemy, 2);
  EXPECT_FALSE(part("btn_atk"));                           // he leads one already
  const auto call = [this] {
    tap("btn_support");
    pass(0.3);
    // Once the calls are used up pnl_deny lies there, and a tap on it brings the reason instead of
    // the question.
    tap(part("pnl_deny") ? "pnl_deny" : "btn_send");
    pass(0.3);
  };
  call();
  // Declined once before counting: the loop must still begin with 3 left, so asking alone uses
  // nothing up.
  tap("btn_no");
  pass(0.3);
  tap("btn_close");
  pass(0.3);
  // The number is read before each sending, so it runs 3, 2, 1, and the call after the loop finds
  // 0.
  for (int left = 3; left > 0; --left) {
    call();
    EXPECT_TRUE(says(fmt::format("本次城战还可请求支援{}/3次", left)));
    tap("btn_yes");
    pass(0.5);
    EXPECT_FALSE(isShow("city_war_call_support"));
  }
  call();
  EXPECT_TRUE(says("本次城战求援次数已达上限") && says("当前可发送0/3次"));
  EXPECT_EQ(times("sendPlayGroupInfoToChat"), 3);
}

TEST_F(CityWarDialogs, TheCallSaysWhoAttacksWhom) {
  const auto lord = [](int64_t castle, int state, const char* name, int land = LandType::CASTLE) {
    return Json::map({{"castle_id", castle}, {"state", state}, {"state_owner", state}, {"castle_name", name}, {"land_type", land}});
  };
  const auto expect = [this](const Json& attacker, const Json& defender, const std::string& words, int side) {
    SCOPED_TRACE(words);
    showDialog("city_war_call_support", attacker, defender, 1);
    EXPECT_EQ(text("title_desc"), words);
    // The first button asks and the second confirms; only then is there a request to look at.
    for (const char* button : {"btn_send", "btn_yes"}) tap(button), pass(0.3);
    // The third argument tells whether the state attacks, 1, or defends, 2. Both kinds are checked
    // against the words shown.
    EXPECT_EQ(sent("sendPlayGroupInfoToChat").el(3).whole(), side);
    DialogManager.closeAllDialog();
    hostOf(Host::Info).closeAllDialog();
  };
  constexpr int kAttack = 1, kDefence = 2;
  // Gives another state whichever is his: 1 leads to 2, 2 to 3 and 3 back to 1.
  const int own = Uinfo::getUState(), other = own % 3 + 1;
  const int64_t home = Uinfo::getCastleId().whole();
  const Spot at = Spot::of(home);
  const std::string enemies = stateLook(other).name;
  expect(lord(home, own, "他"), lord(kEnemy, other, "敌"), fmt::format("我对{}的敌发起了城战[261,264]，请求支援！", enemies), kAttack);
  expect(lord(kEnemy, other, "敌"), lord(home, own, "他"), fmt::format("我的城池[{},{}]被{}的敌发起了城战，请求支援！", at.x, at.y, enemies),
         kDefence);

  logIn("season");
  enterCity();
  DialogManager.closeAllDialog();                          // the season has been announced
  const int ally = Uinfo::getUState(), foe = ally % 3 + 1;
  const std::string foes = stateLook(foe).name;
  // Open land without a name, so the words must speak of a state's field instead of somebody's
  // castle.
  const Json theirField = lord(kEnemy, foe, "", LandType::OPEN), ownField = lord(kEnemy, ally, "", LandType::OPEN);
  expect(lord(Uinfo::getCastleId().whole(), ally, "他"), theirField, fmt::format("我对{}的领地[261,264]发起了战争，请求支援！", foes), kAttack);
  expect(lord(kFriend, ally, "友"), theirField, fmt::format("我国友对{}的领地[261,264]发起了战争，请求支援！", foes), kAttack);
  expect(lord(kFriend, foe, "敌"), ownField, fmt::format("我国领土[261,264]被{}的敌发起战争，请求支援！", foes), kDefence);
}

TEST_F(CityWarDialogs, AnArmyOfTheUnrestShowsItsHeroes) {
  // The 3 in "0,3" is the round that is shown, and the heroes come with the war itself, ready for
  // the list that the tap opens.
  answer("getPlayerGroupInfoDetailByPos",
         Json::parse(R"([1, [{"gtid": 7, "aim_pos": 1241262, "def_state": 1, "def_land_type": 10001, "atk_land_type": 211,
    "atk_info_ex": "0,3", "atk_hero": [{"h_id": 2000304, "h_lv": 30, "h_blood_max": 1200}], "end_ts": 5}]])"));
  openAt(kFriend, 1);
  EXPECT_TRUE(says("第3轮") && says("参加驻防") && says("战斗中"));
  tap("pnl_clickTip");
  pass(0.3);
  EXPECT_TRUE(says("Lv.30"));
}

TEST_F(CityWarDialogs, FieldsOfTheStateAreDefended) {
  logIn("season");
  enterCity();
  GameUI::switchUI("MapModNext");
  pass(0.5);
  DialogManager.closeAllDialog();                          // the season has been announced
  World::jump({256, 263}, {}, World::Opens::Everything);
  pass(1);
  tap("btn_ground_battle");
  pass(0.5);
  EXPECT_TRUE(says("永安势力") && says("参加防守"));
  for (const char* button : {"btn_jion", "btn_cfm"}) tap(button), pass(0.5);
  // What is sent for a field is checked by its first and third arguments, 1 and 2.
  EXPECT_EQ(sent("addHeroToAreaBattle").el(1).whole(), 1);
  EXPECT_EQ(sent("addHeroToAreaBattle").el(3).whole(), 2);
}

TEST_F(CityWarDialogs, WhoAttacksHimIsListedAndHelpCalled) {
  logIn("season");                                         // armies of the unrest march against him
  enterCity();
  DialogManager.closeAllDialog();                          // the season has been announced
  tap("lbl_def_info");
  pass(0.5);
  // It is his own castle that is attacked, so there is nothing to join; calling for help remains.
  EXPECT_TRUE(isShow("cst_cw_info") && says("西凉军") && !part("btn_jion"));
  tap("btn_support");
  pass(0.3);
  tap("btn_send");
  pass(0.3);
  tap("btn_yes");
  pass(0.5);
  EXPECT_TRUE(says("求援信息已发送"));
}

}  // namespace
