// Goods that others replace, and prices that begin anew, while the player is asked about them: he never pays for what he hasn't seen.
#include "engine/time.h"
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/player/share.h"
#include "server/activities.h"
#include "server/purse.h"
#include "server/today.h"
#include "tests/stage.h"

namespace {

TEST_F(Stage, NobodyPaysForWhatCameWhileHeThought) {
  using server::Player;
  constexpr int64_t kLost = 168;                           // the report of a fight
  const auto midnight = [](const Player& player) { return Time::midnight(player.now() + 86400); };
  const auto reset = [](const Player& player) { return player.world["bookStore"]["reset"].whole(); };
  const auto store = [this] { showDialog("BookStore"); };
  const auto shop = [this] { showDialog("FemaleShop"); };
  const struct {
    const char* name;
    std::function<int64_t(const Player&)> end;
    std::function<void()> open, choose;
    const char* yes;
  } kOffers[] = {
      // First, while its event still runs.
      {"a wish", midnight, [this] { showDialog("ActivityList", 187, Json(), "anniversary2"); }, [this] { tap("btn_wish"); }, "btn_yes"},
      {"a book", reset, store, [this] { tap(cell("slist_items", 1)["btn_buy"]); }, "btn_buy"},
      {"slips", reset, store, [this] { tap(cell("slist_items", "竹简")["btn_buy"]); }, "btn_yes"},
      {"tokens", midnight, shop, [this] { tap(cell("list", 1)["btn_buy"]); }, "btn_yes"},
      {"other tokens", midnight, shop, [this] { tap("btn_refresh_infos"); }, "btn_yes"},
      {"a report", midnight, [] {},
       [this] {
         for (int share = 0; share < 4; ++share) shareMail(session(), "shareBattleLog", kLost), pass(0.3);     // three are free
       },
       "btn_yes"},
  };
  enterCity();
  keepPeace();
  store();
  const auto comeBefore = [this](const auto& offer) {
    DialogManager.closeAllDialog();
    asPlayer([&](const Player& player) { Time::advance(static_cast<double>(offer.end(player) - player.now()) - 4); });
    pass(1);
    offer.open();
    pass(0.3);
  };
  for (const auto& offer : kOffers) {
    SCOPED_TRACE(offer.name);
    comeBefore(offer);
    offer.choose();
    pass(0.3);
    const Widget yes = part(offer.yes);
    const int64_t gold = getItemNum(GOLD);
    pass(6);
    if (yes.node()->shownInScene()) tap(yes);              // else the question has gone with what it was about
    pass(0.5);
    EXPECT_EQ(getItemNum(GOLD), gold);
    asPlayer([&](const Player& player) { EXPECT_EQ(server::held(player, GOLD), gold); });
  }
  comeBefore(kOffers[3]);                                  // tokens
  answer("getFemaleShopInfo", Json());                     // others are still on their way
  pass(4);
  tap(cell("list", 1)["btn_buy"]);
  EXPECT_FALSE(part("btn_yes"));
}

// In its first seconds no screen knows of the new day, and a "yes" meets what costs another price by then.
TEST_F(Stage, WhatTheNewDayTakesIsBooked) {
  using server::Player;
  const struct {
    const char* name;
    std::function<void()> choose;
  } kOffers[] = {{"the third wish",
                  [this] {
                    asPlayer([](Player& player) { server::countToday(player, "wish"), server::countToday(player, "wish"); });
                    showDialog("ActivityList", 187, Json(), "anniversary2");
                    pass(0.3);
                    tap("btn_wish");
                  }},
                 {"a draw without a talisman",
                  [this] {
                    asPlayer([](Player& player) { player.set("ringDraws", "160", Json::map({{"day", player.now()}, {"ticket_now", 0}})); });
                    showDialog("ActivityList", 160);
                    pass(0.3);
                    tap("btn_one");
                  }},
                 {"a bag", [this] {
                    showDialog("TreasureBowl");
                    for (int touch = 0; touch < 2; ++touch) tap("img_BG3"), pass(2);       // the first opens it
                  }}};
  server::runAllActivities(true);
  enterCity();
  keepPeace();
  for (const auto& [name, choose] : kOffers) {
    SCOPED_TRACE(name);
    DialogManager.closeAllDialog();
    asPlayer([](const Player& player) { Time::advance(static_cast<double>(Time::nextMidnight(player.now()) - player.now()) - 9); });
    pass(1);
    choose();
    pass(0.3);
    asPlayer([&](const Player& player) { Time::advance(static_cast<double>(Time::nextMidnight(player.now()) - player.now())); });
    EXPECT_TRUE(part("btn_yes"));
    tap("btn_yes");
    pass(0.5);
    asPlayer([](const Player& player) {
      for (const int coin : {SILVER, GOLD}) EXPECT_EQ(getItemNum(coin), server::held(player, coin)) << coin;
    });
  }
  server::runAllActivities(false);
}

}  // namespace
