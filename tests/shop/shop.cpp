// The shop: on what terms things are sold, and one purchase of each kind against the local game.
#include "engine/time.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/player/hero_operate.h"
#include "game/player/player_ids.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/player/vip.h"
#include "game/shop/choose_count.h"
#include "game/shop/sale.h"
#include "game/shop/shelves.h"
#include "tests/stage.h"

namespace {

// Gathers what the shop's tests share: visit opens a shelf, row finds goods by name, buy goes
// through one purchase. The callback given in visit raises told, once for each purchase reported
// back.
class ShopTest : public Stage {
 protected:
  // With offer 0 an empty Json goes along, so the visit has no goal. The 0.7 seconds let the
  // dialog open before a test looks for its rows.
  void visit(Shelf::Id shelf, int offer = 0) {             // and what he came for
    openShop(shelf, {.then = [this] { ++told; }}, offer ? Json::map({{"type", "vip"}, {"id", offer}}) : Json());
    pass(0.7);
  }
  // Matches the start of a name, so the first of several that begin alike wins. Places without
  // "lbl_name" are passed over rather than ending the search. A miss records a failure and returns
  // an empty Widget; the test goes on.
  Widget row(std::string_view list, std::string_view name) const {       // the one that is called so
    for (int place = 1; place <= 60; ++place)
      if (const Widget there = cell(list, place); there.has("lbl_name") && there["lbl_name"].text().starts_with(name)) return there;
    ADD_FAILURE() << "nobody sells " << name;
    return {};
  }
  // Without taps the row's own button has to be enough, as with free goods. Otherwise the parts
  // are tapped in the order given: {"btn_more", "btn_buy"} raises the count from 1 to 2 and then
  // confirms.
  void buy(std::string_view list, std::string_view name, std::initializer_list<const char*> taps = {}) {
    tap(row(list, name)["btn_buy"]);
    for (const char* part : taps) tap(part);
    pass(0.5);
  }
  int told = 0;
};

TEST_F(ShopTest, AnOfferIsSoldOnTheBestTerms) {
  enterCity();
  // Vouchers go before free purchases, those before the VIP price, and that before the normal one.
  // At VIP 12 offer 2 has six at the VIP price: with four used, two are left at 20. The normal
  // price climbs with normal_buy, from 50 at 2 to 100 at 99; left is 0 there although the offer is
  // still sold.
  const struct {
    int id;
    const char* offer;
    int vip;
    int64_t vouchers;
    SaleMode mode;
    int64_t price, left;
  } kCases[] = {{2, R"({"vip_free_buy_count": 0})", 12, 3, SaleMode::Voucher, 0, 3},
                {2, R"({"vip_free_buy_count": 0})", 12, 0, SaleMode::Free, 0, 1},
                {2, R"({"vip_free_buy_count": 0})", 2, 0, SaleMode::VipPrice, 20, 1},
                {2, R"({"vip_free_buy_count": 1, "vip_buy": 4})", 12, 0, SaleMode::VipPrice, 20, 2},
                {2, R"({"vip_free_buy_count": 1, "vip_buy": 6, "normal_buy": 2})", 12, 0, SaleMode::Normal, 50, 0},
                {2, R"({"vip_free_buy_count": 1, "vip_buy": 6, "normal_buy": 99})", 12, 0, SaleMode::Normal, 100, 0},
                {337, "{}", 12, 0, SaleMode::Talent, 80, 0}};
  for (const auto& [id, offer, vip, vouchers, mode, price, left] : kCases) {
    SCOPED_TRACE(fmt::format("{} {} {}", id, offer, vip));
    Json row = Json::parse(offer);
    row.set("id", id);
    const SaleTerms terms = saleTerms(row, vip, vouchers);
    EXPECT_EQ(terms.mode, mode);
    EXPECT_EQ(terms.price, price);
    EXPECT_EQ(terms.left, left);
  }
}

TEST(ShopRules, TalentsShowWhenTheyRunOrCanBeHad) {
  // A talent that runs is shown even at a level where it otherwise isn't: at VIP 9 "316+ 1" keeps
  // 316, while "316 1" leaves only 1. It can also push out another: at VIP 11 "316+" hides 317.
  const struct {
    const char* offers;                                    // "+" runs
    int vip;
    const char* shown;
  } kCases[] = {{"1 316 317", 11, "1 316 317 "},
                {"1 316+ 317", 11, "1 316 "},
                {"1 316 317 2", 12, "1 2 "},
                {"1 314+ 2", 12, "1 314 "},
                {"1 314 2", 12, "1 314 2 "},
                {"316 317 318 1", 12, "1 316 317 318 "},
                {"316 1", 9, "1 "},
                {"316+ 1", 9, "316 1 "}};                  // once
  for (const auto& [offers, vip, expected] : kCases) {
    Json all = Json::array();
    // stoi stops at the plus sign, so "316+" still gives id 316; the sign only chooses the end, a
    // minute ahead or the long past second 9.
    for (const std::string& offer : fields(offers, ' '))
      all.add(Json::map({{"id", std::stoi(offer)}, {"endts", offer.ends_with("+") ? getSvcTime() + 60 : 9}}));
    std::string shown;
    for (const Json& offer : offersFor(all, vip)) shown += offer["id"].text() + " ";
    EXPECT_EQ(shown, expected) << offers;
  }
}

TEST(ShopRules, WhatIsSoldOnceIsChosenOnce) {
  for (const auto& [item, most] : {std::pair{31, 1}, {36, 1}, {14002, 999}}) EXPECT_EQ(mostAtOnce(item), most) << item;
}

TEST(ShopRules, APurchaseNamesTheWishItCameFrom) {
  const Source wish{.screen = UI_TYPE::HERO, .way = WAY_TYPE::HERO_WASH, .more = "5"};
  const auto goal = [](int id) { return Json::map({{"type", "res"}, {"id", id}}); };
  // The wish is credited when there is no goal or when the goal is the thing bought. Wood bought
  // on the way to iron falls back to BUILDING and SHOP_NORMAL_BUY. The item is wood in all four
  // rows, whatever the wish was.
  const struct {
    Source wish;
    Json goal;
    int screen, way;
  } kCases[] = {{{}, {}, UI_TYPE::BUILDING, WAY_TYPE::SHOP_NORMAL_BUY},
                {wish, {}, UI_TYPE::HERO, WAY_TYPE::HERO_WASH},
                {wish, goal(WOOD), UI_TYPE::HERO, WAY_TYPE::HERO_WASH},
                {wish, goal(IRON), UI_TYPE::BUILDING, WAY_TYPE::SHOP_NORMAL_BUY}};
  for (const auto& [from, towards, screen, way] : kCases) {
    const Source source = sourceFor(from, towards, WOOD);
    EXPECT_EQ(source.screen, screen);
    EXPECT_EQ(source.way, way);
    EXPECT_EQ(source.item, WOOD);
  }
}

TEST_F(ShopTest, SpecialOffersAreFreeForAVoucherOrForGold) {
  enterCity();
  visit(Shelf::OFFERS);
  const int64_t silver = getItemNum(SILVER), wood = getItemNum(WOOD), gold = getItemNum(GOLD);
  buy("lv_list", "银币");
  EXPECT_EQ(sent("buyVipShopItemFree"), Json::array({SILVER, 1}));
  EXPECT_EQ(getItemNum(SILVER), silver + 500000);

  const int voucher = ConfigData::row("vip_shop", WOOD)["free_buy_itemid"].as<int>();
  const int64_t vouchers = getItemNum(voucher);
  tap(row("lv_list", "木材")["btn_buy"]);
  // The count starts at 1 and ten more would make 11, but it stops at the number of vouchers held.
  tap("btn_more10");
  EXPECT_EQ(text("lbl_count"), std::to_string(vouchers));
  tap("btn_buy");
  pass(0.5);
  EXPECT_EQ(getItemNum(WOOD), wood + 500000 * vouchers);
  EXPECT_EQ(getItemNum(voucher), 0);
  EXPECT_EQ(getItemNum(GOLD), gold);

  buy("lv_list", "银币", {"btn_more", "btn_buy"});           // six at the VIP price have gone, and two more
  EXPECT_EQ(sent("buyVipShopItemGold"), Json::array({SILVER, 2}));
  // The normal price rises by 10 with each purchase: 50 and 60 for these two, and the row then
  // asks 70 for the next.
  EXPECT_EQ(getItemNum(GOLD), gold - 50 - 60);
  EXPECT_EQ(row("lv_list", "银币")["lbl_price"].text(), "70");
  EXPECT_EQ(told, 3);

  Time::advance(static_cast<double>(Time::nextMidnight(getSvcTime()) - getSvcTime()));
  // The clock has jumped to midnight without an update; these seconds let the game notice the new
  // day before the next tap.
  pass(4);
  buy("lv_list", "银币");                                    // another one is free with the new day
  EXPECT_EQ(times("buyVipShopItemFree"), 3);
}

TEST_F(ShopTest, WhatIsBoughtIsUsedAtOnce) {
  enterCity();
  visit(Shelf::OFFERS, 215);
  const int64_t held = getItemNum(17204);
  buy("lv_list", ConfigData::row("vip_shop", 215)["name"].text());       // the free one
  EXPECT_EQ(getItemNum(17204), held + 1);
  // Buys a second one and uses one in the same go, so the stock stays at held + 1.
  buy("lv_list", ConfigData::row("vip_shop", 215)["name"].text(), {"btn_use"});
  EXPECT_EQ(sent("useItem"), Json::array({17204, 1}));
  EXPECT_EQ(getItemNum(17204), held + 1);
  EXPECT_EQ(told, 2);
}

TEST_F(ShopTest, AShortageLeadsToWhatIsMissingAndBack) {
  enterCity();
  remedy({WOOD}, {.screen = UI_TYPE::HERO, .then = [this] { ++told; }});
  pass(0.1);
  tap("btn_yes");
  pass(0.7);
  EXPECT_TRUE(row("lv_list", "木材").has("science")) << "a light around it";
  EXPECT_FALSE(row("lv_list", "粮草").has("science"));
  buy("lv_list", "木材", {"btn_buy"});
  EXPECT_EQ(told, 1);
}

TEST_F(ShopTest, NobodyLosesAutomaticBuildingByBuyingMore) {
  enterCity();
  visit(Shelf::OFFERS, 100);
  buy("lv_list", "自动建造", {"btn_buy"});
  EXPECT_TRUE(says("当前仍有自动升级x30，无法继续购买"));
  // The purchase is turned down before a request goes out; a refusal by the server would leave the
  // count at 1.
  EXPECT_EQ(times("buyVipShopItemGold"), 0);
}

TEST_F(ShopTest, ATalentGoesOnFromItsEnd) {
  enterCity();
  visit(Shelf::OFFERS, 337);
  const auto end = [] {
    return rows::find(Uinfo::getInfoFromLocal(InfoType::PLAYER)["vip_talent"], "talent_type", VIP_TALENT_TYPE::ARMY_SPEED)["ts"].whole();
  };
  const int64_t before = end();
  EXPECT_TRUE(UinfoInterface::checkVipTalentActive(VIP_TALENT_TYPE::ARMY_SPEED));
  buy("lv_list", "军曹官(效果已激活)", {"btn_buy"});
  // A day of 86400 seconds is added to the old end, not to the present moment, so the time still
  // running isn't lost.
  EXPECT_EQ(end(), before + 86400);
}

TEST_F(ShopTest, VouchersAreKeptForWhoWouldRatherPay) {
  enterCity();
  visit(Shelf::OFFERS);
  const auto note = [this] { return says("木材购买符(3)"); };
  EXPECT_TRUE(note());
  tap("btn_use_first");
  pass(0.3);
  EXPECT_EQ(sent("changWayBuy"), Json::array({1}));
  EXPECT_FALSE(note());
  // Has to come after the first tap, whose success hid the note. The second switch is refused, so
  // the note must stay hidden.
  answer("changWayBuy", refuse("稍后再试"));
  tap("btn_use_first");
  pass(0.3);
  EXPECT_TRUE(says("稍后再试"));
  EXPECT_FALSE(note()) << "as the server has it";
}

TEST_F(ShopTest, APackIsBoughtOnce) {
  enterCity();
  visit(Shelf::GIFTS);
  const int64_t gold = getItemNum(GOLD), sand = getItemNum(13002);
  // The same widget is read before and after the purchase: a bought pack stays in its place with
  // its buttons exchanged, and gives way to the next only when the shop is opened again.
  const Widget pack = cell("lv_list", 1);
  tap(pack["btn_buy"]);
  EXPECT_TRUE(says("是否花费120元宝购买建设礼包"));
  tap("btn_yes");
  pass(0.5);
  EXPECT_EQ(getItemNum(GOLD), gold - 120);
  EXPECT_EQ(getItemNum(13002), sand + 10);
  EXPECT_TRUE(pack["btn_has_buy"].shown());
  EXPECT_FALSE(pack["btn_buy"].shown());
  scrollTo(part("lv_list"), 5, 6);                         // past the looks of castles
  pass(0.1);
  tap(cell("lv_list", 5)["btn_buy"]);                      // of his VIP level
  tap("btn_yes");
  pass(0.5);
  EXPECT_EQ(sent("buyVipGift"), Json::array({12}));
  EXPECT_TRUE(cell("lv_list", 6)["lbl_vip"].shown());
  DialogManager.closeAllDialog();
  visit(Shelf::GIFTS);
  EXPECT_EQ(cell("lv_list", 1)["lbl_title"].text(), "打造礼包");
}

TEST_F(ShopTest, PacksOpenWhatBuildingsSayOfThem) {
  enterCity();
  asPlayer([](server::Player& player) {
    // Bought packs and opened functions are emptied first, so that a function found open below
    // comes from a pack bought here.
    player.setData("getUserConstFuncInfo", Json::array());
    player.setData("getVipGiftBuyInfo", Json::map({{"boughtGift", Json::array()}, {"boughtLvs", ""}}));
  });
  constexpr std::pair<int, int> kPacks[] = {{2, VIPFUNC::FOOT}, {3, VIPFUNC::CAVALRY}, {4, VIPFUNC::ARCHER}, {5, VIPFUNC::TECH_RESEARCH}};
  for (const auto& [pack, function] : kPacks) {
    ask(session(), Request("buyVipGift", pack));
    // The purchase skips the dialog, so the client's copy of the functions has to be fetched
    // before isVipFuncOpen can see the change.
    refetch(session(), {InfoType::USER_CONST_FUNC});
    pass(0.2);
    EXPECT_TRUE(UinfoInterface::isVipFuncOpen(function)) << pack;
  }
}

TEST_F(ShopTest, GoodsCostWhatTheShelfSays) {
  enterCity();
  visit(Shelf::MILITARY);
  const int64_t gold = getItemNum(GOLD), held = getItemNum(11006);
  EXPECT_TRUE(row("sv_list", "八小时免战牌")["img_off"].shown());
  buy("sv_list", "八小时免战牌", {"btn_more", "btn_buy"});
  EXPECT_EQ(sent("buyGoldShopSellsByCount"), Json::array({11006, 2}));
  EXPECT_EQ(getItemNum(GOLD), gold - 128);
  EXPECT_EQ(getItemNum(11006), held + 2);
}

TEST_F(ShopTest, ARobeIsBoughtForTokens) {
  constexpr int kHero = 2000305, kTokens = 68;
  enterCity();
  showDialog("HeroFace", kHero);
  tap(cell("list", 3)["btn_shop"]);
  pass(0.5);
  const auto attack = [] { return HeroOperate::getHeroByHid(kHero).row["h_atk"].whole(); };
  const int64_t tokens = getItemNum(kTokens), before = attack();
  buy("skin_list", "聂无双-赤焰", {"btn_yes"});
  EXPECT_EQ(getItemNum(kTokens), tokens - 30);
  EXPECT_TRUE(HeroOperate::hasSkin(kHero, 1));
  // More than 120 is asked for: a robe that added a flat 120 and nothing else would fail here.
  EXPECT_GT(attack(), before + 120);                       // its aptitude, too
  DialogManager.closeAllDialog();
  visit(Shelf::ROBES);
  buy("skin_list", "萧承影", {"btn_yes"});
  EXPECT_TRUE(says("所需锦绣不足"));
}

TEST_F(ShopTest, ABeginnerIsToldWhatHeLacks) {
  enterCity("beginner");
  visit(Shelf::ROBES);
  EXPECT_TRUE(says("60级以后开放皮肤商店"));
  visit(Shelf::LAST_SEEN);
  buy("lv_list", "银币", {"btn_more10", "btn_buy"});
  EXPECT_TRUE(says("主公，您的元宝不足！"));
  EXPECT_EQ(times("buyVipShopItemGold"), 0);
}

TEST_F(ShopTest, PointsOfFriendshipBuyGoods) {
  enterCity();
  showDialog("ScoreShop");
  pass(0.3);
  const int64_t pills = getItemNum(14009);
  buy("list_shop", "小经验丹", {"btn_more10", "btn_buy"});
  // The count goes from 1 to 11 and each piece brings five pills, hence 55 below. The request
  // names the goods by 1, not by the item's id 14009.
  EXPECT_EQ(sent("buyPointShopItemByCount"), Json::array({1, 11}));
  EXPECT_EQ(getItemNum(14009), pills + 55);
  EXPECT_TRUE(says("您当前拥有的积分：100"));
  buy("list_shop", "桂花酿");                                 // the last of two
  EXPECT_TRUE(says("您当前拥有的积分：70"));
  EXPECT_EQ(cell("list_shop", 3)["lbl_name"].text(), "求贤帖");
  buy("list_shop", "求贤帖");
  EXPECT_TRUE(says("积分不足"));
}

TEST_F(ShopTest, ACodeBringsItsGiftOnce) {
  enterCity();
  showDialog("Cdkey");
  // The first round succeeds only if the space and the line break around the code are dropped on
  // the way.
  machine().clipboard = [] { return std::string(" KELVORA\n"); };
  tap("btn_copy");
  const int64_t gold = getItemNum(GOLD);
  // The gold was noted before both rounds, so the second expects the same 200 on top and not 400.
  for (const char* answer : {"获得：元宝*200", "兑换码已使用"}) {
    tap("btn_use");
    pass(0.3);
    EXPECT_TRUE(says(answer));
    EXPECT_EQ(getItemNum(GOLD), gold + 200);
  }
}

}  // namespace
