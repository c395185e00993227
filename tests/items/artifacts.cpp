// The artifacts of the state, from their pieces to their stars.
#include "game/items/artifacts.h"

#include "engine/time.h"
#include "game/core/session.h"
#include "game/player/hero_operate.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "server/purse.h"
#include "tests/stage.h"

namespace {

// Opens the artifact window in the city before each test and runs on for half a second. The
// helpers wait as long after each tap, so that an expectation reads the screen after the press has
// worked.
class ArtifactTest : public Stage {
 protected:
  void SetUp() override {
    enterCity();
    showDialog("WeaponMod", true);
    pass(0.5);
  }
  Widget row(int type) const { return cell("list", type); }
  void press(int type, const char* button) {
    tap(row(type)[button]);
    pass(0.5);
  }
  void agree() {
    tap("btn_yes");
    pass(0.5);
  }
};

// Needs neither window nor login, since stageOf gets the record, the player's level and the time,
// here 100, as arguments. An end at 101 is still ahead and one at 100 is over. Level 100 with one
// star rises on, as its cap is 110; level 110 asks for the next star.
TEST_F(Stage, AnArtifactGoesFromStageToStage) {
  using enum ArtifactStage;
  const struct {
    const char* record;
    int player;
    ArtifactStage stage;
  } kCases[] = {{R"({"type": 1})", 49, Locked},
                {R"({"type": 1})", 50, Unforged},
                {R"({"type": 1, "lv": 1, "create_ts": 101})", 50, Forging},
                {R"({"type": 1, "lv": 1, "create_ts": 100})", 50, Rising},
                {R"({"type": 1, "lv": 99})", 50, Rising},
                {R"({"type": 1, "lv": 100})", 50, WantsStar},
                {R"({"type": 1, "lv": 100, "star": 1})", 50, Rising},
                {R"({"type": 1, "lv": 110, "star": 1, "step": 1, "ts": 101})", 50, Cooling},
                {R"({"type": 1, "lv": 110, "star": 1, "step": 1, "ts": 100})", 50, WantsStar},
                {R"({"type": 1, "lv": 200, "star": 6})", 50, Rising}};
  for (const auto& [record, player, stage] : kCases) EXPECT_EQ(stageOf({Json::parse(record)}, player, 100), stage) << record << player;
  // Each of the first stars is worth ten levels above 100, but the seventh lifts the cap from 160
  // to 200.
  EXPECT_EQ(levelCap(1), 110);
  EXPECT_EQ(levelCap(6), 160);
  EXPECT_EQ(levelCap(7), 200);
}

TEST_F(ArtifactTest, ItRisesWithLuck) {
  const int64_t iron = getItemNum(IRON);
  EXPECT_EQ(row(1)["btn_upgrade"].text(), "4倍暴击");
  // Reads the hero's record at each call, so the same lambda gives the value before and after the
  // rise.
  const auto attack = [] { return HeroOperate::getHeroByHid(HeroOperate::ids(Duty::Wall).at(0)).row["h_atk"].whole(); };
  const int64_t before = attack();
  EXPECT_TRUE(says("能工巧匠:国器升级进度翻倍（剩余3次）"));
  press(1, "btn_upgrade");
  EXPECT_TRUE(says("进度提升80%") && says("（剩余2次）"));
  EXPECT_EQ(row(1)["lbl_name"].text(), "Lv.57 人皇剑");
  // 44 is less than the 80 just gained, so the bar has run over into a new level.
  EXPECT_EQ(row(1)["lbl_exp"].text(), "升级进度：44%");
  EXPECT_EQ(getItemNum(IRON), iron - 12400);
  // A refused rise must leave both progress and iron as they were, so the cost may not be booked
  // before the server agrees.
  answer("doWeaponLv", refuse("服务器繁忙"));
  press(1, "btn_upgrade");
  EXPECT_TRUE(says("服务器繁忙"));
  EXPECT_EQ(artifactOf(1).percent(), 44);
  EXPECT_EQ(getItemNum(IRON), iron - 12400);
  DialogManager.closeDialogByName("WeaponMod");
  pass(0.5);
  EXPECT_GT(attack(), before) << "of all heroes, also of guards";
}

TEST_F(ArtifactTest, MissingPiecesAreBoughtAndForged) {
  const int64_t gold = getItemNum(GOLD), iron = getItemNum(IRON);
  press(4, "btn_collect");
  // The plan takes six pieces: the first purchase makes five, the second completes it, and the
  // window closes by itself.
  for (const char* news : {"当前碎片数量:5/6", "图纸碎片数量已足够"}) {
    tap("btn_buy");
    agree();
    EXPECT_TRUE(says(news));
  }
  EXPECT_FALSE(isShow("WeaponPiece"));
  EXPECT_EQ(getItemNum(GOLD), gold - 100);
  press(4, "btn_collect");
  EXPECT_EQ(getItemNum(IRON), iron - 200000);
  EXPECT_EQ(getItemNum(planOf(4).id), 0);
  EXPECT_EQ(row(4)["lbl_state"].text(), "打造中");
  // Half a second has passed in press, so 2370 of the 2400 seconds are over and 30 are left. The
  // question asks 60 gold for them, two a second.
  Time::advance(2400 - 30.5);                              // it takes forty minutes
  press(4, "btn_quick");
  EXPECT_TRUE(says("加速国器打造需要60元宝"));
  agree();
  // 100 for the two pieces and 58 for the 29 seconds that were left when the server counted.
  EXPECT_EQ(getItemNum(GOLD), gold - 158) << "what the server counts, a second later";
  EXPECT_EQ(row(4)["lbl_name"].text(), "Lv.1 天黎图");
}

TEST_F(ArtifactTest, AStarComesInStepsWithAPauseAfterEach) {
  constexpr int kIron = 6009;
  const int64_t held = getItemNum(kIron), gold = getItemNum(GOLD);
  press(2, "btn_collect");
  EXPECT_TRUE(says("防御:+2535+150"));
  tap("btn_ok");
  pass(0.5);
  EXPECT_FALSE(isShow("WeaponTransform"));
  EXPECT_EQ(getItemNum(kIron), held - 2);
  EXPECT_EQ(row(2)["lbl_state"].text(), "改造 2/4");
  press(2, "btn_quick");
  EXPECT_TRUE(says("清除改造冷却时间需要120元宝"));
  agree();
  EXPECT_EQ(getItemNum(GOLD), gold - 120);
  // Takes all but one on the server's side. The client learns of it only by the fetch that
  // follows.
  asPlayer([](server::Player& player) { server::pay(player, server::itemText(kIron, server::held(player, kIron) - 1)); });
  refetch(session(), {InfoType::ITEM});
  pass(0.5);
  press(2, "btn_collect");
  tap("btn_ok");                                           // he has one left, and needs two
  pass(0.5);
  // Still the one request of the first step: with too little iron the second tap sends nothing.
  EXPECT_EQ(times("doWeaponUpgrade"), 1);
}

TEST_F(ArtifactTest, ItIsFetchedWhenSomethingMayHaveChanged) {
  const int before = times("getWeaponInfo");
  pass(3);
  EXPECT_EQ(times("getWeaponInfo"), before);
  Time::advance(1330);                                     // the horn is ready
  pass(3);
  EXPECT_EQ(times("getWeaponInfo"), before + 1);
  EXPECT_EQ(row(3)["lbl_name"].text(), "Lv.1 冲锋号");
  // Set before the clock jumps, so that the next fetch brings a buff that the window has to show.
  answer("getWeaponInfo", ok(Uinfo::getInfoFromLocal(InfoType::WEAPON), Json::parse(R"({"act2buff": {"bid": 1, "left_count": 3}})")));
  Time::advance(86400);
  pass(3);
  EXPECT_EQ(times("getWeaponInfo"), before + 3) << "once a day, and with all else after so long a sleep";
  EXPECT_TRUE(says("士气高昂:攻击提升10%（剩余3次）"));
}

TEST_F(ArtifactTest, WhoCameFromAnActivityGoesBackToIt) {
  for (const char* opener : {"", "actityBinTie"}) {
    showDialog("WeaponMod", true, opener);
    // Empties the log after the window has opened, so that opened() tells only what closing it
    // brought.
    takeLog();
    tap("btn_close");
    EXPECT_EQ(opened(), *opener ? "ActivityList " : "");
  }
}

// Built on Stage, because the beginner must log in before the city is entered, and ArtifactTest
// enters it at once.
TEST_F(Stage, ABeginnerWaitsForHisArtifacts) {
  logIn("beginner");
  enterCity();
  showDialog("WeaponMod");
  pass(0.5);
  EXPECT_EQ(cell("list", 1)["lbl_open"].text(), "主公达到Lv.50开启");
  showDialog("WeaponPiece", 1);
  EXPECT_TRUE(says("解锁“人皇剑之谜”副本"));
  EXPECT_FALSE(part("btn_get") || part("btn_buy"));
  tap("frame");
  EXPECT_FALSE(isShow("WeaponPiece"));
}

}  // namespace
