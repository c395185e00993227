// Goods that others replace, and prices that begin anew, while the player is asked about them: he never pays for what he hasn't seen.
#include "engine/time.h"
#include "game/city/building_team.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/player/kept.h"
#include "game/player/share.h"
#include "game/shell/game_ui.h"
#include "game/world/land_question.h"
#include "game/world/world.h"
#include "server/activities.h"
#include "server/changes.h"
#include "server/commands/world/lands.h"
#include "server/commands/world/towns.h"
#include "server/purse.h"
#include "server/states.h"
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

TEST_F(Stage, NobodyPaysForWhatOthersHaveChangedMeanwhile) {
  using server::Player;
  static constexpr Spot kWood{249, 267}, kCapital{250, 290};
  constexpr int kWall = BuildingType::WALL;
  const auto place = [](Player& player, const Json& fields) {
    Json now = server::landAt(player, kWood.castleId()).row;
    for (const std::string& field : fields.fields()) now.set(field, fields[field]);
    server::changeLand(player, kWood, now);
  };
  const auto developed = [](int64_t seconds) {
    return [=](Player& player) { server::keepTown(player, kCapital, Json::map({{"developed", player.now() + seconds}})); };
  };
  const struct {
    const char* name;
    std::function<void(Player&)> before;
    std::function<void()> choose;
    std::function<void(Player&)> meanwhile;
    std::vector<const char*> taps;
  } kCases[] = {
      {"the store against the tyrant closes, and that of the war has other goods",
       [](Player&) {},
       [this] {
         rows::put(changing(InfoType::ACTIVITY), "aid", Json::map({{"aid", 179}, {"avalue", "1792,0"}}));
         answer("getAct179Info", Json::parse(R"([1, {"score": 900, "shop_config": [{"id": 8, "itemid": 14007, "score": 50, "limit": 5}]}])"));
         showDialog("CptWarStore", 2);
         pass(0.3);
         tap(cell("list_store", 1)["btn_buy"]);
         push(8);
       },
       [](Player&) {},
       {"btn_buy", "btn_yes"}},
      {"the builders have gone on to the next level",
       [](Player&) {},
       [] { BuildingTeam::quickBuild(kWall); },
       [](Player& player) {
         player.change("getBuildingTeamInfo", "team_id", 1, [&](Json& job) {
           job.set("building_level", job["building_level"].whole() + 1);
           job.set("end_ts", player.now() + 86400);
         });
         BuildingTeam::call_refreshWithSvc(session());
       },
       {"btn_yes"}},
      {"a cooldown has ended, and somebody has begun another one",
       developed(60),
       [this] {
         askLands(session(), {.fields = {kCapital}}, [](const std::vector<Land>& all) { openDialog("CheckCstInfo", all.at(0).row); });
         pass(0.4);
         tap("btn_fundcity_2");
         pass(70);
       },
       developed(1800),
       {"btn_yes"}},
      {"others have used up the tokens of the day",
       [](Player& player) { player.world.set("buildTokens", 1); },
       [this] { showDialog("StateDevelop"); },
       [](Player& player) {
         for (int token = 0; token < 20; ++token) server::countToday(*player.everybody, fmt::format("tokens{}", server::stateOf(player)));
       },
       {"btn_add"}},
      {"a friend gathers there",
       [=](Player& player) { place(player, Json::map({{"is_battle", 0}, {"uid", 0}, {"state", 0}})); },
       [this] {
         GameUI::switchUI("MapModNext");
         pass(0.5);
         World::choose(kWood);
       },
       [=](Player& player) { place(player, Json::map({{"is_battle", 2}, {"uid", 2005}, {"state", 1}})); },
       {"btn_go"}},
  };
  enterCity();
  keepPeace();
  const auto held = [this] {
    std::vector<int64_t> all;
    asPlayer([&](const Player& player) {
      for (const int item : {GOLD, SILVER, WOOD}) all.push_back(server::held(player, item));
      all.push_back(player.world["warPoints"].whole());
    });
    return all;
  };
  for (const auto& [name, before, choose, meanwhile, taps] : kCases) {
    SCOPED_TRACE(name);
    DialogManager.closeAllDialog();
    asPlayer(before);
    choose();
    pass(0.5);
    asPlayer(meanwhile);
    pass(0.5);
    const std::vector<int64_t> all = held();
    for (const char* each : taps) tap(each), pass(0.5);
    EXPECT_EQ(held(), all);
    hostOf(Host::Info).closeAllDialog();
  }
}

}  // namespace
