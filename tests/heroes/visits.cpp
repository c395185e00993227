// Visits to heroes against the local game: what they cost and bring, and how the board shows it.
#include "game/heroes/visits.h"

#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/heroes/visit_board.h"
#include "game/player/hero_operate.h"
#include "server/commands/heroes/visits.h"
#include "server/heroes.h"
#include "server/purse.h"
#include "tests/stage.h"

namespace {

class Visits : public Stage {
 protected:
  // Tells which ways to pay are on the board, without btn_, in the order of this list and with a
  // blank after each, as in "one ten ".
  std::string ways() const {
    std::string all;
    for (const char* name : {"btn_free", "btn_pill", "btn_pill10", "btn_one", "btn_ten"})
      if (part(name)) all += fmt::format("{} ", std::string_view(name).substr(4));
    return all;
  }
  // The rest of a visit: the light runs, and what came is told.
  void watch() {
    // The light is looked for while it still runs. The six seconds after that take the visit to
    // its end.
    pass(0.3);
    EXPECT_TRUE(part("light").shown());
    pass(6);
  }
  static constexpr int kLetter = 11018;
};

TEST_F(Visits, FreeOnesGoFirstThenLettersThenGold) {
  enterCity();
  pass(1.1);
  EXPECT_TRUE(says("免费寻访"));                               // over the tavern
  showDialog("HeroVisit");
  pass(0.3);
  EXPECT_TRUE(says("本次免费"));
  tap(part("pnl_214")["btn_visit"]);
  pass(0.3);
  EXPECT_EQ(ways(), "free ");
  EXPECT_EQ(text("lbl_left"), "再寻访5次必遇良将");
  tap("btn_free");
  watch();
  // The free visit is sent as 0.
  EXPECT_EQ(sent("visitBrilliantHero"), Json::array({0}));
  EXPECT_EQ(ways(), "pill ");
  // A visit brings the sure hero one step nearer: 5 has become 4.
  EXPECT_EQ(text("lbl_left"), "再寻访4次必遇良将");

  const int64_t letters = getItemNum(kLetter);
  // The number of letters is read before the loop and a visit costs one, so the count must end at
  // exactly 0.
  for (int64_t left = letters; left > 0; --left) {
    // What the visit before brought may still lie over the board.
    DialogManager.closeDialogByName("GetNewHero");
    DialogManager.closeDialogByName("when_getNewToys");
    tap("btn_pill");
    watch();
  }
  EXPECT_EQ(getItemNum(kLetter), 0);
  EXPECT_EQ(ways(), "one ten ");
}

TEST_F(Visits, TenPrizesTurnUpOneByOne) {
  enterCity();
  showDialog("HeroVisit");
  showDialog("HeroVisitSub", kDivineHeroes);
  const int64_t gold = getItemNum(GOLD);
  tap("btn_ten");
  pass(0.3);
  EXPECT_TRUE(says("消耗6800元宝进行10次神将寻访"));
  tap("btn_yes");
  pass(0.5);
  EXPECT_EQ(getItemNum(GOLD), gold - 6800);
  ASSERT_TRUE(isShow("HeroVisitMulti"));
  int heroes = 0;
  // Twenty rounds of half a second. A hero who turns up holds back the other prizes until he is
  // sent away, by btn_main if it is shown and else by pnl_back.
  for (double waited = 0; waited < 10; waited += 0.5) {
    pass(0.5);
    if (!isShow("GetNewHero")) continue;
    ++heroes;                                              // the others wait for him
    part("btn_main").shown() ? tap("btn_main") : tap("pnl_back");
  }
  EXPECT_GE(heroes, 1);                                    // among ten one is sure
  const std::vector<NodePtr> cells = part("prizes").node()->children();
  EXPECT_EQ(cells.size(), 10u);
  // If the row did not go on after a hero was sent away, the cells behind him would still be
  // hidden here.
  EXPECT_TRUE(std::ranges::all_of(cells, [](const NodePtr& cell) { return cell->visible() && Widget(cell)["name"].shown(); }));
}

TEST_F(Visits, TheDivineOnesOpenInTime) {
  logIn("beginner");
  enterCity();
  // 90061 seconds are 86400 + 3600 + 60 + 1, so the clock starts at 1d 01:01:01. The check leaves
  // out the last digit, which may have ticked on meanwhile.
  answer("getHeroVisitInfo",
         ok(Json::map({{"type", 214}, {"free_count", 0}, {"endts", getSvcTime() + 90061}}), Json::map({{"type", 213}, {"process", 40}})));
  showDialog("HeroVisit");
  pass(0.3);
  EXPECT_TRUE(says("1d 01:01:0"));
  EXPECT_TRUE(says("待激活"));
  EXPECT_TRUE(says("(40%)"));
  EXPECT_FALSE(part("pnl_213")["btn_visit"].shown());
}

TEST_F(Visits, BringNobodyTwiceWhileOthersAreMissing) {
  server::Player lord(7, "rich");
  give(lord, "10|10000000");
  const VisitBoard board(kGoodHeroes);
  // Ten visits hold one sure hero. One round more than there are heroes on the board must
  // therefore bring them all, provided that nobody comes twice while others are missing.
  for (size_t sure = 0; sure <= board.heroes().size(); ++sure)
    ASSERT_EQ((*server::Command::find("visitBrilliantHero"))(lord, Json::array({10})).el(1), Json(1));
  for (const auto& [cell, hero] : board.heroes()) EXPECT_TRUE(heroRow(lord, hero)) << hero;
}

TEST_F(Visits, BreakthroughsOpenTheDivineOnes) {
  server::Player lord(7, "beginner");
  // Calls the command itself, without the client. In its answer el(1) is 1 when it succeeded.
  const auto ask = [&lord](const char* command, const Json& how) { return (*server::Command::find(command))(lord, Json::array({how})); };
  nearDivineHeroes(lord, 95);
  EXPECT_NE(ask("visitSecretHero", 0).el(1), Json(1));
  // 95 was not enough; 5 more make 100 and open them.
  nearDivineHeroes(lord, 5);
  EXPECT_EQ(ask("visitSecretHero", 0).el(1), Json(1));
  EXPECT_NE(ask("visitSecretHero", 0).el(1), Json(1));     // the free one is gone
  EXPECT_NE(ask("visitSecretHero", 10).el(1), Json(1));    // and he is poor
}

TEST_F(Visits, TheBoardKnowsWhereThingsStand) {
  const VisitBoard board(kGoodHeroes);
  const struct {
    int64_t visits, left;
  } kSure[] = {{0, 10}, {15, 5}, {20, 10}, {29, 1}};
  // Every tenth visit is sure: after 15 there are 10 - 15 % 10 = 5 to go, and after 20 it is 10
  // again, not 0.
  for (const auto& [visits, left] : kSure) EXPECT_EQ(board.untilSure(visits), left) << visits;

  const auto& [cell, hero] = *board.heroes().begin();
  EXPECT_EQ(board.cellOf({HERO_CARD, hero}), cell);
  // For 11017 the hero stands in the extra data, not in the place of the count as with HERO_CARD.
  // Hero 7 is not on the board and falls to cell 1.
  EXPECT_EQ(board.cellOf({11017, 5, Json::map({{"hid", hero}})}), cell);
  EXPECT_EQ(board.cellOf({11017, 5, Json::map({{"hid", 7}})}), 1);
  for (const auto& [place, item] : board.items()) EXPECT_EQ(board.cellOf(item), place);
  // Id and count must both fit: 3 of 12345 have a cell of their own, while 77 have none and fall
  // to cell 1.
  EXPECT_EQ(board.items().at(board.cellOf({12345, 3})).count, 3);
  EXPECT_EQ(board.cellOf({12345, 77}), 1);
}

}  // namespace
