// Armies on the map: how they are told, and what the local game does with them.
#include "game/heroes/marches.h"

#include "engine/time.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/march/path.h"
#include "game/player/hero_operate.h"
#include "game/player/lord.h"
#include "game/player/march_food.h"
#include "game/player/march_time.h"
#include "game/world/land.h"
#include "game/world/land_question.h"
#include "game/world/regions.h"
#include "server/changes.h"
#include "server/commands/battle/fights.h"
#include "server/commands/march/attacks.h"
#include "server/commands/world/lands.h"
#include "server/mail.h"
#include "server/purse.h"
#include "tests/stage.h"

namespace {

// Sends real requests to the local server and compares what it does with what the client
// foretells. say makes a request and hands back the reply, of finds the march of a hero in the
// list that the client keeps, and status reads whether he is away. Most tests send somebody, let
// the time of the way pass and ask again. Where the screen can't show something, a command made up
// for the test runs inside the server and reads its state. The last two tests use Stage directly,
// for reading rows and for the way itself.
class Marches : public Stage {
 protected:
  // nullptr means that he is at home. The pointer leads into the living list, so the tests call
  // this anew after each wait instead of keeping it.
  const March* of(int hero) const {
    for (const March& march : marches())
      if (std::ranges::count(march.heroes, hero)) return &march;
    return nullptr;
  }
  // Both outcomes end in the same reply: its first element is 1 when the server agreed and 0 when
  // it refused. The handlers write into a local variable, so the reply has to come within the 0.3
  // seconds that pass here.
  Reply say(const Request& request) {
    Reply answer;
    ask(session(), Request(request).refused([&](const Reply& reply) { answer = reply; }), [&](const Reply& reply) { answer = reply; });
    pass(0.3);
    return answer;
  }
  int status(int hero) const { return HeroOperate::getHeroByHid(hero).row["in_attack"].as<int>(); }
};

constexpr int kHero = 2000038, kOther = 25;                // of the beginner
constexpr Spot kHome{126, 70}, kCamp{122, 72};

TEST_F(Marches, GoFightAndComeHomeWithWhatTheyFound) {
  enterCity("beginner");
  const int64_t food = getItemNum(FOOD), silver = getItemNum(SILVER), soldiers = HeroOperate::getHeroByHid(kHero).soldiers();
  // Worked out by the client before anything is sent; the server's time and its price in food must
  // then agree with it.
  const MarchPath path = marchPath(kHome, kCamp, LandType::BANDITS);
  EXPECT_EQ(say(Request("doAtkCastle", kCamp.castleId(), "25,25,25", 1, LandType::BANDITS)).el(1).whole(), 0);   // nobody fights thrice
  const Reply sent = say(Request("doAtkCastle", kCamp.castleId(), "2000038,25", 1, LandType::BANDITS));
  ASSERT_EQ(sent.el(1).whole(), 1) << sent.write();
  // The food is for the soldiers of both heroes. The number of the first was read before the
  // march, as the fight will lower it.
  const int64_t all = soldiers + HeroOperate::getHeroByHid(kOther).soldiers();
  EXPECT_EQ(sent.el(3).whole(), marchFood(path.seconds, all));
  ASSERT_TRUE(of(kHero));
  EXPECT_EQ(of(kHero)->phase, March::Out);
  EXPECT_EQ(of(kHero)->until - getSvcTime(), path.seconds);
  EXPECT_EQ(status(kOther), 1);
  EXPECT_EQ(say(Request("doAtkCastle", kCamp.castleId(), "25", 1, LandType::BANDITS)).el(1).whole(), 0);   // he is on his way

  pass(static_cast<double>(path.seconds) + 1);
  ASSERT_TRUE(of(kHero));
  EXPECT_EQ(of(kHero)->phase, March::Back);
  EXPECT_LT(HeroOperate::getHeroByHid(kHero).soldiers(), soldiers);
  // Together with the wait above this makes exactly twice the way; the short waits inside say
  // carry it past the arrival.
  pass(static_cast<double>(path.seconds) - 1);
  EXPECT_FALSE(of(kHero));
  EXPECT_TRUE(says("武将已回城"));
  EXPECT_EQ(status(kHero), 0);
  EXPECT_GT(getItemNum(SILVER), silver);
  EXPECT_LT(getItemNum(FOOD), food);
}

TEST_F(Marches, MeetFewerBanditsUnderHisFlag) {
  enterCity("beginner");
  int64_t foretold = 0, came = 0;
  // Runs within the server, where the defenders can be read before the fight. The item is given
  // first, so the foretold number is shown not to include its effect.
  server.answer("test", [&](server::Player& player, const Json&) {
    server::give(player, "47|1");
    foretold = server::defendersOf(player, Land{server::Realm{player}.at(kCamp)}).heroes.el(1)["h_blood"].whole();
    return ok();
  });
  server.answer("test2", [&](server::Player& player, const Json&) {
    // nextFight is the number still to be used, so one less is the fight just over.
    came = server::foughtBefore(player, server::nextFight(player) - 1)["hero_info"]["def_hero"].el(1)["h_blood_before"].whole();
    return ok();
  });
  say(Request("test"));
  ASSERT_EQ(say(Request("doAtkCastle", kCamp.castleId(), "2000038,25", 1, LandType::BANDITS)).el(1).whole(), 1);
  // They fight on arrival, so the record can't be read before until has passed.
  pass(static_cast<double>(of(kHero)->until - getSvcTime()) + 1);
  say(Request("test2"));
  // One fifth fewer, rounded to whole soldiers: 1000 foretold would be 800 met.
  EXPECT_EQ(came, std::llround(0.8 * static_cast<double>(foretold)));
}

TEST_F(Marches, TellWhenNobodyWasThere) {
  enterCity("beginner");
  ASSERT_EQ(say(Request("doAtkCastle", kCamp.castleId(), "25", 1, LandType::BANDITS)).el(1).whole(), 1);
  std::string title;
  // Used twice: before the arrival it empties the camp, afterwards it reads the newest mail. The
  // second change of the land alters nothing.
  server.answer("test", [&](server::Player& player, const Json&) {
    server::changeLand(player, kCamp, Json::map({{"land_type", LandType::NOTHING}}));    // somebody else has beaten them
    title = server::mailsOf(player).el(1)["title"].text();
    return ok();
  });
  say(Request("test"));
  // Makes sure that no older mail has this title, or the later check would prove nothing.
  EXPECT_NE(title, "目标已消失");
  pass(static_cast<double>(of(kOther)->until - getSvcTime()) + 1);
  say(Request("test"));
  EXPECT_EQ(title, "目标已消失");
}

TEST_F(Marches, AreMadeUpForWhenHeComesBack) {
  enterCity("beginner");
  const int64_t food = getItemNum(FOOD);
  constexpr Spot kFarm{128, 73};
  const Reply sent = say(Request("doAtkCastle", kFarm.castleId(), "2000038"));
  ASSERT_EQ(sent.el(1).whole(), 1) << sent.write();
  ASSERT_EQ(say(Request("doAtkCastle", kCamp.castleId(), "25", 1, LandType::BANDITS)).el(1).whole(), 1);
  pass(60);
  ASSERT_TRUE(of(kHero));
  EXPECT_EQ(of(kHero)->kind, MarchKind::Gather);
  EXPECT_EQ(say(Request("getResLandDetail", kFarm.castleId())).el(2)["h_id"].whole(), kHero);
  // The clock jumps while both are away, and entering again must settle everything due in those 12
  // hours: the end of the gathering, the ways home and the food.
  Time::advance(12 * 3600);
  enterCity("beginner");
  EXPECT_TRUE(marches().empty());
  EXPECT_EQ(status(kHero), 0);
  EXPECT_GT(getItemNum(FOOD), food);
}

TEST_F(Marches, APlaceStaysOnTheMapWhileSomebodyGathersThere) {
  constexpr Spot kField{254, 261};                         // beside the castle, and not by the rule of the land
  enterCity("war");
  // Asks the server for this one field, so the answer is what it keeps and not what the map has
  // drawn.
  const auto standing = [this] { return say(Request("getLocalMapByPos", "254|261")).el(2).el(1); };
  const Json before = standing();
  ASSERT_EQ(say(Request("doAtkCastle", kField.castleId(), "2000201")).el(1).whole(), 1);
  pass(60);
  EXPECT_EQ(standing()["is_battle"], Json(2));              // he is there
  for (const char* const same : {"land_type", "land_lv"}) EXPECT_EQ(standing()[same], before[same]);
}

TEST_F(Marches, OneOfHisHeroesGathersAtAPlace) {
  enterCity("beginner");
  constexpr Spot kFarm{128, 73};
  // Both may set out, since the server decides at the place. Whoever is sent first arrives first
  // and gathers; the second finds it taken and turns back.
  for (const int hero : {kHero, kOther}) ASSERT_EQ(say(Request("doAtkCastle", kFarm.castleId(), std::to_string(hero))).el(1).whole(), 1);
  pass(60);
  ASSERT_TRUE(of(kHero) && of(kOther));
  EXPECT_EQ(of(kHero)->kind, MarchKind::Gather);
  EXPECT_EQ(of(kOther)->phase, March::Back);
}

TEST_F(Marches, CanBeHurriedAndCalledBack) {
  enterCity("rich");
  constexpr int kFar = 2000305, kGatherer = 1000201;
  const auto left = [&](int hero) { return of(hero)->until - getSvcTime(); };
  const int64_t before = left(kFar), gold = getItemNum(GOLD);
  EXPECT_EQ(say(hurry(*of(kFar), 3)).el(3).whole(), 40);
  // The hurry cuts what is left by half: 600 seconds would become 300. Two seconds are allowed for
  // rounding and for the time that say lets pass.
  EXPECT_NEAR(static_cast<double>(left(kFar)), static_cast<double>(before) / 2, 2);
  EXPECT_EQ(say(recall(*of(kFar), 5)).el(1).whole(), 1);   // a free one
  EXPECT_EQ(of(kFar)->phase, March::Back);
  EXPECT_LT(left(kFar), 10);                               // he has hardly gone
  // A gatherer is called back by the number of his visit, not by a march.
  EXPECT_EQ(say(Request("callResBack", of(kGatherer)->row["wrid"])).el(1).whole(), 1);
  EXPECT_EQ(of(kGatherer)->phase, March::Back);
  // Just the hurry was paid for; both calls back have cost nothing.
  EXPECT_EQ(getItemNum(GOLD), gold - 40);
}

TEST_F(Marches, HelpAFriend) {
  enterCity("rich");
  constexpr int kGuard = 2000306, kFriend = 1241262, kEnemy = 1239271;
  EXPECT_EQ(say(Request("heroHelpDefend", kEnemy, "2000306", 1)).el(1).whole(), 0);
  ASSERT_EQ(say(Request("heroHelpDefend", kFriend, "2000306", 1)).el(1).whole(), 1);
  EXPECT_EQ(of(kGuard)->kind, MarchKind::Help);
  // This one ends the way almost at once, so 2 seconds are enough to find him on guard.
  ASSERT_EQ(say(hurry(*of(kGuard), 4)).el(1).whole(), 1);
  pass(2);
  // On arrival the kind changes from Help to Guard, and the friend's castle lists him from then
  // on.
  EXPECT_EQ(of(kGuard)->kind, MarchKind::Guard);
  EXPECT_EQ(say(Request("getCastleHelpDefendHeroInfo", kFriend)).el(2).size(), 1);
  ASSERT_EQ(say(Request("backHeroHelp", kGuard)).el(1).whole(), 1);
  EXPECT_EQ(of(kGuard)->phase, March::Back);
}

TEST_F(Stage, RowsOfTheServerBecomeMarches) {
  enterCity();
  const int64_t home = Uinfo::getCastleId().whole();
  // Each row is read alone. The list gives the kind; finished or stu, where there is one, gives
  // the phase, and the phase chooses the time that counts: a battle on its way out ends at
  // ts_battle, on its way home at ts_end. Heroes may come as a text with commas, as a number, or
  // under another field. An empty leg means that nothing is drawn on the map.
  const struct {
    const char *list, *row;
    MarchKind kind;
    March::Phase phase;
    int64_t until;
    const char* leg;                                       // from, to, start, end, where it turns
  } kRows[] = {
      {"battle", R"({"bid": 7, "aim_pos": 1250250, "hero_ids": "11,12", "ts_start": 100, "ts_battle": 200, "ts_end": 300})", MarchKind::Attack,
       March::Out, 200, "HOME 1250250 100 200"},
      {"battle", R"({"bid": 7, "finished": 1, "aim_pos": 1250250, "hero_ids": "11", "ts_start": 100, "ts_battle": 200, "ts_end": 300})",
       MarchKind::Attack, March::Back, 300, "1250250 HOME 200 300"},
      {"battle", R"({"bid": 7, "finished": 2, "aim_pos": 1250250, "hero_ids": 11, "ts_end": 300})", MarchKind::Attack, March::There, 300, ""},
      {"go_help_defend", R"({"whid": 7, "aim_castle_id": 1250250, "ori_castle_id": 1240240, "hid": "11", "ts_start": 100, "ts_end": 200})",
       MarchKind::Help, March::Out, 200, "1240240 1250250 100 200"},
      {"in_help_defend", R"({"fhid": 11, "castle_id": 1250250, "arrive_ts": 100, "endts": 200})", MarchKind::Guard, March::There, 200, ""},
      {"wild_res", R"({"h_id": 11, "wrid": 7, "ts_start": 100, "ts_end": 200})", MarchKind::Gather, March::There, 200, ""},
      {"group", R"({"hid": "11", "aim_pos": 1250250, "s_ts": 100, "r_ts": 200, "create_ts": 50, "end_ts": 300,
       "march_point": "1240240,1245245,1250250"})",
       MarchKind::StateWar, March::Mustering, 300, "HOME 1250250 100 200 over 1245245"},
      {"group_player", R"({"hid": "11", "aim_pos": 1250250, "stu": 1, "end_ts": 300, "team_end_ts": 400})", MarchKind::CityWar, March::Out, 400, ""},
      {"center", R"({"h_id": 11, "meet_ts": 200})", MarchKind::Capital, March::There, 200, ""},
  };
  for (const auto& [list, row, kind, phase, until, leg] : kRows) {
    SCOPED_TRACE(row);
    const std::vector<March> all = readMarches(Json::map({{list, Json::array({Json::parse(row)})}}));
    ASSERT_EQ(all.size(), 1u);
    EXPECT_EQ(all[0].heroes[0], 11);
    EXPECT_EQ(all[0].kind, kind);
    EXPECT_EQ(all[0].phase, phase);
    EXPECT_EQ(all[0].until, until);
    // A battle doesn't say where it began, so his own castle is taken; it is written HOME because
    // its number belongs to the account.
    const auto named = [home](Spot spot) { return spot.castleId() == home ? "HOME" : std::to_string(spot.castleId()); };
    const auto& found = all[0].leg;
    std::string told = found ? fmt::format("{} {} {} {}", named(found->from), named(found->to), found->start, found->end) : "";
    // Two points are a straight way. A third in march_point makes a turn, so
    // 1240240,1245245,1250250 turns at 1245245.
    if (found && found->points.size() > 2) told += " over " + named(found->points[1]);
    EXPECT_EQ(told, leg);
  }
}

TEST_F(Stage, TheWayIsForetold) {
  enterCity();
  // The first region reaches 5 fields around 230, from 225 to 235, and belongs to another state;
  // the second is his own.
  keepRegions(readLands(Json::parse(R"([{"land_type": 1101, "pos_x": 230, "pos_y": 230, "range": 5, "state": 2},
                                       {"land_type": 1201, "pos_x": 250, "pos_y": 250, "range": 5, "state": 1}])")));
  // From 220 to 240 there are 5 fields, then 10 foreign ones, then 5 again. Starting at 226 leaves
  // 9 foreign ones. On his own ground the run isn't marked, and a way to the same place has no
  // runs.
  const struct {
    Spot from, to;
    std::vector<int> runs;                                 // below 0: on foreign ground
  } kWays[] = {
      {{100, 100}, {100, 100}, {}},      {{100, 100}, {103, 100}, {3}},  {{220, 230}, {240, 230}, {5, -10, 5}},
      {{226, 230}, {240, 230}, {-9, 5}}, {{245, 250}, {255, 250}, {10}},
  };
  for (const auto& [from, to, runs] : kWays) {
    const MarchPath path = marchPath(from, to, LandType::TOWN);
    std::vector<int> found;
    for (const MarchPath::Run& run : path.runs) found.push_back(run.isForeign ? -run.fields : run.fields);
    EXPECT_EQ(found, runs);
    // Part of a second counts as a whole one. The tiny amount taken off keeps a result such as
    // 7.0000000001, which is 7 but for rounding, from becoming 8.
    EXPECT_EQ(path.seconds, std::ceil(path.fields / battle_getAtkMoveSpeed(LandType::TOWN) - 1e-9));
  }
  EXPECT_EQ(marchFood(24, 101), 131);
}

}  // namespace
