// What the player gains and spends: where each kind is kept, what he is told, and what he is offered when it isn't enough.
#include "game/config/config_data.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/items/spend.h"
#include "game/net/pushes.h"
#include "game/player/kept.h"
#include "game/player/player_events.h"
#include "game/player/resources.h"
#include "game/player/session_loading.h"
#include "game/player/soldier_operate.h"
#include "game/player/vip.h"
#include "game/shop/sale.h"
#include "tests/stage.h"

namespace {

// Works on records set by hand instead of a login, so each expected number can be traced: 100
// gold, prestige 5, and 50 soldiers of each of two kinds.
class GainsTest : public Stage {
 protected:
  GainsTest() {
    changing(InfoType::PLAYER) = Json::parse(R"({"ulevel": 60, "ugold": 100, "uface": 5, "vip": 1})");
    changing(InfoType::SOLDIERS) = Json::parse(R"([1, [{"stype": 21, "scount": 50}, {"stype": 22, "scount": 50}], [], 2])");
    // Some gains make the client fetch the player's record. The answer is the record set above, so
    // such a fetch brings in nothing foreign.
    answer("getPlayerInfo", Json::array({1, kept(InfoType::PLAYER)}));
  }
  // Reads the lists with the function that also reads rewards elsewhere, so ids and counts may be
  // given as text, as in "11001" and "5".
  static Items items(const char* list) { return getRewardTable(Json::parse(list)); }
};

TEST_F(GainsTest, EveryKindIsBookedInItsPlace) {
  // Each row gains, compares the record, pays and compares again; a null atLast means that the
  // cost changes nothing. The rows use different records, so none disturbs another. Paying 9 of 6
  // removes the entry instead of leaving -3. Equipment is paid by its ue_id: 7 goes, and 8, which
  // he doesn't have, is passed over. New stars go to the front. For the hero, alv and aexp are
  // taken over as level 2 and 30 points, while the bare exp of 50 leaves no trace in the record.
  const struct {
    const char* gain;
    InfoType::Id place;
    const char *then, *cost, *atLast;
  } kCases[] = {
      {R"([{"itemid": "11001", "count": "5"}, {"itemid": 11001, "count": 1}])", InfoType::ITEM, R"({"11001": 6})",
       R"([{"itemid": 11001, "count": 9}])", "{}"},
      {R"([{"itemid": 1, "count": 500}, {"itemid": 7, "count": 5}])", InfoType::RESOURCE, R"({"num_coin": 500})", R"([{"itemid": 1, "count": 200}])",
       R"({"num_coin": 300})"},
      {R"([{"itemid": 100, "count": {"ue_id": 7, "e_id": 125}}])", InfoType::BAG, R"([{"ue_id": 7, "e_id": 125}])",
       R"([{"itemid": 100, "count": 7}, {"itemid": 100, "count": 8}])", "[]"},
      {R"([{"itemid": 110, "count": {"ue_id": 7, "tid": 2}}])", InfoType::SEASONTREASURE, R"([{"ue_id": 7, "tid": 2}])",
       R"([{"itemid": 110, "count": 7}])", "[]"},
      {R"([{"itemid": 700, "count": {"umb_id": 9, "mb_id": 502}}])", InfoType::HERO_BOOK,
       R"({"0": [{"umb_id": 9, "mb_id": 502, "new": 1, "qua": 5, "hid": 0}]})", R"([{"itemid": 700, "count": {"umb_id": 9, "mb_id": 502}}])",
       R"({"0": []})"},
      {R"([{"itemid": 901, "count": {"uhsid": 1, "hsid": 301, "hstype": 3}}, {"itemid": 901, "count": [{"uhsid": 2, "hsid": 305, "hstype": 3}]}])",
       InfoType::HERO_STAR, R"({"3": [{"uhsid": 2, "hsid": 305, "hstype": 3, "new": 1}, {"uhsid": 1, "hsid": 301, "hstype": 3, "new": 1}]})", "[]",
       nullptr},
      {R"([{"itemid": 3009, "count": 3}, {"itemid": 3009, "count": 2}])", InfoType::FEMALE_HERO_PIECE, R"([{"itemid": 3009, "count": 5, "uid": 0}])",
       R"([{"itemid": 3009, "count": 1}, {"itemid": 3010, "count": 1}])", R"([{"itemid": 3009, "count": 4, "uid": 0}])"},
      {R"([{"itemid": 402, "count": 1}])", InfoType::HERO_SKINS, R"({"2": {"2000305": [{"skid": 1, "status": 0}]}})", "[]", nullptr},
      {R"([{"itemid": 400, "count": 15}])", InfoType::USER_PHOTO, R"([{"uphoto": 15}])", "[]", nullptr},
      {R"([{"itemid": 250, "count": {"fhid": 12}}])", InfoType::FEMALE_HERO, R"([{"fhid": 12}])", "[]", nullptr},
      {R"([{"itemid": 200, "count": {"h_id": 2000027, "h_qua": 2, "enable": 0}}, {"itemid": 12, "count": {"h_id": 2000027, "alv": 2, "aexp": 30}},
           {"itemid": 12, "count": {"h_id": 2000027, "exp": 50}}])",
       InfoType::DOWN_HERO, R"([{"h_id": 2000027, "h_qua": 2, "enable": 0, "isNew": true, "h_lv": 2, "h_exp": 30, "h_max_exp": 270}])", "[]",
       nullptr},
  };
  for (const auto& row : kCases) {
    SCOPED_TRACE(row.gain);
    addItems(items(row.gain), Show::None);
    // Both sides go through the same writer, so the spacing in the table's texts doesn't matter.
    EXPECT_EQ(kept(row.place).write(), Json::parse(row.then).write());
    reduceItems(items(row.cost));
    EXPECT_EQ(kept(row.place).write(), Json::parse(row.atLast ? row.atLast : row.then).write());
  }
  addItems(items(R"([{"itemid": 10, "count": 50}, {"itemid": 13, "count": 8}, {"itemid": 18, "count": 2}, {"itemid": 302, "count": 25}])"));
  // Gold was 100 + 50, and a cost of 999 stops at 0. Archers go from 50 to 75 and then to 65,
  // while the foot soldiers stay as they were. Prestige is 5 + 2.
  reduceItems(items(R"([{"itemid": 10, "count": 999}, {"itemid": 302, "count": 10}])"));
  EXPECT_EQ(getItemNum(7), 0);                             // no thing that he could have
  EXPECT_EQ(getItemNum(GOLD), 0);
  EXPECT_EQ(getItemNum(STAMINA), 8);
  EXPECT_EQ(getItemNum(PRESTIGE), 7);
  EXPECT_EQ(SoldierOperate::getSoldierNum(SoldierType::ARCHER), 65);
  EXPECT_EQ(SoldierOperate::getSoldierNum(SoldierType::FOOT), 50);

  const char* const most =
      R"([{"itemid": 11001, "count": 1e300}, {"itemid": 18, "count": 1e300}, {"itemid": 302, "count": 1e300}, {"itemid": 3009, "count": 1e300}])";
  // 1e300 is far beyond any 64-bit count, so reading it must stop at a limit, and adding it a
  // second time must not run over into negative numbers.
  for (int times = 0; times < 2; ++times) addItems(items(most));
  for (const int item : {11001, int(PRESTIGE)}) EXPECT_GT(getItemNum(item), 1'000'000'000) << item;   // and not below 0
}

TEST_F(GainsTest, EachKindThatHasChangedIsToldOnceAnUpdate) {
  // Lets the news of the records set in the constructor go out before anyone listens; otherwise
  // they would be told here too.
  pass(kUpdate);
  std::string told;
  session().on(EventName::INFO_CHANGED, [&](const Json& type) { told += type.text() + " "; });
  addItems(items(R"([{"itemid": 11001, "count": 5}, {"itemid": 11002, "count": 1}, {"itemid": 100, "count": {"ue_id": 7, "e_id": 125}}])"),
           Show::None);
  reduceItems(items(R"([{"itemid": 11001, "count": 2}])"));
  // Nothing is told at the moment of a change. Items changed by two gains and a cost, yet they are
  // named once at the next update, ahead of the bag, which changed after them.
  EXPECT_EQ(told, "");
  pass(0.2);
  EXPECT_EQ(told, "item bag ");
}

TEST_F(GainsTest, ANewHeroIsTold) {
  addItems(items(R"([{"itemid": 200, "count": {"h_id": 2000027, "h_qua": 2, "enable": 0}}])"), Show::News);
  pass(0.1);
  EXPECT_TRUE(says("韩铁山(步兵)"));
}

TEST_F(GainsTest, ThePlayersRecordIsFetchedOnceForAll) {
  // Four different gains in one list call for fresh records, yet each of the two records is asked
  // for once.
  addItems(items(R"([{"itemid": 11, "count": 5}, {"itemid": 14, "count": 5}, {"itemid": 16, "count": 5}, {"itemid": 44, "count": 1}])"), Show::None);
  pass(0.1);
  EXPECT_EQ(times("getPlayerInfo"), 1);
  EXPECT_EQ(times("getUserBuffInfo"), 1);
}

TEST_F(GainsTest, OneToastTellsAll) {
  // Equal things are added up: 500 and 300 silver make 800, and 100 and 50 points for one hero
  // make 150. 3600 seconds are told as one hour. The gain of 11, the zero wood and the unknown
  // 555555 get no line. The two tokens that carry a hid are told in a window, so the toast names
  // just the other three.
  const Items gained = items(
      R"([{"itemid": 1, "count": 500}, {"itemid": 12, "count": {"h_id": 2000001, "exp": 100}}, {"itemid": 1, "count": 300}, {"itemid": 11, "count": 5},
      {"itemid": 12, "count": {"h_id": 2000001, "exp": 50}}, {"itemid": 200, "count": 2000001}, {"itemid": 200, "count": 2000027}, {"itemid": 15, "count": 3600},
      {"itemid": 110, "count": {"tid": 2}}, {"itemid": 901, "count": [{"hsid": 305}, {"hsid": 305}]}, {"itemid": 2, "count": 0}, {"itemid": 555555, "count": 1}, {"itemid": 11017, "count": 2, "hid": 2000001}, {"itemid": 11017, "count": 3}])");
  showAddItemsMessage(gained);
  EXPECT_TRUE(says("自动转化为将令*2"));                          // in a window of their own
  DialogManager.closeAllDialog();
  pass(0.5);                                               // the toast has waited for it
  EXPECT_EQ(shownTexts(), "获得：银币*800\n林破云经验值+150\n获得武将:林破云\n获得武将:韩铁山\n" + ConfigData::row("item", 15)["name"].text() +
                              "+1小时\n获得：玉如意*1\n获得将星:焚天风x2\n获得：将令*3\n");
}

TEST_F(GainsTest, PushesBringThemToo) {
  // Subscribes the handlers; without it the events below would reach nobody.
  UinfoInterface::initEvents();
  EventCenter::dispatchEvent(EventName::ITEMS_UPDATE, R"([{"itemid": 11001, "count": 2}])");
  // A text that can't be parsed must neither stop the handling nor touch the two items already
  // booked.
  EventCenter::dispatchEvent(EventName::ITEMS_UPDATE, "broken");
  pass(0.1);
  EXPECT_EQ(getItemNum(11001), 2);
}

TEST_F(GainsTest, OnlyOwnHeroesAreAskedForAndEachOnce) {
  enterCity();
  const int before = times("getHeroDetail");
  // 2000304 stands there twice and 3 is no hero of his, so two requests remain. The thousand
  // commas give empty parts, which must not count either.
  EventCenter::dispatchEvent(EventName::EXP_EVERYDAY, "2000304,2000305,3,2000304" + std::string(1000, ','));
  pass(0.1);
  EXPECT_EQ(times("getHeroDetail"), before + 2);
}

TEST_F(GainsTest, GiftPacksAreOnlyTold) {
  // Of the three entries one is told: that of type 3 with 103. The others share with it either the
  // type or nothing, and make no line. Its reward is not booked from this list.
  answer(
      "getSysStagingData",
      Json::parse(R"([1, [{"type": 3, "info": 103, "reward": [{"itemid": 11001, "count": 2}]}, {"type": 1, "info": 101}, {"type": 3, "info": 7}]])"));
  UinfoInterface::getSysStagingData();
  pass(0.1);
  EXPECT_EQ(shownTexts(), "获得绿甲礼包\n");
  EXPECT_EQ(getItemNum(11001), 0);
}

TEST_F(GainsTest, APurchaseAsksChecksPaysAndBooks) {
  std::string done;
  // Records how each purchase ends: "paid" when he agrees and has enough, "left" when he declines
  // or lacks the gold.
  const auto buy = [&](int64_t price, Shortage shortage = {}) {
    spend(
        session(), {.cost = gold(price), .question = {.text = runs("买？")}, .shortage = shortage}, [&] { done += "paid "; },
        [&] { done += "left "; });
    pass(0.1);
  };
  buy(100);
  tap("btn_no");
  buy(100);
  tap("btn_yes");
  // He still has 100, since the purchase before ran just its callback and booked nothing. One gold
  // is missing, which Shortage::Toast answers with a toast; the default further down offers to
  // recharge instead.
  buy(101, Shortage::Toast);
  tap("btn_yes");
  EXPECT_EQ(done, "left paid left ");
  EXPECT_TRUE(says("元宝不足！"));
  buy(101);
  tap("btn_yes");
  EXPECT_TRUE(says("是否前往充值？"));
  tap("btn1");

  // The fields of a reply count from one: the second holds the gain, the third the price. The
  // check is made against 40, but the 30 from the reply are booked, so 70 of 100 remain.
  answer("buyIt", Json::array({1, Json::parse(R"([{"itemid": 11001, "count": 2}])"), 30}));
  spend(session(), {.cost = gold(40)}, Request("buyIt").store(gained(2)).store(spentOf(GOLD, 3)));
  pass(0.1);
  EXPECT_EQ(getItemNum(GOLD), 70);
  EXPECT_EQ(getItemNum(11001), 2);
}

TEST_F(GainsTest, WhatIsMissingHasItsRemedy) {
  const struct {
    Item missing;
    const char *text, *button;
  } kCases[] = {{{IRON, 50}, "镔铁不足，是否通过下面途径前往获取？", "btn1"},
                {{1002, 3}, "是否前往获取？", "btn_yes"},
                {{11001, 2}, "材料不足：", "btn1"},
                {{302, 10}, "兵营中可以招募士兵", "btn1"}};
  for (const auto& row : kCases) {
    remedy(row.missing);
    pass(0.1);
    EXPECT_TRUE(says(row.text));
    tap(row.button);
    pass(0.1);
  }
  // The toasts of the last button must be gone, as shownTexts() is compared with nothing at all
  // below.
  pass(5);                                                 // what isn't built yet has said so
  EXPECT_TRUE(checkSoldierNum(SoldierType::FOOT, 500));    // few will do
  PropertyInfo::setResInfoByType(WOOD, 600);
  // The third field of the refusal names 500 wood as missing. He has 600 by now, so nothing is
  // offered.
  remedyOf(3)(Json::array({100, "", "2|500"}));
  EXPECT_EQ(shownTexts(), "");

  EXPECT_FALSE(checkRes(gold(500), {.screen = UI_TYPE::BUILDING, .building = BuildingType::WASH, .way = WAY_TYPE::WASH, .more = "125?2000001"}));
  pass(0.1);
  // The text is put together from where the gold was needed: the 125 in more appears as the name
  // of that piece.
  EXPECT_TRUE(sent("getPayNavigationId").el(1).text().ends_with("--元宝--破军戟--背包装备"));
  EXPECT_TRUE(says("是否前往充值？"));
}

TEST_F(GainsTest, TheVipShopIsCheaperAtFirst) {
  // At VIP 1 the second number of "0|2|4" applies, so two purchases are at the low price of 10.
  // Further ones rise by 5 each up to 30.
  const Json row = Json::parse(R"([{"id": 900, "vip_max_buy": "0|2|4", "vip_gold": 10, "gold_inc": 5, "max_gold": 30}])");
  ConfigData::take(Json::map({{"cfg_vip_shop", row}}));
  const auto price = [](int64_t cheap, int64_t dear, int64_t count) {
    return vipPriceFunc(Json::map({{"id", 900}, {"vip_buy", cheap}, {"normal_buy", dear}}), count, Uinfo::getUserVip());
  };
  EXPECT_EQ(price(1, 0, 3), 45);                           // 10, 15, 20
  EXPECT_EQ(price(0, 0, 2), 20);
  // No cheap one is left, and 10 + 10 * 5 would be 60, so both are held at the cap of 30.
  EXPECT_EQ(price(2, 9, 2), 60);
}

}  // namespace
