// The ladies of the player, played against the local game.
#include "server/commands/ladies/ladies.h"

#include "engine/data/files.h"
#include "engine/draw/picture.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/heroes/hero_types.h"
#include "game/items/gain.h"
#include "game/ladies/candidates.h"
#include "game/player/female_hero_operate.h"
#include "game/player/hero_growth.h"
#include "game/player/hero_operate.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "tests/stage.h"

namespace {

constexpr int kFree = 14, kSeen = 13, kGrown = 10, kEngaged = 11, kStory = 7, kParted = 8, kPlain = 2, kKnown = 1;

class Court : public Stage {
 protected:
  Court() { enterCity(); }
  static Lady lady(int id) { return {FemaleHeroOperate::getFemaleHeroInfoById(id)}; }
  void show(int id) {                                      // beside her hero
    DialogManager.closeAllDialog();
    showDialog("FemaleHeroDetail", lady(id).hero());
    pass(0.5);
  }
  template <class Part> void press(const Part& part) {
    tap(part);
    pass(0.5);
  }
  static int64_t attack(int hero) { return HeroOperate::getHeroByHid(hero).row["h_atk"].whole(); }
};

TEST_F(Court, ALadyIsCalledSentAndDismissed) {
  constexpr int kHero = 2000202;
  const int64_t before = attack(kHero);
  showDialog("FemaleHeroDetail");                          // whom he could call stands first
  pass(0.5);
  EXPECT_EQ(text("btn_call"), "召唤女将");
  press("btn_call");
  EXPECT_TRUE(lady(kKnown));
  EXPECT_EQ(FemaleHeroOperate::getPieceNum(3001), 2);
  pass(0.5);
  for (int place = 1; const Widget one = cell("heroes", place); ++place)     // she stands last now, and is still seen
    if (one["img_select"].shown()) EXPECT_EQ(outOfSight(*one.node()), "") << place;
  press("btn_call");
  EXPECT_TRUE(isShow("ChooseHero"));
  press("btn_choose");                                     // dim, until there is a hero
  EXPECT_TRUE(isShow("ChooseHero"));
  for (int place = 1; const Widget one = cell("list_hero", place); ++place)
    if (one["name"].text() == ConfigData::getHeroName(kHero)) press(one);
  press("btn_choose");
  EXPECT_FALSE(isShow("ChooseHero"));
  EXPECT_EQ(lady(kKnown).hero(), kHero);
  EXPECT_EQ(attack(kHero), before + 40);                   // at once

  press("btn_fire");
  press("btn_no");
  EXPECT_EQ(times("putOffFemaleHero"), 0);
  press("btn_fire");
  press("btn_yes");
  EXPECT_EQ(lady(kKnown).hero(), 0);
  EXPECT_EQ(attack(kHero), before);
  EXPECT_EQ(text("btn_call"), "委派男将");
}

TEST_F(Court, TokensMakeALadyBetter) {
  constexpr int kLady = 4, kHero = 2000006;
  const int64_t before = attack(kHero);
  Json heard;
  session().on(EventName::FEMALE_MAX_NUM_UPDATE, [&heard](const Json& news) { heard = news; });
  show(kLady);
  EXPECT_TRUE(says("40/40"));
  press("btn_break");
  EXPECT_EQ(heard, Json::map({{"fh_id", kLady}, {"f_qua", 4}}));
  EXPECT_EQ(lady(kLady).quality(), 4);
  EXPECT_EQ(FemaleHeroOperate::getPieceNum(3004), 0);
  EXPECT_EQ(attack(kHero), before + 40);                   // at once
  press("btn_break");
  EXPECT_EQ(times("upgradeFemaleHeroQua"), 1);
}

TEST_F(Court, ACoupleMarriesMeetsAndHasChildren) {
  show(kEngaged);
  press("btn_marry");
  EXPECT_TRUE(lady(kEngaged).married());

  show(kFree);
  const int64_t points = lady(kFree).points();
  press("btn_birth");
  EXPECT_EQ(lady(kFree).points(), points + 100);           // as their story says
  EXPECT_TRUE(lady(kFree).hasChild());
  EXPECT_TRUE(says("眉眼间已有将门之风"));
  press("btn_next");                                       // a child keeps the player with its mother
  EXPECT_TRUE(says("1岁"));
  press("btn_graduate");
  EXPECT_EQ(times("doHeroSonLeaveHome"), 0);

  show(kGrown);
  EXPECT_TRUE(says("18岁"));
  press("btn_graduate");
  EXPECT_FALSE(lady(kGrown).hasChild());
  EXPECT_TRUE(HeroOperate::getHeroByHid(2000102));

  show(kStory);
  EXPECT_TRUE(says("喜获温若兰碎片x5"));
  press("btn_get_piece");
  EXPECT_TRUE(says("获得温若兰碎片x5"));
  EXPECT_EQ(FemaleHeroOperate::getPieceNum(3007), 60);
  show(kSeen);
  EXPECT_TRUE(says("每日只能亲密互动一次"));
}

TEST_F(Court, WhoseHeroFightsForCitiesGrowsFonderOfHim) {
  server::Player lord{1, "rich"};
  befriendFighters(lord, Json::parse(R"([{"h_id": 2000304}, {"h_id": 2000202}, {}])"));
  EXPECT_EQ(Lady{ladyRecord(lord, kSeen)}.points(), 340);  // twice as fast as others
  EXPECT_EQ(ladyRecord(lord, kPlain)["fh_flv_exp"].whole(), 0);
}

TEST_F(Court, WhoIsLedToTheLadiesIsLedOnOnce) {
  showDialog("ModMarket");
  pass(0.5);
  press(part("btn_female_hero")["btn"]);
  for (const bool isLed : {true, false, false}) {
    EXPECT_EQ(part("btn_call").has("guide_hand"), isLed);
    press("btn_call");                                     // she comes, and then is sent to somebody
    DialogManager.closeDialogByName("ChooseHero");
    pass(0.3);
  }
  EXPECT_EQ(sent("setGuide2Step"), Json::array({1, 20}));
  EXPECT_EQ(times("setGuide2Step"), 2);
}

TEST_F(Court, GoldBringsBackWhatSheFelt) {
  const int64_t before = getItemNum(GOLD);
  show(kParted);
  press("btn_back_on");
  const int64_t price = Json(text("lbl_gold")).whole();
  press("BtnOk");
  EXPECT_EQ(getItemNum(GOLD), before - price);
  pass(2);
  EXPECT_TRUE(says("破镜重圆，夫妻重归于好"));
  EXPECT_TRUE(says("LV.6"));
  EXPECT_EQ(lady(kParted).level(), 6);
}

TEST_F(Court, SkillsRiseForMaterialsAndServeHerHero) {
  constexpr int kHero = 2000304, kKeepsake = 4002;
  const int64_t before = HeroOperate::getHeroByHid(kHero).maxSoldiers(), keepsakes = getItemNum(kKeepsake);
  showDialog("FemaleHeroSkill", kSeen);
  pass(0.3);
  EXPECT_TRUE(says("女将亲密度达到Lv15开启"));
  press(cell("list", 1)["btn_upgrade"]);
  EXPECT_TRUE(says("升级成功！兵力+120"));
  EXPECT_EQ(getItemNum(kKeepsake), keepsakes - 1);
  press(cell("list", 1)["btn_upgrade"]);
  EXPECT_TRUE(says("女将亲密度达到Lv14后可继续升级"));
  hostOf(Host::Info).closeAllDialog();
  press("btn_close");
  EXPECT_GE(HeroOperate::getHeroByHid(kHero).maxSoldiers(), before + 40);   // what else helps him helps her too
}

TEST_F(Court, AHeroIsOfferedWhoFitsHim) {
  constexpr int kFavoured = 2000203, kOther = 2000202;
  const auto order = [](int hero) {
    std::string all;
    for (const Candidate& each :
         candidatesFor(hero, Uinfo::getInfoFromLocal(InfoType::FEMALE_HERO), Uinfo::getInfoFromLocal(InfoType::FEMALE_HERO_PIECE)))
      all += fmt::format("{}{}{}{} ", each.lady.id(), each.recommended ? "!" : "", each.callable ? "+" : "", each.owned ? "" : "?");
    return all;
  };
  EXPECT_EQ(order(kOther), "16 2 1+ ");
  EXPECT_EQ(order(kFavoured), "10! 16 2 1+ ");
  constexpr int kOfAnActivity = 2000306;                   // his favourite can't be looked for, in whatever language
  const std::string here = order(kOfAnActivity);
  Texts::load(Json::parse(*Files::read("lang/en_us/Lang.json")));
  ConfigData::init();
  EXPECT_EQ(order(kOfAnActivity), here);
  EXPECT_EQ(here.find('!'), here.npos);
  Texts::load({});
  ConfigData::init();

  showDialog("ChooseFemaleHero", kOther);
  press(cell("list_hero", 3));                             // tokens are enough to win her
  EXPECT_FALSE(part("btn_choose").shown());
  EXPECT_TRUE(says("获得途径：坊市"));
  answer("putOnFemaleHero", refuse("武将忙碌"));
  press("btn_getchoose");
  EXPECT_TRUE(says("武将忙碌"));
  EXPECT_TRUE(lady(kKnown));
  hostOf(Host::Info).closeAllDialog();
  EXPECT_TRUE(part("btn_choose").shown());                 // she is his now, and can be sent alone
  DialogManager.closeAllDialog();

  showDialog("ChooseFemaleHero", kOther);
  press(cell("list_hero", 2));
  EXPECT_EQ(lady(kPlain).hero(), 0);
}

TEST_F(Court, WhoIsWonIsKnownAlsoWhenTheScreenHasGone) {
  showDialog("ChooseFemaleHero", 2000202);
  press(cell("list_hero", 3));
  tap("btn_getchoose");
  DialogManager.closeAllDialog();                          // before the answer has come
  pass(0.5);
  EXPECT_TRUE(lady(kKnown));
  EXPECT_EQ(FemaleHeroOperate::getPieceNum(3001), 2);
  EXPECT_EQ(getItemNum(3001), 2) << "in the bag, too";
}

TEST_F(Court, WhoTakesALadyFromAnotherIsAskedFirst) {
  constexpr int kHero = 2000304;
  showDialog("ChooseHero", kPlain);
  press(cell("list_hero", 2));
  press("btn_choose");
  EXPECT_TRUE(says("武将顾长风已委派了女将虞清商"));
  press("btn_yes");
  EXPECT_EQ(lady(kPlain).hero(), kHero);
  EXPECT_EQ(lady(kSeen).hero(), 0);
  EXPECT_TRUE(lady(kSeen).mayReturn());
}

TEST_F(Court, ChildrenOfAHeroAreListedWithWhatBecomesOfThem) {
  showDialog("ChooseChildren", Json::map({{"h_id", 2000304}}));
  EXPECT_TRUE(cell("list_children", 1)["img_get"].shown());
  EXPECT_FALSE(cell("list_children", 2)["img_get"].shown());
  EXPECT_TRUE(says("生母为\n凤昭仪"));
}

TEST_F(Court, ASharedHeroBringsHisFamily) {
  const Json row = HeroOperate::getHeroByHid(2000304).row, his = FemaleHeroOperate::getFemaleInfoByHid(2000304);
  const Json given = Json::map({{"heroDetail", row}, {"femaleHero", Json::array({his})}, {"heroSon", Json::parse(R"([{"hsid": 13}])")}});
  showDialog("HeroDetail", given, Json(), HERO_OPEN_TYPE::HERO_SHARE);
  press(part("lady")["btn"]);
  EXPECT_TRUE(says("虞清商") && says("◆ 攻击+240"));
  press("pnl");
  press(part("son")["btn"]);
  EXPECT_TRUE(cell("list_children", 3)["img_get"].shown());
}

TEST_F(Court, LargePicturesGoWithTheirScreens) {
  const auto seen = [] { return pictures::report().find("hero2/lady_") != std::string::npos; };
  const std::pair<const char*, Json> kScreens[] = {{"FemaleHeroDetail", 2000304},
                                                   {"GetNewFemaleHero", kSeen},
                                                   {"FemaleHeroShare", Json::parse(R"({"fhid": 13, "fh_qua": 5})")},
                                                   {"PalaceCourtyard", {}}};
  for (const auto& [name, argument] : kScreens) {
    showDialog(name, argument);
    pass(0.5);
    EXPECT_TRUE(seen()) << name;
    DialogManager.closeAllDialog();
    EXPECT_FALSE(seen()) << name;
  }
}

TEST_F(Court, NewLadiesIntroduceThemselvesInTurn) {
  const auto card = [](int id) { return Json::map({{"itemid", LADY_CARD}, {"count", Json::map({{"fhid", id}, {"fh_qua", 3}, {"h_id", 0}})}}); };
  const Json before = lady(kFree).row;
  addItems(getRewardTable(Json::array({card(kFree)})), Show::None);
  EXPECT_EQ(lady(kFree).row, before) << "the card doesn't know whom she serves";
  addItems(getRewardTable(Json::array({card(9), card(kPlain), card(9)})));
  pass(0.5);
  EXPECT_TRUE(says("楼晚晴"));
  EXPECT_TRUE(part("btn_go").shown());
  press("btn_go");
  pass(0.5);
  EXPECT_TRUE(says("已拥有女将苏小棋，自动转化为苏小棋碎片*10"));
  press("pnl_back");
  EXPECT_TRUE(says("已拥有女将楼晚晴")) << "a moment ago";
  press("pnl_back");
  EXPECT_FALSE(isShow("GetNewFemaleHero"));
}

}  // namespace
