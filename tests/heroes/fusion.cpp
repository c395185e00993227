// Fusion: what a jewel gains, in which order things are asked, and a bag that melts by itself.
#include "game/heroes/fusion.h"

#include "game/core/session.h"
#include "game/player/hero_star_info.h"
#include "game/player/refetch.h"
#include "tests/stage.h"

namespace {

Jewel jewel(int quality, int level, int64_t exp, int self = 0) {
  return {Json::map({{"quality", quality}, {"lv", level}, {"exp", exp}, {"self_exp", self}})};
}

TEST_F(Stage, JewelsGrowByWhatFlowsIntoThem) {             // quality 1 reaches level n with 100 * (n² - 1)
  EXPECT_EQ(Fusion::levelWith(jewel(1, 1, 0), 299), 1);
  EXPECT_EQ(Fusion::levelWith(jewel(1, 1, 0), 300), 2);
  EXPECT_EQ(Fusion::levelWith(jewel(1, 3, 1000), 1400), 5);
  EXPECT_EQ(Fusion::levelWith(jewel(1, 9, 9000), 1'000'000'000'000), Fusion::kTopLevel);
  EXPECT_EQ(Fusion::worth({jewel(1, 1, 20, 5), jewel(1, 1, 0, 1500)}), 1525);
  const struct {
    JewelLine line;
    int from, to;
    const char* gain;
  } kCases[] = {{{JewelLine::Main, 1}, 3, 5, "40~70"}, {{JewelLine::Main, 6}, 3, 4, "0.2~0.35%"}, {{JewelLine::Sub, 1}, 3, 5, "60~105"},
                {{JewelLine::Sub, 1}, 4, 6, ""},       {{JewelLine::Suit, 1}, 3, 9, ""},          {{JewelLine::Main, 99}, 3, 5, ""}};
  for (const auto& [line, from, to, gain] : kCases) EXPECT_EQ(Fusion::growth(line, from, to), gain) << line.property << " to " << to;
}

TEST(FusionCourse, AsksThenMeltsUntilItIsStopped) {
  using enum FusionCourse::Step;
  std::vector<FusionCourse::Step> log;
  FusionCourse course{[&log](FusionCourse::Step step) { log.push_back(step); }};
  const auto all = [&](std::initializer_list<FusionCourse::Step> wanted) { return std::exchange(log, {}) == std::vector(wanted); };
  const auto go = [&](int steps) {
    while (steps-- > 0) course.ended(true);
  };
  course.once();
  go(6);
  EXPECT_TRUE(all({Check, AskAboutGold, Unlock, AskToMelt, Send, Show, Rest}));

  course.run();
  go(8);
  EXPECT_EQ(course.round(), 2);
  EXPECT_TRUE(all({Check, Choose, AskToRun, AskAboutGold, Unlock, AskAboutTooMuch, Send, Show, Check}));
  go(5);
  course.stop();
  go(3);
  EXPECT_TRUE(all({Choose, AskToRun, AskAboutGold, Unlock, AskAboutTooMuch, Send, Show, Rest}));

  course.run();
  go(1);
  course.stop();
  course.ended(false);
  EXPECT_FALSE(course.stopped());                          // it has failed
  course.ended(true);                                      // too late
  EXPECT_TRUE(all({Check, Choose, Rest}));
}

class StarFusion : public Stage {
 protected:
  static int64_t held() { return HeroStarInfo::getAllStartInfo().size(); }
  void SetUp() override { enterCity(); }
  void fuse() {
    tap("btn_melt");
    pass(0.1);
  }
  void yes() { tap("btn_yes"), pass(0.1); }
};

TEST_F(StarFusion, MeltsWhatWasChosenByHand) {
  HeroStarInfo::reduce(HeroStarInfo::getStarInfoByType(9).el(2));         // fewer than a hundred red ones
  showDialog("HeroStarMelt");
  fuse();
  EXPECT_TRUE(says("请放入融合材料"));
  tap(cell("ScrollView_filteredHeroStar", 2));             // material is no main one
  pass(0.1);
  EXPECT_TRUE(says("卦无法充当主将星"));
  hostOf(Host::Info).closeAllDialog();
  tap(cell("ScrollView_filteredHeroStar", 20));            // red or better, Lv1
  for (int place = 2; place <= 4; ++place) tap(cell("ScrollView_filteredHeroStar", place));
  pass(0.1);
  EXPECT_EQ(text("lbl_lv"), "Lv.1");
  EXPECT_EQ(text("lbl_addLv"), "+1");
  const int64_t before = held();
  fuse();
  yes();
  tap("btn_close");                                        // not now
  EXPECT_TRUE(isShow("HeroStarMelt"));
  pass(2);
  EXPECT_EQ(text("lbl_lv"), "Lv.2");
  EXPECT_EQ(held(), before - 3);
  EXPECT_FALSE(part("pnl_block").shown());
}

TEST_F(StarFusion, WhoWearsTheJewelIsStrongerAtOnce) {
  HeroStarInfo::reduce(HeroStarInfo::getStarInfoByType(9).el(2));
  showDialog("HeroStar");
  pass(0.3);
  tap("groove_2");
  pass(0.1);
  tap("btn_strong");
  pass(0.3);
  for (int place = 2; place <= 6; ++place) tap(cell("ScrollView_filteredHeroStar", place));
  fuse();
  yes();
  pass(2);
  ASSERT_EQ(times("combineHeroStar"), 1);
  const int fetched = times("getHeroDetail");
  DialogManager.closeAllDialog();                          // something else leads him away
  pass(0.3);
  EXPECT_EQ(times("getHeroDetail"), fetched + 1);
}

TEST_F(StarFusion, RunsUntilItIsPausedOrRefused) {
  showDialog("HeroStarMelt");
  tap(cell("ScrollView_filteredHeroStar", 20));
  const int64_t before = held();
  fuse();
  yes();
  tap("btn_pause");
  pass(4);
  EXPECT_EQ(times("combineHeroStar"), 1);
  EXPECT_LT(held(), before);
  EXPECT_TRUE(part("btn_melt").shown());

  answer("combineHeroStar", refuse("融合失败"));
  fuse();
  yes();
  pass(0.3);
  EXPECT_TRUE(says("融合失败"));
  EXPECT_TRUE(part("btn_melt").shown());
  EXPECT_FALSE(part("pnl_block").shown());
}

TEST_F(StarFusion, AsksForThePasswordBeforeGoldMelts) {
  answer("getUserLockInfo", ok(Json::map({{"is_lock", 1}})));
  refetch(session(), {InfoType::BAG_LOCK});
  pass(0.3);
  HeroStarInfo::reduce(HeroStarInfo::getStarInfoByType(9).el(2));
  showDialog("HeroStarMelt");
  tap(cell("ScrollView_filteredHeroStar", 20));
  tap(cell("ScrollView_filteredHeroStar", 21));
  fuse();
  EXPECT_TRUE(says("金色品质以上"));
  yes();
  ASSERT_TRUE(isShow("Bag_inputPassword"));
  tap("btn_cancel");
  pass(0.3);
  EXPECT_EQ(times("combineHeroStar"), 0);
  fuse();
  yes();
  part("edit").text("1234");
  tap("btn_ok");
  pass(0.3);
  EXPECT_TRUE(says("确定融合？"));
  yes();
  EXPECT_EQ(sent("combineHeroStar").el(3), "1234");
}

}  // namespace
