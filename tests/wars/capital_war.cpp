// The war over the capital: what can be ordered there, what the server tells, and a whole one against the local game.
#include "engine/time.h"
#include "engine/ui/button.h"
#include "game/chat/chat.h"
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/items/items.h"
#include "game/mail/mail_operate.h"
#include "game/net/ask.h"
#include "game/player/hero_operate.h"
#include "game/player/lord.h"
#include "game/player/soldier_operate.h"
#include "game/shell/game_ui.h"
#include "game/ui/lists.h"
#include "game/wars/rules.h"
#include "game/wars/war_orders.h"
#include "game/world/capital.h"
#include "game/world/world.h"
#include "tests/stage.h"

namespace {

// ---- Rules

TEST(CapitalWarOrders, FollowTheRoads) {
  const auto bases = [](std::initializer_list<int> states, int fought = 0) {             // of 10 to 13; the camps are everybody's own
    WarBases all{{1, {1, 1}}, {2, {2, 2}}, {3, {3, 3}}};
    // The ids count up along the list, so {1, 1, 2, 3} gives 10 and 11 to state 1, 12 to state 2
    // and 13 to state 3. The base named as fought gets 7 in its last field, and a duel is offered
    // there alone.
    int id = 10;
    for (const int state : states) all[id] = {id, state, 100, id == fought ? 7 : 0}, ++id;
    return all;
  };
  // The caption depends on who holds the target and on where the hero stands. From 10, held by his
  // own state, 11 is his and is marched to, while 12 and 13 are attacked. From 12, held by state
  // 2, the same two choices become a retreat to 11 and raids on 13 and 10. A camp has one road
  // here, and base 0 or an empty map gives no orders.
  const struct {
    int from, state;
    WarBases all;
    const char* orders;
  } kCases[] = {
      {2, 2, bases({1, 1, 2, 3}), "前往12"},
      {2, 2, bases({1, 1, 1, 3}), "进攻12"},
      {10, 1, bases({1, 1, 2, 3}), "前往11 进攻12 进攻13"},
      {11, 1, bases({1, 1, 2, 3}, 11), "进攻12 进攻13 前往10 单挑11"},
      {12, 1, bases({2, 1, 2, 3}, 12), "回防11 偷袭13 偷袭10 单挑12"},
      {0, 1, bases({1, 1, 2, 3}), ""},
      {11, 1, {}, ""},
  };
  for (const auto& [from, state, all, expected] : kCases) {
    SCOPED_TRACE(fmt::format("{} of {}", from, state));
    std::string orders;
    // The orders are joined as they come, so their sequence is checked too, not just which ones
    // there are.
    for (const WarOrder& order : ordersAt(from, state, all))
      orders += fmt::format("{}{}{}", orders.empty() ? "" : " ", lookOf(order.kind).caption, order.base);
    EXPECT_EQ(orders, expected);
  }
}

TEST(CapitalWarOrders, EachRescueCostsMore) {
  const auto prices = [](bool hasBook) {
    std::vector<int64_t> all;
    // The number is how many rescues went before. Without the book they cost 10, 100, 200 and then
    // 400 for good; with it the first is free and the row moves by one, so the fourth costs 200
    // instead of 400.
    for (const int64_t before : {0, 1, 2, 3, 4, 7}) all.push_back(rescuePrice(before, hasBook));
    return all;
  };
  EXPECT_EQ(prices(false), (std::vector<int64_t>{10, 100, 200, 400, 400, 400}));
  EXPECT_EQ(prices(true), (std::vector<int64_t>{0, 10, 100, 200, 400, 400}));
}

// ---- News

struct CapitalWarTest : Stage {
  CapitalWarTest() { logIn("war"), enterCity(); }
  void beginWar() { passLong(185); }                       // soon after the login
  void openWar() {
    openDialog("capital_war_adv");
    pass(0.5);
  }
  // Seats are found within the panel of their base, so the same number means another hero at
  // another base.
  Widget seat(int base, int number) const { return cellAt(part("p_" + std::to_string(base))["seats"], number); }
  void order(const char* caption) {
    // The children are copied first and the search ends with the tap, because an order can take
    // the panel away. If no caption fits, nothing is tapped, and the checks after the call have to
    // notice it.
    for (const NodePtr& button : std::vector(part("map_up").node()->children()))
      if (Widget(button).text() == caption) {
        tap(Widget(button));
        break;
      }
    pass(0.3);
  }
  void stand(std::initializer_list<std::pair<std::string_view, Json>> how) {              // a hero of his, while nobody else fights
    Json hero = Json::map(how);
    // Set after the given fields, so these three win over them. The gcid 5 is what a rescue sends,
    // while a march sends the h_id.
    hero.set("h_id", 2000304), hero.set("gcid", 5), hero.set("htype", 11);
    answer("getUserCenterWarHeroInfo", Json::array({1, Json::array({hero})}));
    // Base 12 is the one with attackers, which makes it the place where a fight shows and a duel
    // can be ordered.
    answer("getCenterWarCityInfo", Json::parse(R"([1, [{"city": 10, "state": 3}, {"city": 11, "state": 1}, {"city": 12, "state": 2, "atk_soldier": 9},
                                                       {"city": 13, "state": 3}]])"));
  }
  std::string picture() const {                            // all that is known, in a text
    std::string all;
    // Bases come first as id:state,defenders,attackers, then heroes as id@base soldiers;
    // "11:1,90,0" is base 11 of state 1 with 90 defenders and nobody against them.
    for (const auto& [id, base] : CapitalWar::bases()) all += fmt::format("{}:{},{},{} ", id, base.state, base.defenders, base.attackers);
    for (const WarHero& hero : CapitalWar::heroes()) all += fmt::format("{}@{} {} ", hero.id(), hero.base(), hero.soldiers());
    return all;
  }
};

TEST_F(CapitalWarTest, LateAndDoubleNewsLeaveTheSamePicture) {
  constexpr int kBases = 101, kHero = 102;
  // Builds the server's text for one hero. Base, status and soldiers vary; the hero stays the
  // same, so several messages tell of him one after the other.
  const auto hero = [](int base, int soldiers, int status = 0) {
    return fmt::format("{}|5|11|{}|1|2000304|124|{}|0|0|1009|a|b|0|3|2", base, status, soldiers);
  };
  answer("getCenterWarCityInfo", Json::parse(R"([1, [{"city": 11, "state": 1, "def_soldier": 90, "atk_soldier": 0}]])"));
  answer("getUserCenterWarHeroInfo", Json::parse(R"([1, [{"city": 11, "gcid": 5, "htype": 11, "h_id": 2000304, "blood": 900}]])"));
  Scope watcher;
  CapitalWar::follow(watcher);
  pass(0.2);
  // What the two answers give before any news, kept to compare with at the end.
  const std::string right = picture();
  EXPECT_EQ(right, "11:1,90,0 2000304@11 900 ");
  push(kHero, hero(10, 700));
  // Sent twice on purpose: the second must not add another hero.
  push(kHero, hero(10, 700));
  // Three entries parted by commas. The first changes base 11 to state 2 with 40 against 50; the
  // unknown base 99 and the broken entry must leave no trace.
  push(kBases, "11|2|1|40|1|50,99|1|1|1|1|1,broken");
  EXPECT_EQ(picture(), "11:2,40,50 2000304@10 700 ");
  // Status 3 takes the hero out of the picture, although base and soldiers are the same as before.
  push(kHero, hero(10, 700, 3));
  push(kHero, "10|5|11|0|1|77777|124|9|0|0|1009|x|0|3|2"); // nobody of his
  EXPECT_EQ(picture(), "11:2,40,50 ");
  // News of a hero who has been taken out must not bring him back; the picture is not read until
  // the answers have been fetched anew.
  push(kHero, hero(12, 800));                              // too late
  pass(11);
  // The answers still say what they said at first, so base 11 and the hero return to their old
  // values whatever was pushed in between.
  EXPECT_EQ(picture(), right);
}

// ---- A whole war

TEST_F(CapitalWarTest, IsFoughtToItsEnd) {
  EXPECT_EQ(Capital::phase(), Capital::Phase::Waiting);
  beginWar();
  openWar();
  tap("btn_jion");
  pass(0.5);
  // Read before confirming, because the dialog's price can be checked only once the food is gone.
  const std::string offered = shownTexts();
  const int64_t food = getItemNum(FOOD);
  tap("btn_cfm");
  pass(3);
  EXPECT_NE(offered.find(fmt::format("消耗粮草:{}/", food - getItemNum(FOOD))), std::string::npos) << offered;
  EXPECT_TRUE(part("btn_jion").as<Button>()->grey()) << "nobody is left at home";
  const int hero = CapitalWar::heroes().at(0).id();
  EXPECT_EQ(CapitalWar::hero(hero).base(), 1);
  // Taps one broadcast after another away until none is left; otherwise the tap on the seat could
  // hit the news instead.
  for (; part("SystemBroadcast"); pass(0.1)) tap("SystemBroadcast");       // the news of the war runs over his heroes
  tap(seat(1, 1));
  pass(0.3);
  EXPECT_TRUE(says("整装待发！"));
  tap("war_order");                                        // the only one: to the pass, whoever holds it by now
  pass(0.1);
  EXPECT_FALSE(part("pnl_atk_btn"));
  EXPECT_EQ(CapitalWar::hero(hero).base(), 11);            // he is there with the answer
  const std::string before = picture();
  passLong(60);
  EXPECT_NE(picture(), before);                            // others fight as well
  tap("btn_heroes"), pass(0.3);
  EXPECT_TRUE(isShow("CptMngMyHero"));
  // Waits at most 480 times half a second, four minutes in all, and stops within one step of the
  // end. The checks on timing below need that: the result is not announced at once, but after 3.5
  // seconds.
  for (int i = 0; i < 480 && Capital::phase() != Capital::Phase::Banquet; ++i) passLong(0.5);
  EXPECT_FALSE(says("皇城血战结束，"));
  pass(3.5);
  EXPECT_TRUE(says("皇城血战结束，") && !isShow("capital_war_adv"));
  pass(3);
  EXPECT_TRUE(says("您的武将共歼敌"));
  // Lists count from 1 here, so this is the first letter; its content has to be translated before
  // words can be sought in it.
  const Json letter = MailOperate::getMails(MailDisplayType::SYSTEM).el(1);
  EXPECT_NE(CommonUtil::trasnlateSvcStr(letter["content"].text()).find("占据皇城。您的武将共歼敌"), std::string::npos) << letter.write();
  EXPECT_EQ(Capital::phase(), Capital::Phase::Banquet);
  EXPECT_FALSE(isShow("capital_war_adv") || isShow("CptMngMyHero"));
  EXPECT_FALSE(HeroOperate::getHeroByHid(hero).row["in_attack"].flag());
  const std::string news = Chat::lines(ChannelType::SYSTEM).back().message.text();
  EXPECT_NE(news.find("皇城，号令天下！"), std::string::npos) << news;       // everybody hears who has won
}

constexpr double kDay = 86400;

TEST_F(CapitalWarTest, PaysWhoComesBackAfterTheNextOne) {
  constexpr int64_t kKills = 60'000;
  beginWar();
  openWar();
  tap("btn_jion");
  pass(0.5);
  tap("btn_cfm");
  pass(3);
  // A command made up for this test. It reaches into the server's world and gives 60000 kills to
  // all heroes of the player, which no real order could do so quickly.
  server.answer("fightWell", [](server::Player& player, const Json&) {
    Json war = player.everybody->world["capitalWar"], heroes = Json::array();
    for (Json hero : war["heroes"]) {
      if (hero["uid"].whole() == player.uid) hero.set("kills", kKills);
      heroes.add(hero);
    }
    war.set("heroes", heroes);
    player.everybody->world.set("capitalWar", war);
    return ok();
  });
  ask(session(), Request("fightWell"));
  pass(0.1);
  // Nine days pass while he is away, so his war ends and the next weekly one is fought without
  // him.
  Time::advance(9 * kDay);
  logIn("war"), enterCity();
  std::vector<Json> letters;
  // Other system letters are passed over, and the arguments are read from the content itself,
  // which is JSON and not yet a sentence.
  for (const Json& mail : MailOperate::getMails(MailDisplayType::SYSTEM))
    if (mail["title"].text() == "皇城血战") letters.push_back(Json::parse(mail["content"].text())["langArgs"]);
  // One letter and not two: the later war, which he did not join, must neither bring its own nor
  // replace the first.
  ASSERT_EQ(letters.size(), 1U);
  // At least that many, as his heroes may go on fighting after the kills were set.
  EXPECT_GE(letters[0].el(2).whole(), kKills);             // his heroes' in that war, not in the last
}

TEST_F(Stage, CapitalWarsAreFoughtOnFridaysAlsoWithoutPlayers) {
  enterCity();
  // Zero stands in while the number of wars is unknown; each week must then add exactly one, even
  // though nobody takes part.
  const int64_t before = Capital::wars().value_or(0);
  EXPECT_EQ(Capital::phase(), Capital::Phase::Banquet);
  for (int week = 1; week <= 2; ++week) {
    Time::advance(7 * kDay);
    pass(1);
    EXPECT_EQ(Capital::wars().value_or(0), before + week);
  }
  EXPECT_EQ(Capital::phase(), Capital::Phase::Waiting);
  // While the capital is waiting, the end of the phase is the moment the next war opens.
  const Time::Calendar opens = Time::calendar(Capital::end());
  EXPECT_EQ(std::pair(opens.weekday, opens.hour), std::pair(5, 20));       // as the throne's page says
}

TEST_F(Stage, OnlyItsOwnWarDecidesWhoHoldsTheCapital) {    // also in an imperial season
  logIn("season");
  enterCity();
  const int before = Capital::holder();
  Time::advance(7 * kDay);
  pass(1);
  GameUI::switchUI("MapModNext");
  World::jump({250, 250});
  pass(2);
  EXPECT_NE(Capital::holder(), before);
  // The holder is known in two places, the capital's own news and the land on the map, and they
  // must agree after the change.
  EXPECT_EQ(World::landAt({250, 250})->owner(), Capital::holder());
}

TEST_F(CapitalWarTest, TheMapLeadsToTheCapitalAndToItsWar) {
  GameUI::switchUI("MapModNext");
  World::jump({250, 250});
  pass(2);
  // The last digit is left open, since the exact second depends on how long entering took.
  EXPECT_TRUE(says("开启倒计时00:02:5"));
  EXPECT_FALSE(part("time_bar"));
  tap("btn_call");
  pass(0.3);
  EXPECT_TRUE(isShow("CheckCstInfo"));
  DialogManager.closeAllDialog();
  beginWar();
  EXPECT_TRUE(part("time_bar"));
  // The caption depends on who won before, so the test takes the holder as it finds him.
  EXPECT_TRUE(says(Capital::holder() == Uinfo::getUState() ? "守卫皇城 00:0" : "进攻皇城 00:0"));
  tap("btn_call");
  pass(0.3);
  tap("field");                                            // a finger beside what it meant
  pass(0.3);
  EXPECT_TRUE(isShow("capital_war_adv"));
}

TEST_F(CapitalWarTest, ShowsWhereTheyFightAndWhatAHeroCanDo) {
  const struct {
    const char* who;
    int soldiers, status, wait;                            // wait: for his next fight
    const char* offered;
  } kCases[] = {{"waits", 900, 0, 0, "charge"},
                {"fights soon", 900, 0, 60, ""},
                {"is beaten", 0, 2, 0, "rescue"},
                {"was beaten before his next fight", 0, 2, 60, "rescue"}};
  // A charge needs soldiers and no fight already set. A beaten hero is offered rescue even if his
  // next fight still lies 60 seconds ahead, so status 2 goes before the time.
  for (const auto& [who, soldiers, status, wait, offered] : kCases) {
    SCOPED_TRACE(who);
    stand({{"city", 11}, {"blood", soldiers}, {"status", status}, {"meet_ts", wait > 0 ? getSvcTime() + wait : 0}});
    openWar();
    std::string fought;
    // Goes through the camps as well as the passes, to show that the sign of a fight appears at 12
    // and nowhere else.
    for (const int base : {1, 2, 3, 10, 11, 12, 13})
      if (part(fmt::format("p_{}", base))["icon_bt"].shown()) fought += fmt::format("{} ", base);
    EXPECT_EQ(fought, "12 ");
    tap("btn_heroes");
    pass(0.3);
    std::string offers;
    for (const char* order : {"charge", "rescue"})
      if (part("hero_1")[fmt::format("btn_{}", order)].shown()) offers += order;
    EXPECT_EQ(offers, offered);
    DialogManager.closeAllDialog();
  }
}

TEST_F(CapitalWarTest, WhatCantWaitCostsGold) {
  stand({{"city", 12}, {"blood", 900}});
  openWar();
  const int64_t gold = getItemNum(GOLD);
  tap(seat(12, 1));
  pass(0.3);
  EXPECT_TRUE(says("回防") && says("偷袭") && says("单挑"));
  // A first element of 0 is a refusal, and the text after it is what the player gets to read.
  answer("jumpCenterWarHero", Json::array({0, "武将无法出发"}));
  order("回防");
  EXPECT_TRUE(says("花费10元宝回防平津关"));
  tap("btn_yes");
  pass(0.3);
  EXPECT_TRUE(says("武将无法出发"));
  EXPECT_EQ(getItemNum(GOLD), gold);
  // The refusal stands in a window of its own and would be in the way of the next tap on the seat.
  hostOf(Host::Info).closeAllDialog();
  answer("jumpCenterWarHero", ok());
  pass(0.3);
  tap(seat(12, 1));
  pass(0.3);
  // Two raids can be ordered from 12, and order() taps the first, so the request must name 13 and
  // not 10.
  order("偷袭");
  tap("btn_yes");
  pass(0.3);
  EXPECT_EQ(sent("jumpCenterWarHero"), Json::array({2000304, 13}));
  // Ten and not twenty: the refused retreat was free.
  EXPECT_EQ(getItemNum(GOLD), gold - 10);
}

TEST_F(CapitalWarTest, WhoFightsHasFewerSoldiers) {
  constexpr int kHero = 102;
  stand({{"city", 12}, {"blood", 900}});
  openWar();
  answer("advanCenterCityWarInGold", Json::parse(R"([1, "", [{"atk_hid": 2000304, "def_hid": 2000305, "atk_kill": 12840, "def_kill": 260}]])"));
  tap(seat(12, 1));
  pass(0.3);
  order("单挑");
  tap("btn_yes");
  pass(0.3);
  // Each side shows what the other has killed, so the attacker loses the defender's 260 and the
  // defender 12,840.
  EXPECT_EQ(text("atk_hurt") + text("def_hurt"), "-260-12,840");
  // The reply named losses only; the strength of 640 comes with this news, and the open dialog
  // must take it over.
  push(kHero, "12|5|11|0|1|2000304|124|640|0|0|1009|a|0|3|2");
  EXPECT_EQ(text("lbl_blood"), "640");
  tap("btn_close");
  pass(0.3);
  tap(seat(12, 1));
  pass(0.3);
  EXPECT_TRUE(says("待战640") && says("单挑"));
  push(kHero, "12|5|11|2|1|2000304|124|0|0|0|1009|a|0|3|2");               // beaten while he waits for an order
  EXPECT_FALSE(part("pnl_atk_btn"));
}

TEST_F(CapitalWarTest, TheBeatenGetNewSoldiers) {
  // One rescue has gone before, so this one costs 100 as in the row of prices above.
  stand({{"city", 11}, {"blood", 0}, {"status", 2}, {"send_count", 1}, {"end_ts", getSvcTime() + 400}});
  openWar();
  EXPECT_TRUE(says("救援"));
  answer("sendSoldierToCenterHero", Json::parse(R"([1, "", {"stype": 2, "count": 1234}])"));
  const int64_t gold = getItemNum(GOLD);
  tap(seat(11, 1));
  pass(0.3);
  EXPECT_TRUE(says("花费100元宝救援武将"));
  tap("btn_yes");
  pass(0.3);
  EXPECT_EQ(sent("sendSoldierToCenterHero"), Json::array({5}));
  EXPECT_EQ(getItemNum(GOLD), gold - 100);
  // The reply's count goes to the soldiers of type 2, the archers.
  EXPECT_EQ(SoldierOperate::getSoldierNum(SoldierType::ARCHER), 1234);
}

TEST_F(CapitalWarTest, WhoStandsFarBelowSeesWhomToBeat) {
  const auto rows = [](int count) {
    Json all = Json::array();
    // The dot ends the name, so that looking for "lord 1." would not find "lord 10." as well.
    for (int rank = 1; rank <= count; ++rank) all.add(Json::map({{"rank", rank}, {"h_id", 2000304}, {"uname", fmt::format("lord {}.", rank)}}));
    return all;
  };
  const Json near = Json::map({{"rank", 9}, {"hid", 2000305}, {"uname", "himself"}, {"score", 2400}});
  // Rank 8 still sees the top of the list with lord 6. From rank 9 on the rows around him take
  // that place, so his own name appears and lord 6 goes.
  for (const int rank : {8, 9}) {
    answer("getHeroKillRank", Json::array({1, rows(12), 0, 0, 0, rank, 320, near, near, {}, 500, 30, 1000, 60, 0, 4, 7}));
    showDialog("CptWarList");
    pass(0.3);
    EXPECT_EQ(says("lord 6."), rank == 8);
    EXPECT_FALSE(says("lord 10."));
    EXPECT_EQ(says("himself"), rank == 9);
    // The expected points are his score of 2400 plus the 30 in the reply, and a reward of no
    // pieces must not be written as x0.
    EXPECT_TRUE(says("本次血战预计可获得积分: 2430") && says("玉玺碎片 x4") && !says("玉玺碎片 x0\n积分"));
    DialogManager.closeAllDialog();
  }
}

TEST_F(Stage, TheNoticeOfTheCapitalWarGoesWhenItBegins) {
  enterCity();
  // The new answer alone changes nothing on the screen; asking the capital's question brings it to
  // the client.
  const auto tell = [this](int status) {
    answer("getCenterWarInfo", ok(Json::map({{"city_info", Json::map({{"status", status}, {"end_ts", getSvcTime() + 5}})}})));
    ask(session(), Capital::question());
    pass(0.1);
  };
  tell(3);
  showDialog("CptWarTip");
  // One second longer than the five announced, so the countdown has run out, yet the notice stays
  // until the status itself changes.
  pass(6);
  EXPECT_TRUE(isShow("CptWarTip") && says("开启倒计时00:00:00")) << "the server is a little later";
  tell(1);
  EXPECT_FALSE(isShow("CptWarTip"));
}

}  // namespace
