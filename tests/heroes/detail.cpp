// The screen of one hero: what it offers in each mode, what it says when he changes, and what it shows of another player's.
#include "engine/ui/image.h"
#include "game/chat/chat.h"
#include "game/chat/links.h"
#include "game/heroes/aptitude.h"
#include "game/heroes/hero_types.h"
#include "game/heroes/hero_values.h"
#include "game/player/hero_operate.h"
#include "game/player/kept.h"
#include "game/ui/effects.h"
#include "tests/stage.h"

namespace {

using namespace HERO_OPEN_TYPE;
constexpr int kGeneral = 2000304, kOfState = 1000201, kResource = 2000307, kGuard = 2000308, kFree = 2000201;

class HeroScreen : public Stage {
 protected:
  void show(int hero, int mode) {
    showDialog("HeroDetail", HeroOperate::getHeroByHid(hero).row, Json(), mode);
    pass(0.6);
  }
  static void change(int id, std::initializer_list<std::pair<const char*, Json>> fields) {
    Json row = HeroOperate::getHeroByHid(id).row;
    for (const auto& [field, value] : fields) row.set(field, value);
    HeroOperate::replaceOneHero(row);
  }
  std::string offers() const {
    std::string all;
    for (const char* name : {"btn_level", "btn_wash", "btn_break", "btn_mighty", "btn_enable", "btn_disable"})
      if (part(name)) all += fmt::format("{} ", std::string_view(name).substr(4));
    return all;
  }
};

TEST_F(HeroScreen, OffersWhatFitsHimAndTheMode) {
  enterCity();
  change(kFree, {{"h_qua", 4}});
  const struct {
    int hero, mode;
    const char* offers;
  } kCases[] = {{kGeneral, HERO_PANEL, "level wash "},
                {kOfState, HERO_PANEL, "level wash mighty "},
                {kFree, HERO_STORE, "wash break enable "},
                {kResource, RES_HERO_PANEL, "wash mighty disable "},
                {kGuard, DEFEND_HERO_STORE, "wash mighty disable "},
                {kGuard, DEFEND_WALL, "level wash mighty "},
                {kFree, BATTLE_HERO_ATTACK_DOWN, "wash break enable "}};
  for (const auto& [hero, mode, wanted] : kCases) {
    SCOPED_TRACE(fmt::format("{} in {}", hero, mode));
    show(hero, mode);
    EXPECT_EQ(offers(), wanted);
    EXPECT_EQ(part("pnl_loyalty").shown(), hero == kOfState);
    DialogManager.closeAllDialog();
  }
}

TEST_F(HeroScreen, TellsWhatHasRisenAndClosesWhenHeLeaves) {
  enterCity();
  show(kFree, HERO_STORE);                                 // no buff of defence runs
  change(kFree, {{"h_def", 1000}, {"h_crit", 1000}});
  pass(2);
  change(kFree, {{"h_def", 1200}, {"h_crit", 1250}, {"h_blood_max", 10}});
  pass(0.1);
  EXPECT_TRUE(says("防御: +200"));
  EXPECT_TRUE(says("暴击 +2.5%"));
  EXPECT_TRUE(says("兵力: -"));
  pass(2);
  EXPECT_EQ(part("defence")["value"].text(), "防御:1200");
  HeroOperate::setHeroInfo(Duty::Free, Json::array());
  pass(0.1);
  EXPECT_FALSE(isShow("HeroDetail"));
}

TEST_F(HeroScreen, SendsHimToHisDuty) {
  enterCity();
  show(kResource, RES_HERO_PANEL);
  answer("doSetHeroUnEnableStatus", refuse("武将忙碌"));
  tap("btn_disable");
  pass(0.3);
  EXPECT_TRUE(says("武将忙碌"));
  EXPECT_TRUE(isShow("HeroDetail"));
  EXPECT_EQ(HeroOperate::getHeroByHid(kResource).duty(), Duty::Resource);
  hostOf(Host::Info).closeAllDialog();
  DialogManager.closeAllDialog();

  show(kFree, RES_HERO_STORE);
  EXPECT_TRUE(says("向左滑动属性面板"));                           // once on this device, after the first opening that allowed it
  hostOf(Host::Info).closeAllDialog();
  tap("btn_enable");
  pass(0.5);
  EXPECT_EQ(HeroOperate::getHeroByHid(kFree).duty(), Duty::Resource);
  EXPECT_FALSE(isShow("HeroDetail"));
}

TEST_F(HeroScreen, CallsForAHeroWhomATaskWants) {
  enterCity();
  const auto calls = [this](const char* tasks, bool guided = false) {
    changing(InfoType::TASK) = Json::parse(tasks);
    showDialog("HeroDetail", HeroOperate::getHeroByHid(kFree).row, Json(), HERO_STORE, guided);
    const NodePtr light = part("btn_enable").node()->child(ButtonEffect::RECT);
    const bool isLit = light && light->visible();
    DialogManager.closeAllDialog();
    return isLit;
  };
  EXPECT_FALSE(calls("[]"));
  EXPECT_TRUE(calls("[]", true));
  EXPECT_TRUE(calls(R"([{"type": 23, "typeneed": "2000201"}])"));
  EXPECT_FALSE(calls(R"([{"type": 23, "typeneed": "25"}])", true));
  EXPECT_TRUE(calls(R"([{"type": 23, "typeneed": "25"}, {"type": 37, "typeneed": "3"}])"));
}

TEST_F(HeroScreen, OnlyLooksAtAnotherPlayersHero) {
  enterCity();
  const Json hero = Json::parse(R"({"h_id": 2000304, "h_lv": 7, "h_qua": 6, "h_military": 2, "h_atk": 5})");
  showDialog("HeroDetail", Json::map({{"heroDetail", hero}, {"heroSon", Json::array()}}), Json(), HERO_SHARE);
  pass(0.6);
  EXPECT_EQ(offers(), "");
  EXPECT_EQ(part("figure").as<Image>()->picture()->name(), "hero2/2000304.jpg");
  for (const char* way : {"skin", "lady", "son", "book", "star", "share", "strip"}) EXPECT_FALSE(part(way).shown()) << way;
  change(kGeneral, {{"h_atk", 9000}});                     // his own one
  pass(0.2);
  EXPECT_TRUE(says("Lv.7 "));
  EXPECT_FALSE(says(" +"));
}

TEST_F(HeroScreen, OthersSeeTheRobeThatHeWears) {
  enterCity();
  for (const auto& [hero, look] : {std::pair(2000305, "skin_7"), {2000306, "2000306"}}) {
    show(hero, HERO_PANEL);
    tap(part("share")["btn"]);
    pass(0.3);
    openLink(Chat::lines(ChannelType::COUNTRY).back().message, {});
    pass(0.6);
    hostOf(Host::Info).closeAllDialog();                   // it has told of his pages
    EXPECT_EQ(part("figure").as<Image>()->picture()->name(), fmt::format("hero2/{}.jpg", look));
    tap(part("star")["btn"]);
    pass(0.3);
    EXPECT_EQ(part("board")["hero"]["face"].as<Image>()->picture()->name(), fmt::format("hero3/{}.jpg", look));
    DialogManager.closeAllDialog();
  }
}

TEST_F(HeroScreen, ShowsTheBestBeforeAGloryThatRestsBetweenItsFlares) {
  enterCity();
  show(kGeneral, HERO_PANEL);
  const auto glory = std::dynamic_pointer_cast<Animation>(NodePtr(part("glory")["glory_6"].node()));
  ASSERT_TRUE(glory);
  EXPECT_TRUE(glory->playing());
  pass(5);
  EXPECT_FALSE(glory->playing());
  pass(3);
  EXPECT_TRUE(glory->playing());
  change(kGeneral, {{"h_qua", 4}});
  pass(0.2);
  EXPECT_FALSE(part("glory").has("glory_6"));
}

TEST_F(HeroScreen, TurnsThePageOfHisValues) {
  enterCity();
  show(kGeneral, HERO_PANEL);
  const float first = part("pages").place().x;
  tap("btn_page");
  pass(0.6);
  EXPECT_EQ(part("pages").place().x, first - 342);
  drag("window", {200, 0});                                // the house of counsel is grown: fingers turn it as well
  pass(0.6);
  EXPECT_EQ(part("pages").place().x, first);

  tap(cell("heroes", 2));                                  // another hero: nothing has risen
  pass(0.3);
  EXPECT_TRUE(cell("heroes", 2)["chosen"].shown());
  EXPECT_TRUE(says("Lv.122 "));
  EXPECT_FALSE(says(" +"));
}

TEST(HeroGrowth, FillsItsTriangle) {
  const auto [top, left, right] = growthCorners({.attack = 300, .defence = 150, .soldiers = 150});
  EXPECT_EQ(top, (Point{93, 160}));
  EXPECT_FLOAT_EQ(left.x, 46.5f);
  EXPECT_FLOAT_EQ(right.x, 139.5f);
  EXPECT_NEAR(growthCorners({})[0].y, 52.6, 0.1);
}

}  // namespace
