// The jewels of heroes: what they read, whose suits work, and the ways into a groove and out of it.
#include "game/heroes/jewels.h"

#include "game/city/city.h"
#include "game/config/ids.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/player/hero_operate.h"
#include "game/player/hero_star_info.h"
#include "game/player/refetch.h"
#include "server/jewels.h"
#include "tests/stage.h"

namespace {

// Follows the jewels of heroes from their rows to the board where they are set. The first tests
// need no window: they read lines and ranges, choose a groove and decide whether a suit works,
// with rows made by groove() and suited(). StarBoard then enters through the city's building and
// moves jewels between the grooves of one hero and the bag, checking the local bag after each move
// and at last against the server's.
constexpr int kBowman = 2000304, kThunder = 2;

Json groove(int open, const Json& jewel = {}) {
  Json row = Json::map({{"unlock", open}, {"uhsid", jewel["uhsid"].whole()}});
  // An empty groove has no hero_star at all, rather than an empty one.
  if (jewel) row.set("hero_star", jewel);
  return row;
}
Json suited(int uid, int suit) {
  return Json::map({{"uhsid", uid}, {"suit_prop", Json::array({Json::map({{"suit_id", suit}}), Json::map({{"suit_id", suit}})})}});
}

TEST_F(Stage, JewelsAreReadLineByLine) {
  const Jewel jewel{Json::parse(R"({"hsid": 205, "hstype": 2, "main_prop": [{"prop_id": 6, "ability": [{"value": 250}]}],
                                    "sub_prop": [{"prop_id": 1, "ability": [{"value": 185}]}], "suit_prop": [{"suit_id": 20, "prop_id": 6, "ability": [{"value": 200}]}, {}]})")};
  EXPECT_EQ(jewel.title(), "焚天雷·暴·惊雷攻");
  const std::vector<JewelLine> lines = jewel.lines();
  // Main, sub and two suit lines make four. The empty entry at the end of suit_prop still gives a
  // line, and its place decides the pieces: the first suit line asks for 2, the second for 4.
  ASSERT_EQ(lines.size(), 4u);
  // Property 6 is kept in hundredths of a percent, so 250 reads 2.5% and 200 reads 2%. Property 1
  // is a plain number and 185 stays 185.
  EXPECT_EQ(lines[0].text(), "暴击 +2.5%");
  EXPECT_EQ(lines[1].text(), "攻击 +185");
  EXPECT_EQ(lines[2].text(), "2件暴击 +2%");
  EXPECT_EQ(lines[3].pieces, 4);
  EXPECT_EQ((Jewel{Json::parse(R"({"hsid": 104, "hstype": 1})")}.title()), "耀世卦");
  EXPECT_EQ(propertyRange(6, 1), "0.2~0.35%");
}

TEST_F(Stage, ASuitGivesWhatTheCatalogueSays) {
  int lines = 0;
  for (const int kind : {203, 505, 906})
    for (const int number : {7, 8}) {
      Json jewel = server::newJewel(kind);
      jewel.set("uhsid", number);
      server::complete(jewel);
      for (const JewelLine& line : Jewel{jewel}.lines()) {
        if (line.kind != JewelLine::Suit) continue;
        EXPECT_EQ(line.value(), propertyRange(line.property, 1)) << kind;
        ++lines;
      }
    }
  // Three kinds, two numbers and two suit lines each: 3 x 2 x 2 = 12. Without the count the test
  // would also pass if no suit line were found.
  EXPECT_EQ(lines, 12);
}

TEST(Jewels, FillTheFirstEmptyGroove) {
  const Json empty = groove(1), full = groove(1, suited(1, 10)), locked = groove(0);
  // Grooves are counted from 1, and 0 means that there is none to offer. Of two empty ones the
  // first wins, so 3 and not 4. With the open ones full the answer is still an open groove, 4,
  // whose jewel would be exchanged.
  EXPECT_EQ(grooveToFill(Json::array({full, full, empty, empty, locked, locked}), 1), 3);
  EXPECT_EQ(grooveToFill(Json::array({full, full, full, full, locked, locked}), 4), 4);
  EXPECT_EQ(grooveToFill(Json::array({locked, locked}), 4), 0);
}

TEST(Jewels, WorkInTheirSuitForWhomTheyServe) {
  const Hero archer{Json::map({{"h_id", 7}, {"h_military", 2}})};
  // A line works if enough jewels of the suit are worn and it is meant for him. With hero 0 the
  // troop decides: 2 is the archer's own, 1 is not. A named hero decides alone: 7 is he, so troop
  // 1 does no harm, while 8 shuts him out although the troop fits.
  const struct {
    int worn, suit, pieces, hero, troop;
    bool works;
  } kCases[] = {{2, 10, 2, 0, 2, true},  {2, 10, 4, 0, 2, false},  {4, 10, 4, 0, 2, true},    {4, 10, 2, 0, 1, false}, {2, 10, 2, 7, 1, true},
                {4, 10, 2, 8, 2, false}, {2, 1321, 2, 0, 2, true}, {4, 1321, 4, 0, 2, false}, {4, 92, 2, 0, 2, false}};
  for (const auto& [worn, suit, pieces, hero, troop, wanted] : kCases) {
    Json grooves = Json::array();
    // The place serves as the jewel's number too, so that no two worn jewels are the same one.
    for (int place = 1; place <= worn; ++place) grooves.add(groove(1, suited(place, suit)));
    const Json line = Json::map({{"suit_id", suit}, {"ability", Json::array({Json::map({{"hid", hero}, {"self_soldier", troop}})})}});
    EXPECT_EQ(works({.kind = JewelLine::Suit, .pieces = pieces, .row = line}, archer, grooves), wanted) << worn << " of " << suit;
  }
}

class StarBoard : public Stage {
 protected:
  void SetUp() override {
    enterCity();
    City::findItemAndDo(BuildingType::HEROSTAR, "in");
    pass(1.5);
    // A fatal failure in SetUp keeps the test body from running, so no test taps about in a window
    // that isn't there.
    ASSERT_TRUE(isShow("HeroStar"));
  }
  static std::vector<int64_t> bag() {
    // The order is kept as stored, so comparing two bags compares their order too.
    std::vector<int64_t> all;
    for (const Json& jewel : HeroStarInfo::getStarInfoByType(kThunder)) all.push_back(Jewel{jewel}.uid());
    return all;
  }
  static std::string level(const Widget& groove) { return groove["lv"].text(); }
  void answerYes() { tap("btn_yes"), pass(0.5); }
};

TEST_F(StarBoard, SetsReplacesAndTakesOut) {
  const size_t before = bag().size();
  EXPECT_TRUE(part("groove_3")["chosen"].shown());         // the first empty one
  EXPECT_EQ(times("getHeroStarGrooveInfo"), 1);
  tap(cell("stars", 1));
  pass(0.1);
  // The chosen groove is empty, so there is nothing to compare with. Over the full groove_1 the
  // same tap brings the comparison up.
  EXPECT_FALSE(isShow("HeroStarCompareTip"));
  tap("btn_up");
  pass(0.5);
  EXPECT_EQ(sent("inlayHeroStar").el(1).whole(), kBowman);
  EXPECT_EQ(level(part("groove_3")), "Lv2");
  EXPECT_TRUE(part("groove_5")["chosen"].shown());
  EXPECT_EQ(bag().size(), before - 1);

  tap("groove_1");                                         // Lv9: an exchange brings it back
  pass(0.1);
  EXPECT_TRUE(says("2件暴击"));
  TipManager.closeAllDialog();
  tap(cell("stars", 2));
  pass(0.1);
  EXPECT_TRUE(isShow("HeroStarCompareTip"));
  tap("btn_up");
  pass(0.1);
  EXPECT_TRUE(says("确定将焚天雷·防·惊雷守替换为"));
  answerYes();
  EXPECT_EQ(level(part("groove_1")), "Lv1");
  // An exchange moves one jewel each way, so the count stays as it was after the first setting;
  // only taking one out brings it back to the start.
  EXPECT_EQ(bag().size(), before - 1);
  EXPECT_EQ(cell("stars", 1)["lv"].text(), "Lv9");

  const int64_t defence = HeroOperate::getHeroByHid(kBowman).row["h_def"].whole();
  tap("groove_1");
  pass(0.1);
  tap("btn_down");
  pass(0.1);
  answerYes();
  EXPECT_EQ(level(part("groove_1")), "");
  EXPECT_LT(HeroOperate::getHeroByHid(kBowman).row["h_def"].whole(), defence);
  const std::vector<int64_t> here = bag();
  EXPECT_EQ(here.size(), before);
  refetch(session(), {InfoType::HERO_STAR});
  pass(0.3);
  EXPECT_EQ(bag(), here);                                  // the server has them just so
}

TEST_F(StarBoard, LocksAJewelOnceTheServerAgrees) {
  answer("lockHeroStar", refuse("稍后再试"));
  tap(cell("stars", 1));
  pass(0.1);
  // The buttons are named for the state and not for the deed: btn_unLock is shown while the jewel
  // is open, and a tap on it asks for the lock. After a refusal it must still be there.
  tap("btn_unLock");
  pass(0.3);
  EXPECT_TRUE(says("稍后再试"));
  EXPECT_TRUE(part("btn_unLock").shown());
  hostOf(Host::Info).closeAllDialog();

  answer("lockHeroStar", ok());
  tap("btn_unLock");
  pass(0.3);
  EXPECT_TRUE(part("btn_lock").shown());
  EXPECT_TRUE(cell("stars", 1)["img_lock"].shown());
  tap("groove_1");                                         // one that he wears
  pass(0.1);
  tap("btn_unLock");
  pass(0.3);
  EXPECT_TRUE(part("btn_lock").shown());
}

TEST_F(StarBoard, SharesAJewelForGoldOnceTheFreeOnesAreSpent) {
  tap("groove_1");
  pass(0.1);
  // Taps on until the free shares are used up; by the fourth the question about gold stands there.
  // The counter hides the fixture's times() inside the loop.
  for (int times = 0; times < 4; ++times) tap("btn_share"), pass(0.3);
  EXPECT_TRUE(says("是否花费20元宝分享"));
  const int64_t gold = getItemNum(GOLD);
  tap("btn_yes");                                          // beside the tip, which closes
  pass(0.3);
  EXPECT_EQ(getItemNum(GOLD), gold - 20);
}

TEST_F(StarBoard, AddsUpWhatAllGive) {
  const auto worn = [](int uid, int value) {
    const Json line = Json::map({{"prop_id", 6}, {"ability", Json::array({Json::map({{"ability_id", 60}, {"value", value}})})}});
    return groove(1, Json::map({{"uhsid", uid}, {"hsid", 205}, {"main_prop", Json::array({line})}}));
  };
  showDialog("HeroStarProperty", Json::array({worn(1, 300), worn(2, 200)}), Json());
  // 300 and 200 of the same property make one line of 500, which is 5%. Were they listed apart,
  // the next row would hold the second and not the heading.
  EXPECT_EQ(cell("sum", 2)["value"].text(), "+5%");
  EXPECT_EQ(cell("sum", 3)["lbl_heading"].text(), "副属性");
}

TEST_F(Stage, WhoHasFoundTheStarsIsLedThereNoMore) {
  // Must be set before the city is entered, which is why this test uses the plain Stage and not
  // StarBoard, whose SetUp enters at once.
  answer("getGuide2Step", ok(Json::array()));
  enterCity();
  showDialog("HeroStar");
  pass(0.3);
  EXPECT_EQ(sent("setGuide2Step"), Json::array({3, 1}));
}

}  // namespace
