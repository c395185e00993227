// What a lord is told of the time when he was away.
#include "server/commands/tasks/night.h"

#include "engine/time.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "server/clock.h"
#include "server/commands/buildings/office.h"
#include "server/commands/city/production.h"
#include "server/commands/march/reports.h"
#include "server/commands/tasks/welcome.h"
#include "server/language.h"
#include "server/mail.h"
#include "server/today.h"
#include "tests/stage.h"

namespace {

using namespace server;

class Night : public Stage {
 protected:
  Night() {
    player.everybody = &everybody;
    player.set("getPlayerInfo", "ustate", 1);
    player.line = [](int, std::string_view) {};
    attackedBy("江上客", true);                              // he has seen that himself
    Time::advance(60);
    countPlayed(player);
    player.line = nullptr;
    Time::advance(3600);
  }
  void attackedBy(const char* name, bool won) {
    const Json enemy = Json::map({{"uid", 2001}, {"uname", name}, {"ustate", 3}}), own = Json::map({{"uid", player.uid}});
    sendReport(player, {partyOf(enemy), partyOf(own), 1, won, BATTLE_TYPE::CITY_WAR});
  }
  std::string letter(int64_t day = 2) {
    Time::advance(36000);
    countPlayed(player);
    welcome(player, "day", day);
    Time::advance(10);
    workOff(player);
    return Language().speak(mailsOf(player).el(1)["content"].text());
  }

  Player everybody{0, "everybody"}, player{20000, "new"};
};

TEST_F(Night, IsToldAsItWas) {
  attackedBy("长乐王", false);
  attackedBy("听雨", true);
  tellOfCity(player, "官府升至#5Lv.3#");
  tellOfCity(player, "官府升至#5Lv.4#");
  tellOfCity(player, "铁匠铺升至#5Lv.2#");
  produce(player, ProduceType::TECH, 600, Json::map());
  produce(player, ProduceType::SOLIDER_FOOT, 86400, Json::map());   // not ready yet
  const std::string told = letter();
  for (const char* part :
       {"听雨攻破了城门", "长乐王来攻城，被守军打了回去", "\n官府升至#5Lv.4#\n铁匠铺升至#5Lv.2#\n", "太学院的研究有了结果", "——小婵"})
    EXPECT_TRUE(told.find(part) != told.npos) << part << "\n" << told;
  for (const char* part : {"江上客", "治安", "新兵", "{1}", "Lv.3"}) EXPECT_EQ(told.find(part), told.npos) << part << "\n" << told;
}

TEST_F(Night, MayHaveBeenQuiet) {
  const std::string told = letter();
  EXPECT_TRUE(told.find("治安变好了") != told.npos) << told;
  EXPECT_EQ(told.find("城门。"), told.npos) << told;
  EXPECT_EQ(mailsOf(player).el(1)["content2"].text(), "10|50,13001|3,14009|3");
}

TEST_F(Night, IsFollowedByADayThatOpensSomething) {
  constexpr double kEvening = 50400;
  const std::pair<int, const char*> kOpens[] = {{2, "大转盘"}, {3, "流寇今天搬家"}, {4, "今天出去采集"}};
  for (const auto& [day, what] : kOpens) {
    const std::string told = letter(day);
    EXPECT_TRUE(told.find(what) != told.npos) << told;
    Time::advance(kEvening);
  }
}

TEST_F(Night, IsOverAtDawnWheneverTheDayBegan) {
  const auto isToldAt = [this](int hour) {                 // he comes then, stays for a minute and takes the gift of the day
    Time::advance(static_cast<double>(nextHour(player.now(), hour) - player.now()));
    const int64_t letters = mailsOf(player).size();
    countPlayed(player);
    player.line = [](int, std::string_view) {};
    for (const char* command : {"doAct150Reward", "gainAct150Reward"}) (*Command::find(command))(player, Json::array());
    Time::advance(60);
    workOff(player);
    countPlayed(player);
    player.line = nullptr;
    return mailsOf(player).size() > letters;
  };
  EXPECT_TRUE(isToldAt(22));                               // he has been away since the day before
  EXPECT_FALSE(isToldAt(1));
  EXPECT_TRUE(isToldAt(20)) << "the same day";
  EXPECT_FALSE(isToldAt(23));
}

}  // namespace
