// What makes a hero better and finer: the wash of his aptitudes, and his robes; against the local game.
#include "engine/data/files.h"
#include "engine/draw/picture.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/core/texts.h"
#include "game/heroes/washes.h"
#include "game/items/gain.h"
#include "game/player/hero_operate.h"
#include "game/player/own_growth.h"
#include "tests/stage.h"

namespace {

// Covers what improves a hero's aptitudes and his looks. The HeroLooks tests open HeroWash or
// HeroFace for a hero, act through the buttons, and compare the request, the price and the record
// that HeroOperate holds afterwards. Prepared answers and direct changes of the record bring about
// states that play would reach slowly. Two tests stand apart: one for the red point in the city,
// and one that reads the pictures themselves.
constexpr int kHero = 2000305, kPill = 11020;

class HeroLooks : public Stage {
 protected:
  void SetUp() override { enterCity(); }
  static Json record(int hero = kHero) { return HeroOperate::getHeroByHid(hero).row; }
  // Changes the hero on the player's side only; no request is made. An open window takes up the
  // new row after a short pass.
  static void change(const char* field, Json value) {
    Json row = record();
    row.set(field, std::move(value));
    HeroOperate::replaceOneHero(row);
  }
  void washes(int count) { answer("getHeroWashInfo", ok(Json::map({{"cur_count", count}, {"next_ts", 0}}))); }
};

TEST_F(HeroLooks, AWashIsFreeOrCostsAPillOrGold) {
  showDialog("HeroWash", kHero, 1);
  pass(0.3);
  EXPECT_TRUE(says("免费次数:11/12  00:"));
  tap("btn_free");
  pass(0.3);
  EXPECT_EQ(sent("washHero"), Json::array({kHero, 1}));
  EXPECT_TRUE(says("免费次数:10/12"));

  // Both are read before the dear wash, which must cost exactly 100 gold and must leave the sum of
  // the aptitudes strictly higher.
  const int64_t gold = getItemNum(GOLD), aptitude = ConfigData::std_getHeroInc(record()).all;
  tap("btn_super");
  EXPECT_TRUE(says("至尊洗髓将会花费100元宝"));
  tap("btn_yes");
  pass(0.5);
  EXPECT_EQ(getItemNum(GOLD), gold - 100);
  EXPECT_GT(ConfigData::std_getHeroInc(record()).all, aptitude);
  EXPECT_TRUE(part("img_compare").shown());

  // One button serves both ways: it washes for free while it can and then for a pill, so it is
  // tapped until the text changes. The request tells them apart by its second value, 1 or 100.
  while (!says("丹药洗髓")) {
    tap("btn_free");
    pass(0.3);
  }
  const int64_t pills = getItemNum(kPill);
  EXPECT_TRUE(says(fmt::format("消耗1/{}枚洗髓丹", pills)));
  tap("btn_free");
  pass(0.3);
  EXPECT_EQ(sent("washHero"), Json::array({kHero, 100}));
  EXPECT_EQ(getItemNum(kPill), pills - 1);
  DialogManager.closeAllDialog();
  const Json washed = record();
  HeroOperate::refreshOneHeroFromServer(kHero);
  pass(0.3);
  EXPECT_EQ(record()["wash_inc"], washed["wash_inc"]) << "the server keeps it";
}

TEST_F(HeroLooks, AWashTellsWhatCannotBe) {
  washes(0);
  // With no free wash and no pill left, both ways of btn_free are shut, and the refusal must come
  // without a request.
  reduceItems({{kPill, getItemNum(kPill)}});
  showDialog("HeroWash", kHero, 1);
  pass(0.3);
  tap("btn_free");
  EXPECT_TRUE(says("免费洗髓次数不足"));
  EXPECT_EQ(times("washHero"), 0);
  change("h_qua", 1);
  pass(0.1);
  EXPECT_TRUE(says("白色武将不可洗髓"));
  EXPECT_FALSE(part("btn_free").shown());
  change("h_qua", 6);
  change("wash_inc", 70000);
  pass(0.1);
  EXPECT_TRUE(part("img_compare").shown()) << "washed to the end";
}

TEST_F(HeroLooks, AMissedAnswerCostsNoFreeWash) {
  answer("getHeroWashInfo", refuse(""));
  // The next wash is due in a second, so the count is asked for during the first pass and refused.
  // The 11 must survive that, and the asking must go on, or the 12 would never arrive.
  keepWashes(Json::map({{"cur_count", 11}, {"next_ts", getSvcTime() + 1}}));
  pass(3);
  EXPECT_EQ(freeWashes(), 11);
  washes(12);
  pass(3);
  EXPECT_EQ(freeWashes(), 12);
}

TEST_F(HeroLooks, AnEmptyPlaceIsNoHero) {
  showDialog("HeroWash", kHero, 11);                       // who isn't one of these: the first of them
  tap(cell("heroes", 4));
  tap("btn_free");
  pass(0.3);
  // el() counts from 1, so this is the hero and not the kind of wash. The tap on the empty fourth
  // cell has left the choice where it was.
  EXPECT_EQ(sent("washHero").el(1).as<int>(), HeroOperate::ids(Duty::Resource).front());
}

TEST_F(HeroLooks, ARobeIsWornAndTakenOff) {
  showDialog("HeroFace", kHero);
  const auto name = [this](int row) { return cell("list", row)["lbl_name"].text(); };
  EXPECT_EQ(name(1), "聂无双-凯旋");
  EXPECT_EQ(name(2), "聂无双-默认皮肤");
  EXPECT_EQ(name(3), "聂无双-赤焰");
  EXPECT_EQ(text("lbl_title"), "凯旋");
  EXPECT_EQ(part("atk")["more"].text(), "+120");
  EXPECT_TRUE(part("inc")["more"].text().ends_with("+6"));
  tap(cell("list", 2)["btn_use"]);
  pass(0.3);
  // The default look has no number of its own and is sent as -1. What is worn moves to the first
  // row, so rows 1 and 2 have changed places for the next tap.
  EXPECT_EQ(sent("setHeroSkin"), Json::array({kHero, -1}));
  EXPECT_EQ(name(1), "聂无双-默认皮肤");
  EXPECT_EQ(part("atk")["more"].text(), "+120") << "what he has counts, worn or not";
  answer("setHeroSkin", refuse("武将忙碌"));
  tap(cell("list", 2)["btn_use"]);
  pass(0.3);
  EXPECT_TRUE(says("武将忙碌"));
  EXPECT_EQ(text("lbl_title"), "默认皮肤");
  tap(cell("list", 3)["btn_shop"]);
  EXPECT_NE(opened().find("Shop"), std::string::npos);

  Texts::load(Json::parse(*Files::read("lang/en_us/Lang.json")));
  ConfigData::init();
  showDialog("HeroFace", kHero);
  EXPECT_EQ(text("lbl_title"), "Default");                 // his name stands above it
  // Texts and ConfigData are shared by all tests of the program, so both are put back, or later
  // ones would meet English names.
  Texts::load({});
  ConfigData::init();
}

TEST_F(Stage, ADozenFreeWashesCallTheLord) {
  answer("getUserEquip", ok(Json::array()));               // no better equipment
  answer("getHeroWashInfo", ok(Json::map({{"cur_count", 11}, {"next_ts", 1}})));
  enterCity();
  EXPECT_FALSE(part("btn_hero").has("red_point"));
  answer("getHeroWashInfo", ok(Json::map({{"cur_count", 12}})));
  pass(70);                                                // it asks again and again once the time has come
  EXPECT_TRUE(part("btn_hero")["red_point"].shown());
}

// An elbow or a hand that goes on beyond the picture ends in a straight line. Below the belt cloaks may.
TEST_F(Stage, FiguresEndInsideOfTheirPictures) {
  constexpr int kBelt = 100, kMost = 14;                   // from the lower edge; rows of a sleeve's rim
  const Json known = Json::parse(Files::read("art/pages.json").value_or(""))["frames"];
  int figures = 0;
  for (const std::string& name : known.fields()) {
    if (!name.starts_with("hero2/")) continue;
    ++figures;
    const Size size = pictures::find(name)->size();
    for (const int x : {0, static_cast<int>(size.width) - 1}) {
      int cut = 0;
      // Counts nearly opaque pixels in the outermost column on each side, from the top down to the
      // belt. In a picture 600 high that is rows 0 to 499, and up to 14 of them may be filled.
      for (int y = 0; y < static_cast<int>(size.height) - kBelt; ++y) cut += pictures::alphaAt(name, x, y) > 200;
      EXPECT_LE(cut, kMost) << name << " at " << x;
    }
  }
  // Without this the test would pass with no figure looked at, for instance if the names began
  // differently.
  EXPECT_GT(figures, 100);
}

}  // namespace
