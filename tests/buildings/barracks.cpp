// Barracks: teams that follow one another, what they cost, and what gold and items add to it.
#include "engine/time.h"
#include "engine/ui/scroll_view.h"
#include "game/buildings/recruiting.h"
#include "game/city/produce_team.h"
#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/player/building.h"
#include "game/player/hero_operate.h"
#include "game/player/kept.h"
#include "game/player/resources.h"
#include "game/player/soldier_operate.h"
#include "server/activities.h"
#include "server/deeds.h"
#include "server/heroes.h"
#include "tests/stage.h"

namespace {

using namespace BuildingType;

class Barracks : public Stage {
 protected:
  Barracks() { enterCity(); }
  void enter(int barracks) {
    showDialog("SoldierEmploy", Uinfo::getBinfoByPos(barracks));
    pass(0.3);
  }
  // Searches the button inside the named row, since a bare "btn" would fit several rows.
  void tapIn(const char* row, const char* button) {        // for buttons that each row has
    tap(part(row)[button]);
    pass(0.3);
  }
  // Adds one for each direct child of the list that bears this name. Deeper nodes aren't looked
  // at.
  int cells(std::string_view name) const {
    int count = 0;
    for (const NodePtr& cell : part("list").node()->inside().children()) count += cell->name() == name;
    return count;
  }
  // Reads the number from the label's words: what follows the first space is parsed, so "募兵数 70"
  // gives 70. It is what the slider stands at, so read it before recruit() if the order itself is
  // meant.
  int64_t promised() const {                               // how many soldiers
    const std::string words = part("soldier_employ_operate")["lbl_count"].text();
    return numbers(words.substr(words.find(' ') + 1))[0];
  }
  void recruit() { tapIn("soldier_employ_operate", "btn"); }
};

// Names of the list's rows, for a team in training, one in the queue and a place without a team.
// cells() and part() compare them letter by letter with the nodes, so they are spelled as those
// are.
constexpr const char *kWorking = "soldier_employ_proudce", *kWaiting = "soldier_employ_wait", *kOther = "soldier_employ_other";

TEST_F(Barracks, TrainOneTeamAfterTheOther) {
  enter(BARRACKS_CAVALRY);
  const int64_t before = SoldierOperate::getSoldierNum(SoldierType::RIDER);
  const int64_t count = promised();
  // Asks the server's own tally, not the client. The callback has run when asPlayer() returns,
  // else the sum would still be 0.
  const auto recruited = [this] {                          // as tasks count it
    int64_t all = 0;
    asPlayer([&all](server::Player& player) { all = didInAll(player, server::Deed::Recruited); });
    return all;
  };
  const int64_t counted = recruited();
  const std::string words = part("soldier_employ_operate")["lbl_count"].text();
  Json camp;
  // The reply fills camp during the pass below, and recruitingAt() needs it. Both have to come
  // before the rules are worked out.
  ask(session(), Request("getSoldiers2", BARRACKS_CAVALRY), [&](const Reply& reply) { camp = reply.el(2).el(1); });
  pass(0.1);
  // Works out the rules apart from the dialog, with the longest training time, so that the number
  // and the price on the screen are checked against something other than themselves.
  const Recruiting rules = recruitingAt(BARRACKS_CAVALRY, SoldierType::RIDER, camp, 0);
  EXPECT_EQ(rules.soldiers(rules.longest), count);
  const int64_t cost = rules.cost(rules.longest).front().count, food = getItemNum(FOOD);
  EXPECT_TRUE(says(numberFormat(cost) + "/" + numberFormat(food)));
  // The first team starts at once and the other two queue up, but all three are paid for when they
  // are ordered.
  for (int team = 0; team < 3; ++team) recruit();
  EXPECT_EQ(getItemNum(FOOD), food - 3 * cost);
  // One number for two counts: 12 stands for one team in training and two waiting.
  EXPECT_EQ(cells(kWorking) * 10 + cells(kWaiting), 12);
  EXPECT_EQ(part(kWorking)["lbl_count"].text(), words);

  // Calling off a waiting team gives back its whole price, so two prices remain paid. The server's
  // tally has grown by one team only: those in training count, those in the queue don't yet.
  tapIn(kWaiting, "btn");                                  // one of them changes its mind
  EXPECT_EQ(getItemNum(FOOD), food - 2 * cost);
  EXPECT_EQ(cells(kWaiting), 1);
  EXPECT_EQ(recruited(), counted + count) << "who waits may be called off";

  // The price has to be read before the tap, as it belongs to the team now in training, and that
  // one is gone afterwards.
  const int64_t gold = getItemNum(GOLD), price = ProduceTeam::getquickProduceGold("camp_3");
  tapIn(kWorking, "btn");
  tap(part("now")["btn"]);
  tap("btn_yes");
  pass(3);
  EXPECT_TRUE(isShow("SoldierEmploy") && !isShow("bd_speed_up"));
  EXPECT_EQ(getItemNum(GOLD), gold - price);
  // 10 stands for one team in training and none waiting: the last of the queue has moved up.
  EXPECT_EQ(cells(kWorking) * 10 + cells(kWaiting), 10);
  EXPECT_EQ(SoldierOperate::getSoldierNum(SoldierType::RIDER), before + count) << "the first are there while others train";
  EXPECT_TRUE(says("招募中 " + timeText(ProduceTeam::getLeftTime("camp_3"), TimeText::HourClock)));
  // Jumps to three seconds before the end and lets the rest run normally, so that the team
  // finishes while the game is going on and not within the jump.
  Time::advance(static_cast<double>(ProduceTeam::getLeftTime("camp_3") - 3));
  pass(6);
  EXPECT_FALSE(isShow("SoldierEmploy"));                   // they wait in the city
  // The second team is added to his soldiers by this call.
  ProduceTeam::getSoldiers(BARRACKS_CAVALRY);
  pass(0.5);
  EXPECT_EQ(SoldierOperate::getSoldierNum(SoldierType::RIDER), before + 2 * count);
  EXPECT_EQ(recruited(), counted + 2 * count);
}

TEST_F(Barracks, CountWhoJoinsMeanwhile) {
  enter(BARRACKS_CAVALRY);
  const int64_t held = SoldierOperate::getSoldierNum(SoldierType::RIDER);
  EXPECT_EQ(part("pnl_now")["lbl_num"].text(), std::to_string(held));
  // Changes the number behind the open dialog. The label has to follow without being opened again.
  SoldierOperate::setSoldierNum(SoldierType::RIDER, held + 7);
  pass(0.1);
  EXPECT_EQ(part("pnl_now")["lbl_num"].text(), std::to_string(held + 7));
}

TEST_F(Barracks, TakeHalfTheFoodInAnActivity) {
  // Food spent divided by soldiers ordered. The two orders compared may differ in size, so the
  // price of one man is what can be compared. The number has to be read before recruit(), which
  // uses up the order shown.
  const auto costOfOne = [this] {
    const int64_t before = getItemNum(FOOD);
    enter(BARRACKS_CAVALRY);
    const int64_t count = promised();
    recruit();
    DialogManager.closeAllDialog();
    return static_cast<double>(before - getItemNum(FOOD)) / static_cast<double>(count);
  };
  const double usual = costOfOne();
  // Set on the server as a whole, not for this player, and therefore turned off again at the end.
  // push(8) comes before the second order, so that the client reckons with the new price too.
  server::runAllActivities(true);
  push(8);
  EXPECT_NEAR(costOfOne(), usual / 2, 0.01);
  server::runAllActivities(false);
}

TEST_F(Barracks, KeepHisChoiceWhileHisResourcesChange) {
  enter(BARRACKS_CAVALRY);
  const std::string most = text("lbl_count");
  // Moves the slider to the left, away from the most he can take. The next check makes sure that
  // it did move, else the rest would prove nothing.
  drag("slider", {-150, 0});
  const std::string chosen = text("lbl_count");
  EXPECT_NE(chosen, most);
  // Three food pay for far less than he has chosen. The number must stay all the same; the lack is
  // told when he taps, and no request goes out.
  PropertyInfo::setResInfoByType(ResType::FOOD, 3);
  pass(0.1);
  EXPECT_EQ(text("lbl_count"), chosen);
  recruit();
  EXPECT_TRUE(says("粮草不足") && times("doSoldierBuy") == 0);
}

TEST_F(Barracks, RefuseWhenTheyAreFull) {
  enter(BARRACKS_ARCHER);
  EXPECT_EQ(part("soldier_employ_operate")["lbl_time"].text(), "耗时 00:10:00");
  recruit();
  // Turned away by the client itself: the server has never been asked.
  EXPECT_TRUE(says("当前兵力已满，扩建或升级兵营可增加兵力上限") && times("doSoldierBuy") == 0);
}

TEST_F(Barracks, TakeAsManyAsTheySay) {                    // the militia has room for more of the same
  constexpr int kLast = 70;
  // The server's count is raised to 70 below the limit without telling the client. The dialog
  // therefore still offers the full 65 minutes, and the limit is worked out here, outside of the
  // server's callback.
  asPlayer([most = SoldierOperate::getCampMaxSoldier(BARRACKS_MILITIA)](server::Player& player) {
    Json soldiers = player.data("getAllSoldiers");
    rows::put(soldiers, "stype", Json::map({{"stype", 20 + SoldierType::RIDER}, {"scount", most - kLast}}));
    player.setData("getAllSoldiers", soldiers);
  });
  enter(BARRACKS_MILITIA);
  EXPECT_EQ(part("soldier_employ_operate2")["lbl_time"].text(), "耗时 01:05:00");
  // The order goes out for more than there is room for. The answer cuts it to 70 men and to less
  // than ten minutes, and the client has to show these and not its own numbers.
  tapIn("soldier_employ_operate2", "btn");
  EXPECT_EQ(part(kWorking)["lbl_count"].text(), fmt::format("募兵数 {}", kLast)) << "the server knows how many find room";
  EXPECT_LT(ProduceTeam::getLeftTime("camp_11"), 600) << "and that they need less time";
  EXPECT_TRUE(says("营中只住得下70人"));
  tapIn("soldier_employ_operate2", "btn");
  EXPECT_TRUE(says("当前兵力已满")) << "those in training take room as well";
}

TEST_F(Barracks, SendNewSoldiersToHeroesWhoLackThem) {     // where he has ordered it
  constexpr int kHero = 2000306;
  // Puts two things in place at once: the order to fill up heroes, and a hero who is down to 10
  // soldiers. The check at the end asks for more than these 10.
  server.answer("lose", [](server::Player& player, const Json&) {
    player.set("getUserFuncInfo", "giveSoldiers", 1);
    player.change("heroes", "h_id", kHero, [](Json& hero) { hero.set("h_blood", 10); });
    return ok();
  });
  ask(session(), Request("lose"));
  Time::advance(1210);
  pass(3);
  ProduceTeam::getSoldiers(BARRACKS_FOOT);
  pass(0.5);
  EXPECT_GT(HeroOperate::getHeroByHid(kHero).soldiers(), 10);
}

TEST_F(Barracks, AreExtendedForGoldAndItems) {
  enter(BARRACKS_FOOT);
  const int level = SoldierOperate::getCampCaplv(BARRACKS_FOOT), idle = cells(kOther);
  const int64_t gold = getItemNum(GOLD), tokens = getItemNum(15001), room = SoldierOperate::getCampMaxSoldier(BARRACKS_FOOT);
  // Price and gain stand in the row of the next level, so the level is read before anything is
  // bought.
  const Json next = ConfigData::row("lv_gold_barr", level + 1);
  EXPECT_TRUE(says(fmt::format("扩建队列(容量+{})", next["g_add_max"].whole())));
  // The place to extend is the last row, so the list is moved down before the tap. It is taken by
  // position, as idle places share a name.
  part("list").as<ScrollView>()->jumpTo({0, 100});
  pass(0.1);
  tap(Widget(part("list").node()->inside().children().back())["btn"]);
  pass(0.1);
  tap("btn_buy");
  // The first dialog closes before he has confirmed; the gold is taken after btn_yes.
  EXPECT_FALSE(isShow("SoldierEmploy_buff"));
  tap("btn_yes");
  pass(0.3);
  EXPECT_EQ(getItemNum(GOLD), gold - next["need_gold"].whole());
  // Besides the room, the purchase brings one of item 15001.
  EXPECT_EQ(getItemNum(15001), tokens + 1);
  EXPECT_EQ(SoldierOperate::getCampMaxSoldier(BARRACKS_FOOT), room + next["g_add_max"].whole());
  EXPECT_EQ(cells(kOther), idle + 1);

  const int64_t silver = getItemNum(SILVER);
  const int before = SoldierOperate::getCampTsLv(BARRACKS_FOOT);
  tap("btn_time");
  pass(0.1);
  tap("btn_buy");
  tap("btn_yes");
  pass(0.3);
  EXPECT_TRUE(says("募兵时间提升"));
  EXPECT_LT(getItemNum(SILVER), silver);
  EXPECT_EQ(SoldierOperate::getCampTsLv(BARRACKS_FOOT), before + 1);
  // Now his level is too low. The dialog stays open and names the level needed, and the one
  // request counted is the purchase above.
  changing(InfoType::PLAYER).set("ulevel", 1);
  tap("btn_time");
  pass(0.1);
  tap("btn_buy");
  EXPECT_TRUE(isShow("SoldierEmploy_buff") && says("需要主公32级") && times("promoteBarrBuyTm") == 1);
}

TEST_F(Barracks, MoveTheSliderInStepsOfFiveMinutes) {
  const struct {
    double percent;
    int longest, minutes;
  } cases[] = {{100, 12, 10}, {100, 10, 10}, {99, 10, 5}, {0, 90, 5}, {5, 90, 5}, {50, 90, 45}, {100, 5, 5}, {100, 0, 5}};
  // Percent of the longest time, rounded down to full five minutes but never below five. 99
  // percent of 10 is 9.9 and gives 5; 5 percent of 90 is 4.5 and is lifted to 5; even a longest
  // time of 0 gives 5.
  for (const auto& [percent, longest, minutes] : cases) EXPECT_EQ(minutesAt(percent, longest), minutes) << percent << " of " << longest;
}

}  // namespace
