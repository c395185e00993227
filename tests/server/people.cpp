// The made-up players, and the mails that come from them and from others.
#include "server/people.h"

#include <set>

#include "engine/time.h"
#include "game/config/config_data.h"
#include "game/config/mail_types.h"
#include "game/config/spot.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/net/pushes.h"
#include "server/clock.h"
#include "server/commands/march/raids.h"
#include "server/game_time.h"
#include "server/heroes.h"
#include "server/mail.h"
#include "tests/stage.h"

namespace {

using namespace server;

struct PeopleTest : Stage {
  Reply as(const std::function<Json(Player&)>& act) {      // what a command of his would answer
    Reply answer;
    server.answer("test", [act](Player& player, const Json&) { return act(player); });
    ask(session(), Request("test"), [&](const Reply& reply) { answer = reply; });
    pass(0.1);
    return answer;
  }
};

}  // namespace

TEST_F(PeopleTest, LiveFightAndTalk) {
  as([](Player& player) {
    std::vector<Spot> castles{Spot::of(player.data("getPlayerInfo")["castle_id"])};
    EXPECT_EQ(people(player).size(), 40);
    for (const Json& each : people(player)) {
      SCOPED_TRACE(each["uname"].text());
      const Spot castle = Spot::of(each["castle_id"]);
      EXPECT_TRUE(castle.x > 0 && castle.x <= 500 && castle.y > 0 && castle.y <= 500);
      for (const Spot& other : castles) EXPECT_GT(castle.ringTo(other), 3);
      castles.push_back(castle);
      EXPECT_GT(heroesOf(each).size(), 1);
      EXPECT_GT(heroesOf(each).el(1)["h_blood"].whole(), 0);
      for (const char* occasion : {"says", "answers", "replies"}) EXPECT_NE(words(player, each, occasion), "");
    }
    return ok();
  });
}

TEST_F(PeopleTest, KnowAQuestionFromARemark) {
  for (const char* const text : {"太学院在哪里", "有人吗", "Where is the academy", "Anybody here?"}) EXPECT_TRUE(isQuestion(text)) << text;
  for (const char* const text : {"我升级了！", "Hello", "I won"}) EXPECT_FALSE(isQuestion(text)) << text;
}

TEST_F(PeopleTest, DontRepeatEachOther) {
  Player everybody{0, "everybody"}, player{20000, "new"};
  player.everybody = &everybody;
  player.set("getPlayerInfo", "ustate", 1);
  player.line = [](int, std::string_view) {};
  std::set<std::string> said;
  player.everybody->there = [&] { return std::vector{&player}; };
  (*Command::find("chat"))(player, Json::array({1}));
  for (int hour = 0; hour < 5; ++hour) {
    Time::advance(3600);
    workOff(player);
    for (const Json& message : everybody.world["said"])
      if (message["ts"].whole() > gameTime() - 3600 && !message["mtype"].flag() && message["uid"].flag())
        EXPECT_TRUE(said.insert(message["msg"].text()).second) << message["msg"].text();
  }
  EXPECT_GT(said.size(), 30u);
}

TEST_F(PeopleTest, ComeFromAroundWhereNobodyLivesBesideHim) {
  as([](Player& player) {
    constexpr int kAreas = 5, kSide = 100;
    for (int area = 0; area < kAreas * kAreas; ++area) {
      player.set("getPlayerInfo", "castle_id", Spot{area / kAreas * kSide + 50, area % kAreas * kSide + 50}.castleId());
      EXPECT_TRUE(enemyOf(player)) << "nobody ever attacks him in area " << area;
    }
    const int64_t friendly = enemyOf(player)["uid"].whole();
    player.world.set("friends", Json::array({friendly}));
    EXPECT_NE(enemyOf(player)["uid"].whole(), friendly);
    return ok();
  });
}

TEST_F(PeopleTest, AreRankedWithThePlayer) {
  const Reply first = as([](Player& player) { return ranking(player, 1); });
  EXPECT_EQ(first.el(2)["rank"], Json(2));
  EXPECT_EQ(first.el(3).size(), 10);
  EXPECT_EQ(first.el(3).el(2)["uid"], Json(1001));
  EXPECT_EQ(first.el(5), Json(41));
  const Reply last = as([](Player& player) {
    changePerson(player, 2040, [](Json& risen) { risen.set("upower", 9'000'000); });
    return ranking(player, 5);
  });
  EXPECT_EQ(last.el(3).size(), 1);
  logIn("beginner");                                       // for whom the same has happened
  EXPECT_EQ(as([](Player& player) { return ranking(player, 1); }).el(3).el(1)["uid"], Json(2040));
}

TEST_F(PeopleTest, WriteMails) {
  std::string told;
  session().on(EventName::NEW_MAIL, [&](const Json& mail) { told = mail.text(); });
  const Reply box = as([](Player& player) {
    sendLetter(player, person(player, 2003), "明日辰时？");
    sendMail(player, Json::map({{"mtype", MailType::SYSTEM}, {"title", "贺礼"}, {"content", "笑纳。"}, {"content2", "16001|1"}}));
    return player.world["getMailsInfoInit2"];
  });
  const Json gift = box.el(2).el(1), letter = box.el(2).el(2);
  EXPECT_EQ(Json::parse(told), gift);
  EXPECT_EQ(std::pair(gift["ts"], gift["date"].text().size()), std::pair(Json(1'700'000'000), size_t{19}));
  EXPECT_GT(gift["mid"].whole(), letter["mid"].whole());
  EXPECT_EQ(Json::parse(letter["content"].text())["uinfo"]["uname"], Json("听雨"));
  EXPECT_EQ(std::pair(box.el(3)["1"], box.el(3)["4"]), std::pair(Json(3), Json(2)));
}
