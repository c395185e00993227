// Who leaves before the server answers: what he has asked for still happens, and he hears what he has won.
#include "game/city/auto_helpers.h"
#include "game/city/jobs.h"
#include "game/config/ids.h"
#include "game/heroes/visits.h"
#include "game/items/gain.h"
#include "game/items/remedy.h"
#include "game/player/building.h"
#include "game/player/hero_operate.h"
#include "game/player/kept.h"
#include "tests/stage.h"

namespace {

class Haste : public Stage {
 protected:
  struct Deed {
    const char* name;
    std::function<void()> act;                             // up to the tap that asks the server
    const char* then;                                      // the words or the command that must follow
  };
  void open(const char* dialog, const Arg& first = Json()) {
    showDialog(dialog, first);
    pass(0.3);
  }
  static void lack(int item) { reduceItems({{item, getItemNum(item)}}); }
  void leave(const Deed& deed) {
    deed.act();
    DialogManager.closeAllDialog();                        // nothing has come yet
    pass(1.5);
  }
  void closeAll() {
    do {                                                   // heroes introduce themselves one after the other
      for (const Host host : {Host::Window, Host::Info, Host::Alert}) hostOf(host).closeAllDialog();
      pass(3);                                             // what runs across the screen has gone
    } while (isShow("GetNewHero"));
  }
};

TEST_F(Haste, WhatFollowsAPaymentDoesNotWaitForItsWindow) {
  constexpr int kHour = 13002, kHorn = 14001, kPill = 14008, kFree = 2000204;
  enterCity();
  AutoDefense.disableAuto();
  const Deed kDeeds[] = {
      {"a guard", [this] { open("DefenseModNext"), tap("btn_employ"), tap("btn_yes"); }, "employWallHero"},
      {"an hourglass",
       [this] {
         lack(kHour);
         openSpeedUp(Uinfo::getBinfoByPos(BuildingType::WALL), WAY_TYPE::BUILDING_UPDATE_SPEEDUP);
         pass(0.3), tap(cell("list", 2)["btn"]), tap("btn_yes");
       },
       "useAdvaceItem"},
      {"a word to the world",
       [this] {
         lack(kHorn);
         open("BroadcastPlayer"), part("textfield").text("天下太平"), tap("btn_send"), tap("btn_yes");
       },
       "chat"},
      {"a pill",
       [this] {
         lack(kPill);
         open("UseItem_heroDown_exp", HeroOperate::getHeroByHid(kFree).row), tap(cell("pills", 3)), tap("btn_buy"), tap("btn_yes");
       },
       "useItem"},
      {"a visit",
       [this] {
         asPlayer([](server::Player& player) {
           player.set("getAllMarketInfo", "cur_count", 0);
           player.set("getAllMarketInfo", "reward",
                      "4001|1,4001|1,4001|1,4001|1,4001|1,4001|1,4001|1,4001|1,4001|1,4001|1,4001|1,4001|1,4001|1,4001|1");
         });
         open("ModMarket"), tap("btn_visit_one");
       },
       "doMarketVisit"},
  };
  for (const Deed& deed : kDeeds) {
    SCOPED_TRACE(deed.name);
    const int before = times(deed.then);
    leave(deed);
    EXPECT_EQ(times(deed.then), before + 1);
    closeAll();
  }
}

TEST_F(Haste, ImpatientTapsPayOnce) {
  constexpr int kPack = 10001, kMap = 4;
  enterCity();
  changing(InfoType::ITEM).set(std::to_string(kPack), 6);
  const struct {
    const char* dialog;
    int about;
    const char *button, *command;
  } kPurchases[] = {{"GetResource", SILVER, "btn_buy", "buyGoldShopSells"},
                    {"GetResource", SILVER, "btn_use", "useItem"},
                    {"WeaponPiece", kMap, "btn_buy", "buyWeaponPiece"}};
  for (const auto& [dialog, about, button, command] : kPurchases) {
    SCOPED_TRACE(command);
    answer(command, Json());                               // never
    open(dialog, about);
    for (int taps = 0; taps < 6; ++taps) {
      tap(part("items") ? cell("items", 1)[button] : part(button));
      if (part("btn_yes")) tap("btn_yes");
    }
    EXPECT_EQ(times(command), 1);
    closeAll();
  }
}

TEST_F(Haste, WhatIsWonIsTold) {
  enterCity();
  const auto page = [this](int activity) { open("ActivityList", activity); };
  const Deed kDeeds[] = {
      {"ten heroes", [this] { open("HeroVisitSub", kDivineHeroes), tap("btn_ten"), pass(0.1), tap("btn_yes"); }, "喜得良将"},
      {"a comet", [this] { open("HeroStar_PackageActivity"), tap("btn_one"), pass(0.1), tap("btn_yes"); }, "获得"},
      {"stars", [this] { open("HeroStar"), tap("btn_watch"), pass(0.3), tap(cell("places", 1)["btn_watch"]); }, "获得"},
      {"the market", [this] { open("ModMarket"), tap("btn_getReward"); }, "获得"},
      {"a building of the state", [this] { open("StateDevelop"), tap("btn_add"); }, "威望"},
      {"the iron wheel", [&] { page(103), tap("btn_run"); }, "获得"},
      {"recharges", [&] { page(106), tap(cell("list_reward", 2)["btn_get"]); }, "获得"},
      {"a ring", [&] { page(160), tap("btn_one"); }, "获得"},
      {"packets", [&] { page(167), tap("btn_choose"); }, "获得"},
      {"a celebration", [&] { page(170), tap("btn_goto_happy"), pass(0.6), tap("btn_happy"); }, "获得"},
      {"the daily wheel", [&] { page(194), tap("btn_run"); }, "获得"},
      {"the ring of the season", [&] { page(195), tap("btn_one"); }, "获得"},
      {"a compass", [&] { page(421), tap("btn_run"); }, "获得"},
      {"the shop of the season",
       [this] {
         enterCity("season");
         open("BattleSeasonShop"), tap(cell("ListShopItem", 1)["BtnExchange"]), pass(0.1), tap("btn_yes");
       },
       "获得"},
  };
  for (const Deed& deed : kDeeds) {
    SCOPED_TRACE(deed.name);
    leave(deed);
    EXPECT_TRUE(says(deed.then));
    closeAll();
  }
}

}  // namespace
