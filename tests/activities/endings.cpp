// What activities of the local game bring when they are over, and what moves their goals.
#include "server/endings.h"

#include "engine/time.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "server/activities.h"
#include "server/clock.h"
#include "server/commands/draws/treasures.h"
#include "server/deeds.h"
#include "server/game_time.h"
#include "server/mail.h"
#include "server/purse.h"
#include "server/states.h"
#include "tests/stage.h"

namespace {

using namespace server;
constexpr int64_t kDay = 86400;

// A new lord without a client. On day 0 he is at noon.
class Endings : public Stage {
 protected:
  // Goes to noon of the next day: from 20:00 that is 16 hours ahead. The days in these tests count
  // from there, so "day 5" is a noon too.
  void SetUp() override {
    Time::advance(static_cast<double>(Time::midnight(gameTime() + kDay) + kDay / 2 - gameTime()));
    first = gameTime();
    begin({});
  }
  // Makes the lord anew from what was kept of him, as when the game starts; an empty state gives a
  // new one. He gets his link to everybody before anything is worked off.
  void begin(const Json& kept) {
    player = std::make_unique<Player>(20000, "new", kept);
    player->everybody = &everybody;
    workOff(*player);
    followCalendar(*player);
  }
  // The state is taken before the clock jumps, and nothing is worked off on the way, so what ended
  // meanwhile has to be made up for in begin(). The day counts from the first one, not from now.
  void comeBack(int64_t day) {                             // the game was off meanwhile
    const Json kept = player->kept();
    Time::advance(static_cast<double>(first + day * kDay - gameTime()));
    begin(kept);
  }
  // Goes hour by hour and works off what is due after each, as in a game that stays on. A day that
  // has already been reached does nothing.
  void playOn(int64_t day) {
    while (gameTime() < first + day * kDay) {
      Time::advance(3600);
      workOff(*player);
    }
  }
  // Runs a command of the server directly, without the client. The name has to exist, since the
  // result of find() is used unchecked. In the replies el(1) is 1 when it was granted.
  Json ask(std::string_view command, const Json& arguments = Json::array()) { return (*Command::find(command))(*player, arguments); }
  // Joins the goods of the letters with this title, each followed by a space. Counting spaces
  // therefore counts letters, as long as the goods have none.
  std::string letters(std::string_view title) const {      // what they brought, the latest first
    std::string all;
    for (const Json& mail : mailsOf(*player))
      if (mail["title"].text() == title) all += mail["content2"].text() + " ";
    return all;
  }

  int64_t first = 0;
  // Stands before the player, who points to it: members are destroyed in reverse order, so he goes
  // first.
  Player everybody{0, "everybody"};
  std::unique_ptr<Player> player;
};

TEST_F(Endings, ReturnWhatWasLaidOutOnce) {
  const auto open = [this](int colony) { EXPECT_EQ(ask("startAct109", Json::array({colony})).el(1).whole(), 1); };
  give(*player, "10|5000");
  playOn(3);                                               // it runs from then for a week
  open(1), open(2);
  playOn(9);
  EXPECT_EQ(letters("屯田活动"), "");
  playOn(11);
  // Both colonies come back in one letter, 1000 gold; with a single one, further down, it is 500.
  EXPECT_EQ(letters("屯田活动"), "10|1000 ");
  EXPECT_EQ(std::ranges::count(letters("屯田所得"), '|'), 10);               // five days of both, though he has never harvested
  // Starting again after the end must not send the letter a second time.
  comeBack(12);
  EXPECT_EQ(letters("屯田活动"), "10|1000 ");

  comeBack(31);                                            // the next time, with the colonies closed again
  open(1);
  comeBack(50);                                            // and it ended while the game was off
  EXPECT_EQ(letters("屯田活动"), "10|500 ");
  playOn(52);
  EXPECT_EQ(letters("屯田活动"), "10|500 ");
}

TEST_F(Endings, SendWhatAPlaceHasEarnedAndNobodyClaimed) {
  constexpr int64_t kBuilders = 302;
  const auto info = [this] { return ask("getActRankInfo", Json::array({kBuilders})).el(2); };
  playOn(5);
  // Two kinds of service, but the ranking of builders counts the first alone: the value below is
  // 100, not 200.
  did(*player, Deed::Served, Service::Building, 100);      // more than anybody does in three days
  did(*player, Deed::Served, Service::CityWar, 100);
  EXPECT_EQ(info()["me_info"]["value"].whole(), 100);
  EXPECT_EQ(info()["me_info"]["history_rank"].whole(), 0);   // it is noon: places count from the evening on
  // The step to the next noon passes the evening, and from then on he has a place whose reward he
  // can claim, once.
  playOn(6);
  EXPECT_EQ(info()["me_info"]["history_rank"].whole(), 1);
  EXPECT_EQ(ask("getActRankReward", Json::array({kBuilders, 1})).el(1).whole(), 1);
  EXPECT_NE(ask("getActRankReward", Json::array({kBuilders, 1})).el(1).whole(), 1);
  // Exactly one letter brings what was left. It must hold the places he didn't claim, but not the
  // first, which he took by hand.
  comeBack(9);
  const std::string rest = letters("建设排行");
  EXPECT_EQ(std::ranges::count(rest, ' '), 1);
  EXPECT_EQ(rest.find("10|1000"), std::string::npos);      // the first step's, which he has had
  EXPECT_TRUE(rest.starts_with("100|129,16006|1,10|500,"));

  playOn(33);                                              // it begins anew, and knows nothing of him
  EXPECT_EQ(info()["me_info"]["value"].whole(), 0);
  EXPECT_EQ(info()["act_info"]["avalue"].text(), "0,0,0,0,0,0");
}

TEST_F(Endings, SendWhatATreasureHunterHasNotClaimed) {
  // Comes back on that day and finds thirty treasures at once, enough for a reward by rank.
  const auto hunt = [this](int64_t day) {
    comeBack(day);
    for (int treasure = 0; treasure < 30; ++treasure) findTreasure(*player);
  };
  hunt(19);
  comeBack(24);
  EXPECT_TRUE(letters("摸金校尉").starts_with("100|"));
  // The next round, this time claimed before it ends. So the letters after the end have to be the
  // same as before it.
  hunt(47);
  EXPECT_EQ(ask("gainAct170RankReward").el(1).whole(), 1);
  const std::string before = letters("摸金校尉");
  comeBack(52);
  EXPECT_EQ(letters("摸金校尉"), before);
}

TEST_F(Endings, SendTheStepsThatNobodyClaimed) {
  // Sets his level, and spends gold below, so that both activities owe him something when they
  // end.
  player->set("getPlayerInfo", "ulevel", 10);
  playOn(4);
  did(*player, Deed::Paid, GOLD, 1600);
  EXPECT_EQ(ask("getAct124Reward", Json::array({1})).el(1).whole(), 1);
  EXPECT_EQ(letters("七日狂欢"), "");
  // Both ends are made up for at one start, weeks later. The step he claimed himself is missing
  // from the letter.
  comeBack(30);                                            // both ended meanwhile, and he has been away for weeks
  EXPECT_EQ(letters("消费有礼"), "16002|2,14009|10,16003|2,11020|10 ");
  EXPECT_TRUE(letters("七日狂欢").starts_with("10|30,14009|3"));
  // Paid between two rounds, this counts for neither: there is still only the one letter.
  did(*player, Deed::Paid, GOLD, 20000);                   // too late, and before it begins anew
  comeBack(36);
  EXPECT_EQ(std::ranges::count(letters("消费有礼"), ' '), 1);
}

TEST_F(Endings, SendWhatEachDayHasEarned) {
  // Plays on to that day and pays in 100, so that the reward of the day is earned. It can be
  // claimed once a day, and again after the next payment on a new day.
  const auto charge = [this](int64_t day) { playOn(day), did(*player, Deed::Charged, 0, 100); };
  const auto claims = [this] { return ask("getAct123Reward", Json::array({1})).el(1).whole() == 1; };
  charge(17);
  EXPECT_TRUE(claims());
  EXPECT_FALSE(claims());
  charge(18);
  EXPECT_TRUE(claims());                                   // a new day
  charge(19);                                              // and what he forgets then
  comeBack(21);
  // What the letter has to bring is read from the world of the player, so the test follows the
  // table when its goods change.
  EXPECT_EQ(letters("每日返利"), player->world["ladders"]["123"].el(1).el(2).text() + " ");
}

TEST_F(Endings, MakeTheDrawsThatHeHasEarnedAndLeft) {
  give(*player, "10|5000");
  playOn(2);
  did(*player, Deed::Paid, IRON, 45000);                   // two turns of the wheel
  playOn(8);
  // Ten draws of his own here; the reward for them and the unused turns of the wheel come in
  // separate letters after the end.
  EXPECT_EQ(ask("doAct160", Json::array({10})).el(1).whole(), 1);
  comeBack(10);
  EXPECT_TRUE(letters("镔铁转盘").starts_with("4|"));
  EXPECT_EQ(letters("全民寻宝"), "16002|1 ");              // for ten draws in a day
  comeBack(43);
  did(*player, Deed::Paid, GOLD, 700);                     // three packets, of which he opens one
  EXPECT_EQ(ask("doAct606").el(1).whole(), 1);
  comeBack(58);
  // Takes the letter apart at the bar, which works because a single letter with a single item is
  // expected.
  const auto [item, count] = numbers<2>(letters("红包"), '|');
  EXPECT_EQ(item, GOLD);
  EXPECT_LE(count, 288 + 188) << "two, whichever they are";
}

TEST_F(Endings, DontComeForALordWhoTravels) {
  player->set("getPlayerInfo", "ulevel", 10);
  EXPECT_EQ(ask("getAct401Reward", Json::array({111})).el(1).whole(), 1);
  // Moves the local time zone, and with it his midnights, as if he had travelled. That must not
  // look like the end of an activity: no letter comes, and the reward he claimed stays claimed.
  // The zone is that of the whole process, so it is set back below; EXPECT doesn't leave the test,
  // so that point is reached.
  setenv("TZ", "IST-5:30", 1);
  tzset();
  comeBack(1);
  EXPECT_EQ(letters("七日狂欢"), "");
  EXPECT_NE(ask("getAct401Reward", Json::array({111})).el(1).whole(), 1);
  unsetenv("TZ");
  tzset();
}

TEST_F(Endings, RankTheLordsOfOtherAccountsAmongThem) {
  constexpr int64_t kBuilders = 302;
  Player other{20001, "new"};
  other.everybody = &everybody;
  for (Player* each : {player.get(), &other}) each->set("getPlayerInfo", "ustate", 1);
  // The ranking finds the other lords through everybody, which here names both. With 200 against
  // 100 the other one stands first, although the first lord is the one who asks.
  everybody.there = [&] { return std::vector<Player*>{player.get(), &other}; };
  playOn(5);
  did(*player, Deed::Served, Service::Building, 100);
  did(other, Deed::Served, Service::Building, 200);
  const Json rows = ask("getActRankInfo", Json::array({kBuilders})).el(2)["rank_info"];
  EXPECT_EQ(rows.el(1)["uid"].whole(), other.uid);
  EXPECT_EQ(rows.el(1)["value"].whole(), 200);
  EXPECT_EQ(rows.el(2)["uid"].whole(), player->uid);
}

TEST_F(Endings, MoveWithTheEndAndComeBeforeItWhereTheySaySo) {
  static std::string told;                                 // entries last as long as the program
  constexpr int64_t kEvent = 99901;
  // Runs 600 seconds before the end, while the entry below it runs at the end itself. Both write
  // down how long after the start they were called.
  static const Ending close{kEvent,
                            [](Player& whose, const Json& event) { told += fmt::format("close {} ", whose.now() - event["startts"].whole()); }, 600};
  static const Ending end{kEvent, [](Player& whose, const Json& event) { told += fmt::format("end {} ", whose.now() - event["startts"].whole()); }};
  const auto run = [&](int64_t start, int64_t seconds) {
    return runs(*player, Json::map({{"aid", kEvent}, {"startts", start}, {"endts", start + seconds}}));
  };
  // Only the first report of a run is new and gives true. The longer end in the third call moves
  // both entries: they come at 10800 - 600 = 10200 and at 10800, and not at 7200.
  EXPECT_TRUE(run(first, 7200));
  EXPECT_FALSE(run(first, 7200));
  EXPECT_FALSE(run(first, 10800));                         // longer than it was said
  playOn(1);
  EXPECT_FALSE(run(first, 10800));
  EXPECT_EQ(told, "close 10200 end 10800 ");
  told.clear();
  // Another start makes it a new run. Ended by hand at once, both entries are called 0 seconds
  // after the start, and must not come again when the time is really over.
  EXPECT_TRUE(run(first + kDay, 7200));
  endNow(*player, kEvent);                                 // somebody was quicker
  playOn(2);
  EXPECT_EQ(told, "close 0 end 0 ");
}

TEST_F(Endings, DeedsMoveTheGoalsOfWhatRuns) {
  // One case: the day on which the activity runs, the command that shows its goals, how to read
  // them from the reply, and the deeds as kind, object and times. The cases stand by rising day,
  // since the lord plays on from one to the next.
  struct Goal {
    int64_t day;
    const char* command;
    std::function<std::string(const Json& info)> progress;
    std::vector<std::array<int64_t, 3>> deeds;
    const char *before, *after;
  };
  const auto counts = [](const char* field) {
    return [field](const Json& info) {
      std::string all;
      for (const Json& row : info.el(2)) all += row[field].text() + " ";
      return all;
    };
  };
  const Goal goals[] = {
      {8,
       "getAct138Info",
       counts("do_count"),
       {{Deed::BeatLord, 29, 1},
        {Deed::BeatLord, 30, 1},
        {Deed::TookTown, 18, 1},
        {Deed::BeatTown, 17, 1},
        {Deed::BeatTown, 21, 1},
        {Deed::BeatBandits, 3, 2}},
       "0 0 0 0 0 ",
       "1 2 2 1 1 "},
      {14, "getAct114Info", [](const Json& info) { return info.el(2)["act_info"].el(2)["avalue"].text(); }, {{Deed::TookTown, 4, 3}}, "0|0", "3|0"},
      {21,
       "getAct126Info",
       [](const Json& info) { return fmt::format("{} {}", info.el(2)["cfg"].el(2)["dovalue"].whole(), info.el(2)["cfg"].el(3)["dovalue"].whole()); },
       {{Deed::TookTown, 4, 1}, {Deed::TookTown, 12, 1}},
       "0 0",
       "2 1"}};
  for (const Goal& goal : goals) {
    SCOPED_TRACE(goal.command);
    // A town taken too early: if it counted, the goals would not read as they do in "before".
    did(*player, Deed::TookTown, 12);                      // before its time
    playOn(goal.day);
    EXPECT_EQ(goal.progress(ask(goal.command)), goal.before);
    for (const auto& [deed, of, times] : goal.deeds) did(*player, static_cast<int>(deed), of, times);
    EXPECT_EQ(goal.progress(ask(goal.command)), goal.after);
  }
}

TEST_F(Endings, OnlyGoldSpentInItsTimeComesBack) {
  // Gives him the gold first, so that the payment can't fail for lack of it. The Spending has to
  // live until payGold() is through, as it says what the gold is for.
  const auto spend = [this](int64_t gold) {
    give(*player, fmt::format("10|{}", gold));
    const Spending spending{*player, "buyVipGift"};
    payGold(*player, gold);
  };
  const auto packs = [this] { return rows::find(ask("getAct182Info").el(2), "task", 8); };
  spend(700);
  playOn(9);
  // The 700 were spent before the activity began and don't count.
  EXPECT_EQ(packs()["cost"].whole(), 0);
  spend(1500);
  EXPECT_EQ(packs()["cost"].whole(), 1500);
  EXPECT_EQ(ask("gainAct182Reward", Json::array({8})).el(2).text(), "10|300");     // a fifth of it
  EXPECT_FALSE(isOver(*player, "gainAct182Reward"));
  // Spent after his last claim, so it is still owed: a fifth of 250 are the 50 in the letter. The
  // first 300 don't come twice.
  spend(250);
  playOn(15);
  EXPECT_EQ(letters("消费返利"), "10|50 ");
  EXPECT_TRUE(isOver(*player, "gainAct182Reward") && !isOver(*player, "getAct145Info"));
}

TEST_F(Endings, AnActivityLeavesTheListWithItsLastReward) {
  const auto isListed = [this](int64_t activity) { return static_cast<bool>(rows::find(ask("getAllActivity").el(2), "aid", activity)); };
  // Claims the steps from the first to the last, both included, and doesn't look at the replies:
  // what matters is whether the activity is still listed.
  const auto claim = [&](const char* command, int64_t from, int64_t to) {
    for (int64_t step = from; step <= to; ++step) ask(command, Json::array({step}));
  };
  Json buildings = player->world["buildings"];
  buildings.set(std::to_string(BuildingType::PALACE), 30);
  player->world.set("buildings", buildings);
  claim("getAct112Reward", 3, 29);
  EXPECT_TRUE(isListed(112));
  // Step 30 alone was left, so the activity goes with this very claim.
  claim("getAct112Reward", 30, 30);
  EXPECT_FALSE(isListed(112));                             // it would be there for ever

  comeBack(4);
  // Enough for the five steps, so that claiming them leaves nothing open. The new round on day 33
  // has to bring it back.
  did(*player, Deed::Paid, GOLD, 20000);
  claim("getAct124Reward", 1, 5);
  EXPECT_FALSE(isListed(124));
  comeBack(33);                                              // it begins anew
  EXPECT_TRUE(isListed(124));
}

TEST_F(Endings, FightsBringLanternsUpToTheMostOfADay) {
  constexpr int kLantern = 18004;
  // On day 0 lanterns aren't to be had yet, so even 500 fights bring none.
  did(*player, Deed::BeatBandits, 1, 500);
  EXPECT_EQ(held(*player, kLantern), 0);
  playOn(4);
  did(*player, Deed::BeatBandits, 1, 20);
  EXPECT_GT(held(*player, kLantern), 0);
  // Duels fill up the same 30 that the bandits began on that day; if each had its own limit, there
  // would be more.
  did(*player, Deed::WonDuel, 0, 500);
  EXPECT_EQ(held(*player, kLantern), 30);
}

}  // namespace
