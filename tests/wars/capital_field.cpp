// A war over the capital as the local game plays it: who can fight where, and what many kills bring.
#include "server/commands/wars/capital_field.h"

#include "engine/time.h"
#include "game/config/ids.h"
#include "game/config/mail_types.h"
#include "game/core/rows.h"
#include "server/mail.h"
#include "server/purse.h"
#include "tests/server/kept_game.h"

namespace {

using namespace server;

// Plays the war over the capital on the server's side, without any dialog. Commands are called
// directly for one lord, the clock is moved by hand, and change() rewrites the stored war so that
// a few known heroes remain. The test goes through one war in order: joining too early, joining, a
// fight paid with gold, the ranking, and the rewards at the end. All steps share the lord's world
// and purse, so amounts are compared with what was held just before.
struct CapitalFieldTest : KeptGame {
  static constexpr int64_t kOwn = 2000304, kPass = 12;

  // Looks the command up by name and runs it at once; the result of the search is dereferenced, so
  // the name must be a registered one.
  template <class... A> Json ask(const char* command, const A&... arguments) {
    return (*Command::find(command))(*lord, Json::array({Json(arguments)...}));
  }
  // Moving the clock alone is not enough: workOff() then lets the game do what has fallen due.
  void pass(int64_t seconds) {
    Time::advance(static_cast<double>(seconds));
    game->workOff();
  }
  // Only these are left: his own hero, and two who attack his pass one after the other.
  template <class Change> void change(Change act) {
    Json war = lord->everybody->world["capitalWar"], left = Json::array();
    int enemies = 0;
    for (Json hero : war["heroes"]) {
      const bool isOwn = hero["uid"].whole() == lord->uid;
      // Drops heroes of the lord's own state and every enemy after the second, so act() sees 0 for
      // his own and 1 or 2 for the enemies.
      if (!isOwn && (enemies == 2 || hero["state"] == Json(lord->profile().state()))) continue;
      act(hero, isOwn ? 0 : ++enemies);
      left.add(hero);
    }
    war.set("heroes", left);
    // The lord's state has to hold the pass, or the two enemies would not be counted there as
    // attackers.
    changeIn(war, fmt::format("bases/{}", kPass), [&](Json& holder) { holder = lord->profile().state(); });
    lord->everybody->world.set("capitalWar", war);
  }
  Json hero() { return rows::find(ask("getUserCenterWarHeroInfo").el(2), "h_id", kOwn); }

  std::shared_ptr<Player> lord = enter("war");
};

TEST_F(CapitalFieldTest, IsWonByWhoStandsThereAndPaysForKills) {
  // The sums are a fixed part plus one for kills: 5000 + 1200 points and 30 + 12 pieces. The
  // ranking below must name the same 1200 and 42.
  constexpr int64_t kKills = 120'000, kRow = 40, kPoints = 5000 + 1200, kPieces = 30 + 12;
  ask("getCenterWarInfo");
  EXPECT_EQ(ask("attendCenterCityWar", std::to_string(kOwn)).el(1), Json(0)) << "it hasn't begun";
  pass(185);
  ASSERT_EQ(ask("attendCenterCityWar", std::to_string(kOwn)).el(1), Json(1));
  const auto meet = [&](bool isThere) {
    change([&](Json& each, int enemy) {
      each.set("city", kPass);
      // A hero with "to" is still marching and is not counted at the pass; without it he stands
      // there.
      enemy == 0 || isThere ? each.remove("to") : each.set("to", kCapitalBase);
      // Unequal strengths show who fell: 501 + 502 makes 1003, and after the fight 501 kills and
      // 502 enemies remain.
      if (enemy) each.set("blood", 500 + enemy), each.set("seq", 1000 + enemy);
    });
  };
  const auto enemies = [&] { return rows::find(ask("getCenterWarCityInfo").el(2), "city", kPass)["atk_soldier"].whole(); };
  const int64_t entry = hero()["gcid"].whole(), gold = held(*lord, GOLD);
  meet(false);
  EXPECT_EQ(enemies(), 0) << "they are under way";
  EXPECT_EQ(ask("advanCenterCityWarInGold", entry).el(1), Json(0));
  meet(true);
  EXPECT_EQ(enemies(), 1003);
  const Json fought = ask("advanCenterCityWarInGold", entry);
  ASSERT_EQ(fought.el(1), Json(1));
  EXPECT_EQ(hero()["kills"].whole(), 501);
  EXPECT_EQ(enemies(), 502) << "the first is beaten";
  // Ten in all, so the attempt refused while nobody was there has cost nothing.
  EXPECT_EQ(held(*lord, GOLD), gold - 10);

  change([&](Json& each, int enemy) {
    if (enemy == 0) each.set("kills", kKills), each.set("best", kRow);
  });
  const Json rank = ask("getHeroKillRank");
  std::string told;
  for (const int place : {6, 11, 12, 13, 14, 15, 16}) told += rank.el(place).text() + ' ';
  EXPECT_EQ(told, "1 120000 1200 200000 1800 42 46 ");
  const int64_t points = lord->world["warPoints"].whole(), pieces = held(*lord, JADE_SEAL);
  // An hour carries the war past its end, when points, pieces and the letter are handed out.
  pass(3600);
  EXPECT_EQ(lord->world["warPoints"].whole() - points, kPoints);
  EXPECT_EQ(held(*lord, JADE_SEAL) - pieces, kPieces);
  const Json all = mailsOf(*lord);
  EXPECT_EQ(std::ranges::count(all, Json("皇城血战"), [](const Json& mail) { return mail["title"]; }), 1);
  pass(1);
  EXPECT_FALSE(rows::find(lord->world["heroes"], "h_id", kOwn)["in_attack"].flag());
}

}  // namespace
