// The chapters of the campaign from the city on: fights, heroes who join, harvests and sweeps, played against the local game.
#include "game/battle/log.h"
#include "game/campaign/progress.h"
#include "game/campaign/rules.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/player/hero_operate.h"
#include "game/player/stamina.h"
#include "game/shell/game_ui.h"
#include "game/ui/effects.h"
#include "tests/stage.h"

namespace {

// The tests go through the dialogs as a player does and read the result from widgets, from the
// requests sent and from his goods. Places 1 to 6 of a map are the missions of the chapter, and
// what lies on the side begins at 7.
class Campaign : public Stage {
 protected:
  void enter(const std::string& account) {
    logIn(account);
    enterCity();
    tap("btn_topve");
    pass(1.5);
  }
  Widget tile(int place) const { return part(fmt::format("tile_{}", place)); }
  std::string caption(int place) const { return tile(place)["lbl_des"].text(); }
  // The light may be missing from the button altogether or be there but hidden, and neither counts
  // as lit.
  bool isLit(int place) const {
    const NodePtr light = tile(place)["btn_map"].node()->child(ButtonEffect::CIRCLE);
    return light && light->visible();
  }
  void press(int place) {
    tap(tile(place)["btn_map"]);
    pass(0.5);
  }
  void look(int mission) {                                 // as a task leads there
    showDialog("MapPve", mission);
    pass(0.3);
  }
};

TEST_F(Campaign, TellsHowToOpenASweepThatIsNotOpen) {
  enter("rich");                                           // by his VIP level he may sweep whatever he has won
  look(120);
  EXPECT_FALSE(part("pnl_tip")) << "won with two stars";
  asPlayer([](server::Player& player) { player.set("getPlayerInfo", "mission", Json::map({{"umid", 126}})); });
  // The victories were changed on the server, so the client fetches its progress again before the
  // map is asked to show them.
  campaign::fetchAgain(session(), [] {});
  pass(0.3);
  look(126);
  EXPECT_TRUE(part("pnl_tip")) << "the last of its chapter, still to be won";
}

TEST_F(Campaign, AVictoryOpensTheNextChapter) {
  enter("beginner");
  EXPECT_EQ(text("lbl_chapter"), "第1章 黄风岭");
  EXPECT_EQ(caption(7), "武将招募");
  EXPECT_FALSE(part("btn_next")) << "first somebody wants to join";
  press(1);
  EXPECT_FALSE(isShow("PveAtkCfg")) << "won for good";

  press(7);
  EXPECT_TRUE(says("煮酒会英雄"));
  tap("btn_employ");
  pass(0.5);
  EXPECT_TRUE(isShow("GetNewHero"));
  DialogManager.closeDialogByName("GetNewHero");
  EXPECT_TRUE(says("好酒续杯取良将"));
  // The second hero costs gold, so here a question has to be confirmed, which the first did not
  // ask. The tile disappears once both have joined.
  tap("btn_employ");
  tap("btn_yes");
  pass(0.5);
  DialogManager.closeDialogByName("GetNewHero");
  EXPECT_FALSE(isShow("PveGetHero"));
  for (const int hero : {2000043, 2000044}) EXPECT_TRUE(HeroOperate::getHeroByHid(hero)) << hero;
  EXPECT_EQ(getItemNum(GOLD), 150);
  EXPECT_FALSE(tile(7)) << "all have joined";

  press(6);
  EXPECT_TRUE(says("主公预计获得经验：510"));
  tap("btn_chooseAtkGeneral");
  pass(0.5);
  EXPECT_TRUE(says("聚贤馆"));
  tap("btn_close");                                        // and back to the same mission
  pass(0.5);
  const std::string first = cell("list_hero", 1)["name"].text();
  // Moving the second hero up changes who stands first, and the attack below has to name the
  // heroes in this new order.
  tap(cell("list_hero", 2)["btn_up"]);
  EXPECT_NE(cell("list_hero", 1)["name"].text(), first);
  tap("btn_cfm");
  pass(0.5);
  EXPECT_EQ(sent("atkMission"), Json::array({6, "25,2000038"}));
  EXPECT_EQ(GameUI::getCurUIName(), "Battle");
  EXPECT_EQ(PlayerInfo::getTili(), 50);

  tap("btn_go");
  // The battle plays until its result is shown, for at most 200 seconds, so a battle that never
  // ends fails the next expectation and does not hang the test.
  for (int seconds = 0; !isShow("BattleAfter") && seconds < 200; ++seconds) pass(1);
  EXPECT_TRUE(says("战斗收获"));
  tap("btn_pvemap");
  pass(1.5);
  EXPECT_EQ(text("lbl_chapter"), "第1章 黄风岭") << "for what it has opened";
  tap("btn_next");
  pass(1.5);
  EXPECT_EQ(caption(1), "白水渡·滩头");
  // The order counts. The next chapter is refused from chapter 2, the first btn_last leads back to
  // chapter 1, and the second finds nothing before it.
  const std::pair<const char*, const char*> kRefused[] = {{"btn_next", "需先通过上一章2"}, {"btn_last", ""}, {"btn_last", "已是第一章"}};
  for (const auto& [button, why] : kRefused) {
    tap(button);
    pass(0.3);
    EXPECT_TRUE(says(why));
    pass(3);
  }
  // Mission 40 is the fourth of chapter 7, as six make a chapter. That one is closed, so the map
  // goes to the chapter of the next mission, 7, which is place 1 of chapter 2.
  look(40);
  EXPECT_TRUE(says("第7章节尚未开启"));
  EXPECT_EQ(text("lbl_chapter"), "第2章 白水渡");
  EXPECT_TRUE(isLit(1)) << "the way there begins with the next one";
  // Place 2 is mission 8, which stays closed while 7 has not been won.
  press(2);
  EXPECT_FALSE(isShow("PveAtkCfg")) << "one after the other";

  asPlayer([](server::Player& player) { player.set("getPlayerInfo", "mission", Json::map({{"umid", 21}})); });
  campaign::fetchAgain(session(), [] {});
  pass(0.3);
  look(60020);                                             // one on the side
  EXPECT_EQ(caption(7), "夺粮草");
  EXPECT_TRUE(isLit(7));
}

TEST_F(Campaign, NobodyIsLeftOutForWantOfSoldiers) {
  logIn("beginner");
  asPlayer([](server::Player& player) {
    constexpr int64_t kFootman = 25;
    Json heroes = player.world["heroes"], hero = rows::find(heroes, "h_id", kFootman);
    // The changed row is put back into the list by its h_id, and the list is then set in the
    // world, so that the server's player has a hero without soldiers.
    hero.set("h_blood", 0);
    rows::put(heroes, "h_id", hero);
    player.world.set("heroes", heroes);
  });
  // The answer says yes but brings no soldiers, so the hero stays empty and the question comes up.
  // Once the real command is back in place, the same button fills him and the attack goes out
  // unasked.
  answer("addHerosSoldier", ok(1));                        // the city has none
  enterCity();
  showDialog("PveAtkCfg", 6);
  pass(0.3);
  tap("btn_cfm");
  pass(0.3);
  EXPECT_TRUE(says("兵力未满，是否依然出征？") && times("atkMission") == 0);
  tap("btn_no");
  server.answer("addHerosSoldier", *server::Command::find("addHerosSoldier"));
  tap("btn_cfm");
  pass(0.5);
  EXPECT_EQ(times("atkMission"), 1);
}

TEST_F(Campaign, WhatIsWonIsSweptForChosenHeroes) {
  enter("rich");
  constexpr int64_t kPlans = 30001;
  const auto gains = [] { return std::pair(getItemNum(SILVER), getItemNum(kPlans)); };
  const auto before = gains();
  press(6);                                                // two stars, but his VIP level will do
  tap("btn_quick");
  pass(0.3);
  EXPECT_TRUE(says("扫荡5次消耗50体力"));
  tap("item_bg1");
  pass(0.3);
  const auto choose = [this](int place) { tap(cell("list", place)); };
  choose(5);
  EXPECT_TRUE(says("武将最多选中4人"));
  // Four are chosen at first, which is why place 5 was refused. Now 1, 2 and 3 are dropped, 4
  // stays as the last one, and 5 can join, which makes the two who are saved.
  for (const int place : {1, 2, 3, 4, 5}) choose(place);   // the last one of them has to stay
  tap("btn_ok");
  pass(0.5);
  tap("btn_quick");
  pass(1);
  // The two requests may name the heroes in a different order, so they are compared sorted.
  const auto sorted = [](const Json& heroes) {
    std::vector<int64_t> ids = numbers(heroes.text());
    std::ranges::sort(ids);
    return ids;
  };
  const std::vector<int64_t> saved = sorted(sent("saveMissionSwapHeroes").el(1));
  EXPECT_EQ(saved.size(), 2);
  EXPECT_EQ(sorted(sent("swapMission").el(2)), saved);
  EXPECT_EQ(sent("swapMission").el(3).whole(), 5);
  // Five sweeps at 10 took him from 140 to 90, and the same again leaves 40.
  EXPECT_EQ(PlayerInfo::getTili(), 90);
  EXPECT_GT(gains().first, before.first);
  tap("btn_swap");                                         // once more
  pass(1);
  EXPECT_EQ(times("swapMission"), 2);
  EXPECT_EQ(PlayerInfo::getTili(), 40);
  tap("btn_pvemap");
  pass(0.5);

  look(10001);                                             // for plans of a field, with three stars
  EXPECT_EQ(text("lbl_chapter"), "第9章 铁索江");
  // The place of a mission on the side depends on what else is offered, so it is looked up by its
  // caption.
  int place = 7;
  while (caption(place) != "民居图纸") ++place;
  press(place);
  // The first tap opens the sweep, the second carries it out. It costs 5 a time, so five sweeps
  // take the 40 left down to 15 and bring five plans.
  tap("btn_quick");
  tap("btn_quick");
  pass(1);
  EXPECT_EQ(sent("swapMissionResPiece").el(3).whole(), 5);
  EXPECT_EQ(gains().second, before.second + 5);
  EXPECT_EQ(PlayerInfo::getTili(), 15);
}

TEST_F(Campaign, HarvestsAndArmouriesAreOpenedForGold) {
  enter("rich");
  const int64_t gold = getItemNum(GOLD), food = getItemNum(FOOD), plans = getItemNum(2013);
  EXPECT_EQ(caption(7), "夺粮草");
  press(7);
  EXPECT_TRUE(says("攻打副本累计可获得"));
  tap("btn_cfm");
  pass(0.5);
  EXPECT_EQ(getItemNum(GOLD), gold - 110);
  // The caption is read before the attack of the same round, so it runs from 5 down to 1. An
  // opened harvest is fought with one tap, without a further dialog.
  for (int left = 5; left > 0; --left) {
    EXPECT_TRUE(says(fmt::format("可攻打{}次", left)));
    press(7);
  }
  EXPECT_GT(getItemNum(FOOD), food);
  EXPECT_FALSE(says("可攻打"));
  EXPECT_FALSE(tile(7)["lbl_count_down"].shown());
  answer("getChapterAllSpecialMission",
         ok(Json::parse(R"({"res": [{"mrid": 60116, "need_mid": 116, "m_type": 3, "left_count": 0, "need_gold": 117, "left_ts": 5}]})")));
  look(0);                                                 // a pause, and then it is open again by itself
  EXPECT_EQ(tile(7)["lbl_count_down"].text(), "00:00:05");
  EXPECT_TRUE(says("117"));                                // who won't wait pays
  const int asked = times("getChapterAllSpecialMission");
  // The real command has to be back before the five seconds run out, because the map then asks
  // again by itself. Six seconds cover that moment, and the count shows that it asked just once.
  server.answer("getChapterAllSpecialMission", *server::Command::find("getChapterAllSpecialMission"));
  pass(6);
  EXPECT_EQ(times("getChapterAllSpecialMission"), asked + 1);
  EXPECT_FALSE(tile(7)["lbl_count_down"].shown());

  int place = 8;
  while (caption(place) != "寒星枪图纸") ++place;
  press(place);
  tap("btn_yes");
  pass(0.5);
  // Both prices are taken from the gold he had at the start: 110 for the harvest and 150 for the
  // armoury.
  EXPECT_EQ(getItemNum(GOLD), gold - 110 - 150);
  EXPECT_TRUE(says("可攻打6次"));
  press(place);
  EXPECT_EQ(getItemNum(2013), plans + 1);
  EXPECT_NE(caption(place), "寒星枪图纸") << "the next one";
}

TEST_F(Campaign, OnesOnTheSideAreFoughtAsTheServerTellsOfThem) {
  const char* const kStrange = R"({"need_mid": 116, "m_type": 1, "h_military": 2, "m_get": "5001|1", "monst": "2000304,2000305", %s})";
  // The "%s" is two characters long and gives way to the fields in which the two missions differ.
  // The enemies, the reward and the mission they belong to are the same for both.
  const auto told = [&](const std::string& more) { return Json::parse(std::string(kStrange).replace(std::string(kStrange).find("%s"), 2, more)); };
  answer("getChapterAllSpecialMission", ok(Json::map({{"weapon", Json::array({told(R"("mwid": 59999, "need_tili": 7)")})},
                                                      {"res_piece", Json::array({told(R"("mpid": 39999, "pos": 9)")})}})));
  enter("rich");
  // The first names its stamina, 7, and the second does not, which shows as 10. Both have to keep
  // their own command through the way to the heroes and back.
  for (const auto& [place, command, mission, stamina] :
       {std::tuple{7, "atkMissionWeaponPiece", 59999, "消耗体力:7/"}, {8, "atkMissionResPiece", 39999, "消耗体力:10/"}}) {
    look(116);
    press(place);
    EXPECT_TRUE(cell("list_monst", 2) && !cell("list_monst", 3)) << command;
    tap("btn_chooseAtkGeneral");
    pass(0.5);
    tap("btn_close");                                      // and back to the same one
    pass(0.5);
    EXPECT_TRUE(says(stamina));
    // The attack is refused, so no battle takes the place of the map, and the request can still be
    // read.
    answer(command, refuse(""));
    tap("btn_cfm");
    pass(0.5);
    EXPECT_EQ(sent(command).el(1).whole(), mission);
    DialogManager.closeAllDialog();
  }
}

TEST_F(Campaign, MoreThanNineOnTheSideTakeTurns) {
  Json harvests = Json::array();
  for (int number = 1; number <= 11; ++number)
    harvests.add(Json::map({{"mrid", 60100 + number}, {"need_mid", 116}, {"m_type", 3}, {"left_count", number}, {"need_gold", 117}}));
  answer("getChapterAllSpecialMission", ok(Json::map({{"res", harvests}})));
  enter("rich");
  EXPECT_TRUE(says("可攻打9次") && !says("可攻打10次"));
  tap("btn_more");
  // Nine fit on the map, so 10 and 11 stand alone on the second page, at places 7 and 8. One more
  // tap leads round to the first page.
  EXPECT_TRUE(says("可攻打11次") && !says("可攻打9次") && !tile(9));
  tap("btn_more");
  EXPECT_TRUE(says("可攻打9次"));
  look(60110);                                             // a task wants that one
  EXPECT_TRUE(isLit(7) && says("可攻打10次"));
}

TEST_F(Campaign, ShowsWhoHasWonBefore) {
  enter("beginner");
  tap("btn_battle_video");
  pass(0.5);
  EXPECT_TRUE(isShow("battle_video"));
  tap(cell("scv_list", 1)["btn_view"]);
  pass(0.5);
  EXPECT_EQ(GameUI::getCurUIName(), "Battle");
  tap("btn_go");
  for (int seconds = 0; !isShow("BattleAfter") && seconds < 200; ++seconds) pass(1);
  // The 510 are what mission 6 promises the lord, read here from a recorded battle and not from
  // one he has fought.
  EXPECT_TRUE(says("主公经验 *510") && says("+510")) << "what it brought him";
}

}  // namespace
