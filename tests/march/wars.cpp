// Wars of many armies, and attacks on the player's castle, as the local game plays them.
#include "engine/time.h"
#include "game/config/ids.h"
#include "game/config/mail_types.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/heroes/marches.h"
#include "game/items/items.h"
#include "game/march/path.h"
#include "game/march/target_panel.h"
#include "game/player/hero_operate.h"
#include "game/player/lord.h"
#include "game/player/march_food.h"
#include "game/player/records.h"
#include "game/world/land.h"
#include "server/changes.h"
#include "server/commands/world/lands.h"
#include "server/mail.h"
#include "server/people.h"
#include "tests/stage.h"

namespace {

class Wars : public Stage {
 protected:
  Wars() { enterCity(); }
  Reply say(const Request& request) {
    Reply answer;
    ask(session(), Request(request).refused([&](const Reply& reply) { answer = reply; }), [&](const Reply& reply) { answer = reply; });
    pass(0.3);
    return answer;
  }
  Json landAt(int64_t castleId) {
    Json found;
    server.answer("test", [&](server::Player& player, const Json&) { return found = server::Realm{player}.at(Spot::of(castleId)), ok(); });
    say(Request("test"));
    return found;
  }
  const March* of(int hero) const {
    for (const March& march : marches())
      if (std::ranges::count(march.heroes, hero)) return &march;
    return nullptr;
  }
};
constexpr int kHero = 2000304;

TEST_F(Wars, StatesFightForTowns) {
  const Json war = say(Request("getAllCenterGroups")).el(2).el(1);
  ASSERT_EQ(war["land_type"].whole(), landAt(war["aim_pos"].whole())["land_type"].whole());
  EXPECT_EQ(war["aim_state"].whole(), landAt(war["aim_pos"].whole())["state"].whole());
  asPlayer([&war](server::Player& player) {                // whom he surely beats
    for (const Json& who : server::people(player))
      if (who["ustate"] == war["aim_state"]) server::changePerson(player, who["uid"].whole(), [](Json& weak) { weak.set("upower", 5000); });
  });
  const auto attackers = [&] { return say(Request("getGroupInfoDetailByPos", war["aim_pos"])).el(2).el(1)["atk_blood"].whole(); };
  const int64_t before = attackers();
  ASSERT_EQ(say(Request("addToGroup", war["gtid"], "2000304,2000306")).el(1).whole(), 1);
  EXPECT_EQ(of(kHero)->kind, MarchKind::StateWar);
  EXPECT_FALSE(hasArrived(kHero));
  EXPECT_GT(attackers(), before);                          // who is on his way counts already
  passLong(200);
  EXPECT_TRUE(hasArrived(kHero));
  const Json sides = say(Request("getGroupInfoDetailByPos", war["aim_pos"])).el(2).el(1);
  EXPECT_GT(sides["atk_blood"].whole(), 0);
  EXPECT_GT(sides["def_blood"].whole(), 0);
  const int asked = times("getCenterAreaMap");
  Time::advance(1601);
  pass(1);
  EXPECT_EQ(times("getCenterAreaMap"), asked + 1);         // whose ground is it now?
  EXPECT_EQ(of(kHero)->phase, March::Back);
  const Json town = landAt(war["aim_pos"].whole());
  EXPECT_EQ(town["state"].whole(), Uinfo::getUState());
  EXPECT_EQ(town["is_defeat"].whole(), 1);                 // it burns for a while
  Time::advance(1801);
  pass(1);
  EXPECT_EQ(landAt(war["aim_pos"].whole())["is_defeat"].whole(), 0);
}

TEST_F(Wars, CountForWhoeverHasAnArmyThere) {
  const Json war = say(Request("getAllCenterGroups")).el(2).el(1);
  const auto served = [this] { return say(Request("getStateRankInfo")).el(4).whole(); };
  const int64_t before = served();
  ASSERT_EQ(say(Request("addToGroup", war["gtid"], "2000304")).el(1).whole(), 1);
  ASSERT_EQ(say(Request("leaveGroupHeros", war["gtid"], of(kHero)->row["teamid"])).el(1).whole(), 1);
  for (const char* const heroes : {"2000306", "2000307"}) ASSERT_EQ(say(Request("addToGroup", war["gtid"], heroes)).el(1).whole(), 1);
  EXPECT_EQ(served(), before) << "they may still be called back";
  passLong(static_cast<double>(war["end_ts"].whole() - getSvcTime()) + 1);
  EXPECT_EQ(served(), before + 1);
}

TEST_F(Wars, AFallenCastleIsBuiltElsewhere) {
  constexpr int64_t kNeighbour = 1261264, kLord = 2007;
  asPlayer([](server::Player& player) { server::changePerson(player, kLord, [](Json& weak) { weak.set("upower", 60000); }); });
  const Reply begun = say(Request("createAtkUserGroup", kNeighbour, "2000304,2000306", 3));
  ASSERT_EQ(begun.el(1).whole(), 1) << begun.write();
  EXPECT_EQ(begun.el(4).text(), "11021|1");                // for five stamina: a king saves fifteen of twenty
  EXPECT_EQ(of(kHero)->kind, MarchKind::CityWar);
  EXPECT_EQ(say(Request("leaveGroupHeros", of(kHero)->row["gtid"], of(kHero)->row["teamid"])).el(1).whole(), 2);
  const auto begunToday = [this] { return say(Request("getChiefAtkUserGroupTiliCostInfo")).el(2)["use_count"].whole(); };
  EXPECT_EQ(begunToday(), 1);
  passLong(700);
  EXPECT_FALSE(landAt(kNeighbour)["land_type"].whole() == LandType::CASTLE);
  EXPECT_FALSE(of(kHero));
  Time::advance(86400);
  EXPECT_EQ(begunToday(), 0);
}

TEST_F(Wars, WhoComesTooLateIsTold) {
  const Reply begun = say(Request("createAtkUserGroup", 1261264, "2000304", 1));
  ASSERT_EQ(begun.el(1).whole(), 1) << begun.write();
  pass(5);
  ASSERT_EQ(say(Request("addToGroup", begun.el(2), "2000306")).el(1).whole(), 1);
  const int64_t left = of(kHero)->until - getSvcTime();
  std::string title;
  server.answer("test", [&title](server::Player& player, const Json&) { return title = server::mailsOf(player).el(1)["title"].text(), ok(); });
  pass(static_cast<double>(left) + 2);
  say(Request("test"));
  EXPECT_EQ(of(2000306)->phase, March::Back);
  EXPECT_EQ(title, "战斗已经结束");
}

TEST_F(Wars, WhoDeclaresSomeToWhichNobodyComesIsToldOnceAnHour) {
  const auto letters = [this] {
    const Json all = say(Request("getMailsInfoByPage2", 1, MailDisplayType::SYSTEM)).el(2);
    return std::ranges::count(all, Json("无人出兵"), [](const Json& mail) { return mail["title"]; });
  };
  for (const int64_t town : {1230230, 1210250}) ASSERT_EQ(say(Request("createAtkGroup", town)).el(1).whole(), 1);
  Time::advance(1200);
  pass(1);
  EXPECT_EQ(letters(), 1);
  Time::advance(3600);
  ASSERT_EQ(say(Request("createAtkGroup", 1210250)).el(1).whole(), 1);
  Time::advance(1200);
  pass(1);
  EXPECT_EQ(letters(), 2);
}

TEST_F(Wars, FieldsOfTheCentreAreWon) {
  constexpr int kCastle = 1126070;
  EXPECT_EQ(say(Request("createAreaBattle", kCastle)).el(1).whole(), 0);     // nothing else is
  logIn("season");
  enterCity();
  const struct {
    int64_t field;
    const char* heroes;
    int type;
  } kFields[] = {{1257264, "2000304", LandType::OPEN},
                 {1262260, "2000306", LandType::FARMLAND},           // what stands there stays
                 {1254264, "2000304", LandType::OPEN}};
  EXPECT_EQ(say(Request("createAreaBattle", kFields[0].field)).el(2).text(), "对方处于保护中");
  server.answer("test", [&](server::Player& player, const Json&) {
    server::changeLand(player, Spot::of(kFields[0].field), Json::map({{"land_type", LandType::OPEN}, {"state_owner", 2}}));
    return ok();
  });
  say(Request("test"));
  for (const auto& [field, heroes, type] : kFields) {
    const Reply begun = say(Request("createAreaBattle", field));
    ASSERT_EQ(begun.el(1).whole(), 1) << begun.write();
    EXPECT_EQ(say(Request("createAreaBattle", field)).el(1).whole(), 0);     // one war at a time
    const int64_t food = getItemNum(FOOD), soldiers = HeroOperate::getHeroByHid(numbers(heroes)[0]).soldiers();
    ASSERT_EQ(say(Request("addToGroup", begun.el(2), heroes)).el(1).whole(), 1);
    if (const Land land{landAt(field)}; land.row) EXPECT_EQ(getItemNum(FOOD), food - marchFood(wayTo(land).seconds, soldiers));
    passLong(305);
    EXPECT_EQ(landAt(field)["state_owner"].whole(), Uinfo::getUState());
    EXPECT_EQ(landAt(field)["land_type"].whole(), type);
    const Json report = say(Request("getMailsInfoByPage2", 1, MailDisplayType::WILD)).el(2).el(1)["topinfo"];
    EXPECT_EQ(report["castle_id_def"].whole(), field);
    EXPECT_FALSE(report["uname_def"].text().empty());
  }
}

TEST_F(Wars, EnemiesComeWhenNothingProtectsHim) {
  Time::advance(7301);
  pass(1);
  ASSERT_EQ(attacks().size(), 1u);
  EXPECT_TRUE(part("img_red") && !part("img_yellow"));
  const auto home = [this] { return landAt(Uinfo::getCastleId().whole()); };
  EXPECT_EQ(home()["is_under_atk"].whole(), 1);
  Time::advance(400);
  pass(1);
  EXPECT_TRUE(attacks().empty());
  EXPECT_EQ(home()["is_under_atk"].whole(), 0);
  const Json mail = say(Request("getMailsInfoInit2")).el(2).el(1);
  EXPECT_EQ(mail["topinfo"]["uid_def"], Uinfo::getInfoFromLocal(InfoType::PLAYER)["uid"]);
  EXPECT_TRUE(say(Request("getBattleLog", mail["topinfo"]["bid"])).el(2));
  EXPECT_EQ(home()["is_defeat"].whole(), mail["topinfo"]["win"].whole());

  Time::advance(56800);                                    // whoever was beaten rests for half a day
  pass(1);
  const Json castle = Uinfo::getCastleId();
  server.answer("test", [](server::Player& player, const Json&) {  // nobody is there to defend it
    Json heroes = Json::array(), wall = player.world["wall"];
    for (Json hero : player.world["heroes"]) hero.set("in_attack", 1), hero.set("enable", Duty::Army), heroes.add(hero);
    wall.set("guards", Json::array());
    player.world.set("heroes", heroes), player.world.set("wall", wall), player.world.set("guests", Json::array());
    return ok();
  });
  say(Request("test"));
  Time::advance(800);
  pass(1);
  EXPECT_TRUE(says("报告主公,您的城池发生了变迁"));
  EXPECT_NE(Uinfo::getCastleId(), castle);                 // it stands somewhere else, and burns
  EXPECT_EQ(home()["is_defeat"].whole(), 1);
}

}  // namespace
