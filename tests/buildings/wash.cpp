// The wash shop: any piece is washed by hand and automatically, treasures are refined; what it costs is what the server takes.
#include "game/config/abilities.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/items/gear.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/player/hero_operate.h"
#include "game/player/kept.h"
#include "game/player/records.h"
#include "server/purse.h"
#include "tests/stage.h"

namespace {

constexpr const char* kFull = "1|5,2|5,3|5";

class WashShop : public Stage {
 protected:
  void SetUp() override {
    enterCity();
    Json bag = Json::array();
    for (const auto& [uid, quality, skills] : {std::tuple{1, 4, "1|2,2|3"}, {2, 4, kFull}, {3, 3, "1|1"}, {4, 1, ""}})
      bag.add(piece(uid, quality, skills));
    changing(InfoType::BAG) = bag;
  }
  static Json piece(int uid, int quality, const char* skills, int star = 3) {
    return Json::map({{"ue_id", uid},
                      {"e_id", 100 + 6 * quality},
                      {"e_qua", quality},
                      {"wash_info", skills},
                      {"e_star", star},
                      {"e_max_star", 3},
                      {"has_star_ex", 1},
                      {"e_max_star_level", 5},
                      {"hero_id", 0}});
  }
  // From now on each wash brings these skills.
  void washesTo(const char* skills, int quality = 4) {
    answer("reflashWash", [=](const Json& asked) {
      return ok(piece(asked.el(1).as<int>(), quality, skills), Json::map({{"w_cur_num", 3}, {"w_max_num", 12}, {"left_ts", 60}, {"washItem", 0}}),
                asked.el(2).whole() == 2 ? 5 : 0);
    });
  }
  void wash(int times) {
    for (; times > 0; --times) tap("btn_super"), pass(0.2);
  }
  std::string skills(int uid) const { return rows::find(Uinfo::getInfoFromLocal(InfoType::BAG), "ue_id", uid)["wash_info"].text(); }
  bool washesByItself() const { return part("pnl_stop").shown(); }
};

TEST_F(WashShop, OffersWhatAPieceCanHave) {
  const struct {
    int uid;
    const char* buttons;
  } kCases[] = {{1, "btn_wash btn_super "}, {2, "btn_wash btn_secret "}, {3, "btn_wash btn_super "}, {4, ""}};
  for (const auto& [uid, buttons] : kCases) {
    showDialog("ModWash", 0, uid);
    std::string all;
    for (const char* button : {"btn_wash", "btn_super", "btn_secret"})
      if (part(button)) all += fmt::format("{} ", button);
    EXPECT_EQ(all, buttons) << uid;
    EXPECT_EQ(static_cast<bool>(part("slot_4")), uid <= 2);
  }
  EXPECT_TRUE(says("白色装备不可洗炼装备技能"));
  changing(InfoType::TECH) = Json::array();
  showDialog("ModWash", 0, 2);
  EXPECT_TRUE(part("btn_super") && !part("btn_secret"));
  tap("slot_4");
  EXPECT_TRUE(says("研究秘技科技可激活"));
}

TEST_F(WashShop, GetsMoreFreeWashesInTime) {
  const auto counters = [](int now, int left) { return ok(Json::map({{"w_cur_num", now}, {"w_max_num", 12}, {"left_ts", left}, {"washItem", 0}})); };
  answer("getWashInfo", counters(0, 545));
  showDialog("ModWash", 0, 1);
  pass(0.3);
  EXPECT_TRUE(says("免费次数 0/12") && says("09:0"));
  answer("getWashInfo", counters(1, 600));
  passLong(548);
  EXPECT_TRUE(says("免费次数 1/12") && !part("btn_wash")["time"].shown());
  EXPECT_EQ(times("getWashInfo"), 2);
}

TEST_F(WashShop, PutsAwayWhatWasWashedWhereverThePlayerLooks) {
  washesTo(kFull);
  showDialog("ModWash", 0, 1);
  const int64_t gold = getItemNum(GOLD);
  tap("btn_super");
  tap(cell("items", 3));                                   // another piece, before the answer has come
  pass(0.3);
  EXPECT_EQ(skills(1), kFull);
  EXPECT_EQ(skills(3), "1|1");
  EXPECT_EQ(getItemNum(GOLD), gold - 5);
  answer("reflashWash", refuse("洗炼铺繁忙"));
  for (int time = 2; time <= 3; ++time) {                  // the button is free again
    wash(1);
    EXPECT_EQ(times("reflashWash"), time);
    EXPECT_TRUE(says("洗炼铺繁忙") && skills(3) == "1|1" && getItemNum(GOLD) == gold - 5);
    hostOf(Host::Info).closeAllDialog();
  }
}

TEST_F(WashShop, TellsWhoHasLeftWhatCameOfIt) {
  washesTo("1|2,2|3");
  showDialog("ModWash", 0, 1);
  server.answerLate(0.5);
  tap("btn_super");
  DialogManager.closeDialogByName("ModWash");
  pass(1);
  EXPECT_TRUE(says(ConfigData::getWashPropStr(2, 3)));
}

TEST_F(WashShop, WashesByItselfUntilThePieceIsFinished) {
  washesTo("1|4,2|4,3|4");
  showDialog("ModWash", 0, 1);
  wash(4);
  tap("btn_wash");                                         // a free one: it counts anew
  pass(0.2);
  wash(5);
  ASSERT_TRUE(says("将自动为主公洗炼100次"));
  tap("btn_no");
  wash(1);
  tap("btn_yes");
  const int64_t gold = getItemNum(GOLD);
  pass(10.5);
  EXPECT_TRUE(washesByItself());
  EXPECT_EQ(getItemNum(GOLD), gold - 5 * 11);
  washesTo(kFull);
  pass(5);
  EXPECT_FALSE(washesByItself());
  EXPECT_EQ(getItemNum(GOLD), gold - 5 * 12);
}

TEST_F(WashShop, StopsByItselfAfterAHundredAndWhenItCanNotGoOn) {
  showDialog("ModWash", 0, 1);
  const auto begin = [this] {
    washesTo("1|4,2|4,3|4");
    wash(5);
    tap("btn_yes");
    pass(2);
    EXPECT_TRUE(washesByItself());
  };
  begin();
  tap("pnl_stop");
  EXPECT_FALSE(washesByItself());
  begin();
  washesTo("1|4,2|4,3|4,4|5");
  pass(2);
  EXPECT_FALSE(washesByItself());
  begin();
  answer("reflashWash", refuse("洗炼铺繁忙"));
  pass(2);
  EXPECT_FALSE(washesByItself());
  hostOf(Host::Info).closeAllDialog();
  begin();
  changing(InfoType::PLAYER).set("ugold", 4);
  pass(2);
  EXPECT_FALSE(washesByItself());
  DialogManager.closeDialogByName("Charge");
  hostOf(Host::Info).closeAllDialog();
  changing(InfoType::PLAYER).set("ugold", 10000);
  const int before = times("reflashWash");
  begin();
  pass(110);
  EXPECT_TRUE(says("100次自动洗炼已完毕"));
  EXPECT_EQ(times("reflashWash") - before, 5 + 100);
  tap("btn_yes");                                          // and on again, until he leaves
  pass(2);
  tap("btn_close");
  EXPECT_TRUE(washesByItself() && says("退出当前界面将停止自动洗炼"));
  tap("btn_yes");
  EXPECT_FALSE(isShow("ModWash"));
}

TEST_F(WashShop, AsksBeforeAHiddenSkillIsLost) {
  changing(InfoType::BAG) = Json::array({piece(1, 4, "1|2,2|2,3|2,4|5", 4)});
  showDialog("ModWash", 0, 1);
  tap("btn_wash");
  EXPECT_TRUE(says("继续洗炼隐藏技能可能消失"));
  tap("btn_no");
  pass(0.2);
  EXPECT_EQ(times("reflashWash"), 0);
}

TEST_F(Stage, HiddenSkillsAreWokenForNothingOrGold) {
  enterCity();
  showDialog("ModWash", 0);                                // the best piece of the bag: all its skills are finished
  pass(0.5);
  EXPECT_EQ(part("btn_secret")["price"].text(), "免费次数 1");
  tap("btn_secret");
  pass(0.5);
  EXPECT_EQ(part("btn_secret")["price"].text(), "200元宝");
  const int64_t gold = getItemNum(GOLD);
  tap("btn_secret");
  tap("btn_yes");
  pass(0.5);
  EXPECT_EQ(getItemNum(GOLD), gold - 200);
}

TEST_F(Stage, WashedGearMakesItsHeroStronger) {
  enterCity();
  const int hero = HeroOperate::ids(Duty::Army).front();
  const Json before = HeroOperate::getHeroByHid(hero).row;
  showDialog("ModWash", hero);
  pass(0.3);
  tap("btn_wash");
  pass(0.5);
  DialogManager.closeDialogByName("ModWash");
  pass(0.5);
  EXPECT_FALSE(HeroOperate::getHeroByHid(hero).row == before);
}

TEST_F(Stage, TreasuresAreRefinedWithTheirMaterials) {
  logIn("season");
  enterCity();
  showDialog("ModWash", 0, -1, 2);
  const int64_t sand = getItemNum(111);
  tap("btn_refine");
  pass(0.5);
  EXPECT_EQ(part("slot_1")["lbl_lv"].text(), "Lv.1");
  const Json refined = rows::find(Uinfo::getInfoFromLocal(InfoType::SEASONTREASURE), "ue_id", sent("doSeasonTalismanRefine").el(1).whole());
  EXPECT_TRUE(refined["e_extra_ability"].text().ends_with("|1")) << "at work at once";
  const int64_t cost = sand - getItemNum(111);
  EXPECT_TRUE(cost > 0 && says(fmt::format("{}/{}", cost, sand - cost)));
  int64_t taken = 0;
  server.answer("test", [&](server::Player& player, const Json&) {       // once it is finished it takes nothing more
    const server::Command::Answer refine = *server::Command::find("doSeasonTalismanRefine");
    const Json piece = Json::array({sent("doSeasonTalismanRefine").el(1)});
    give(player, "111|9000,112|9000");
    for (int more = 0; more < 99 && refine(player, piece).el(1).whole() == 1;) ++more;
    (*server::Command::find("doSeasonTalismanSecretRefine"))(player, piece);
    const int64_t before = held(player, 111);
    const Json answer = refine(player, piece);
    taken = before - held(player, 111);
    return ok(answer.el(2));
  });
  std::string why;
  ask(session(), Request("test"), [&](const Reply& reply) { why = reply.el(2).text(); });
  pass(0.3);
  EXPECT_EQ(why, "该宝物已精炼至最高");
  EXPECT_EQ(taken, 0);
  answer("doSeasonTalismanRefine", refuse("精炼材料不足"));
  tap("btn_refine");
  pass(0.5);
  EXPECT_EQ(getItemNum(111), sand - cost);
}

}  // namespace
