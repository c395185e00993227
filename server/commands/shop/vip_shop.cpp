// The special offers and the packs of the shop, at the prices of the player's VIP level.
#include "engine/time.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/net/pushes.h"
#include "game/player/player_ids.h"
#include "game/shop/sale.h"
#include "server/bonuses.h"
#include "server/deeds.h"
#include "server/language.h"
#include "server/purse.h"
#include "server/talk.h"
#include "server/today.h"

namespace server {
namespace {

// Runs the daily offers, the VIP packs and the castle looks that are sold beside them. offersOf()
// rebuilds the day's offers from the configuration and the stored counts, and both ways of buying
// start from it, so that they work with today's numbers. They settle the payment, raise the counts
// in the offer and pass it to deliver(), which hands out the goods and stores the offer. Packs
// take a path of their own through packsNow() and sellPack().
constexpr const char* kOffers = "getVipShopInfo";          // what he has bought of each today, and how long it helps
constexpr const char* kPacks = "getVipGiftBuyInfo";        // the special ones that are left, and the VIP levels whose own he has bought
constexpr int64_t kAutoBuild = 23;

int vipOf(const Player& player) { return player.profile().vip(); }
int64_t endOf(const Player& player, int64_t talent) {
  return rows::find(player.data("getPlayerInfo")["vip_talent"], "talent_type", talent)["ts"].whole();
}

// Officers for recruits and for marches, while they serve, as the barracks and the map show them.
Json officers(const Player& player, int64_t talent) {
  constexpr int64_t kHalfAsMany = 314;                     // as all of them do: see talent_soldier_rate
  const int64_t end = endOf(player, talent);
  if (end <= player.now()) return Json::array();
  return Json::array(
      {talent == VIP_TALENT_TYPE::EMPLY_SPEED ? Json::map({{"type", kHalfAsMany}, {"ts", end}}) : Json::map({{"talent_type", talent}, {"ts", end}})});
}

// Talents are not goods to be held but times that run. The new end goes to three places: the
// player's talents, the offer, which deliver() stores later, and the push to the client.
void prolong(Player& player, Json& offer, int64_t talent, int64_t seconds) {
  // Time that is left is kept: with an end at 5000, now 4000 and 3600 seconds more it becomes
  // 8600. If the end was 3000, it counts from now and becomes 7600.
  const int64_t end = std::max(player.now(), endOf(player, talent)) + seconds;
  player.change("getPlayerInfo/vip_talent", "talent_type", talent, [&](Json& own) { own.set("ts", end); });
  offer.set("endts", end);
  // Has to follow the change above, since officers() reads the end back from the player's data.
  player.push(talent == VIP_TALENT_TYPE::EMPLY_SPEED ? EventName::USER_SOLDIERMILITARYBUFF_PUSH : EventName::USER_SOLDIERMUNITIONBUFF_PUSH,
              officers(player, talent).write());
}

// Relies on the permits' numbers lying together between these two; another item with a number in
// between would count as a permit.
bool isPermit(int64_t item) { return item >= VIPFUNC::FOOT && item <= VIPFUNC::EQUIP_MODEL_BACK; }
bool hasPermit(const Player& player, int64_t item) { return rows::find(player.data("getUserConstFuncInfo"), "type", item)["value"].flag(); }

int64_t amountOf(const Player& player, const Json& row) {  // what one purchase brings
  constexpr int64_t kGuards = 39, kThousand = 1000;
  const int64_t item = row["itemid"].whole();
  switch (item) {
    case SILVER:
    case WOOD:
    case FOOD:
    case IRON: return supplyOf(player, item);
    // A thousandth of the silver supply, but at least 10: 25000 silver makes 25, while 4000 would
    // make 4 and is raised to 10.
    case PRESTIGE: return std::max<int64_t>(10, supplyOf(player, SILVER) / kThousand);
    case kAutoBuild: return 20;
    case kGuards: return 10;
    // For troops the last digit of the row's id tells how many thousands: id 12 brings 2000.
    // Whatever is neither listed here nor troops comes singly.
    default: return troopOfItem(item) ? row["id"].whole() % 10 * kThousand : 1;
  }
}

// "1|from|to,..": levels of the lord
bool isFor(const Player& player, const Json& row) {
  const int64_t level = player.profile().level();
  return std::ranges::any_of(fields(row["condition"].text(), ','), [level](const std::string& range) {
    const std::vector<int64_t> levels = numbers(range, '|');
    return levels.size() == 3 && levels[1] <= level && level <= levels[2];
  });
}

// What stands there today. Whatever was bought yesterday is cheap again, what has run out can begin anew, and what he has for good is gone.
Json offersOf(Player& player) {
  constexpr int64_t kLast[] = {314, 315};                  // behind them, while they run, nothing shows
  const Json kept = player.data(kOffers);
  // Until the first list has been made there is no day of sale, and the player's first day stands
  // in for it.
  const Json last = player.world["saleDay"] ? player.world["saleDay"] : player.world["firstDay"];
  const bool isNewDay = Time::midnight(last.whole()) != Time::midnight(player.now());
  Json all = Json::array(), below = Json::array();
  for (const Json& row : ConfigData::rows("vip_shop")) {
    if (!isFor(player, row) || hasPermit(player, row["itemid"].whole())) continue;
    // What is stored is matched by id, so counts and running times outlive the rebuilding. A row
    // skipped above is missing from the new list, and what was stored for it goes too.
    Json offer = rows::find(kept, "id", row["id"].whole());
    if (!offer) offer = Json::map({{"id", row["id"]}});
    offer.set("count", amountOf(player, row));
    if (offer["endts"].whole() <= player.now()) offer.remove("endts");
    if (isNewDay)
      for (const char* bought : {"normal_buy", "vip_buy", "vip_free_buy_count"}) offer.remove(bought);
    (std::ranges::count(kLast, row["id"].whole()) ? below : all).add(offer);
  }
  for (const Json& offer : below) all.add(offer);
  // Only after the comparison above; set earlier, it would make each day look like the one before
  // and the counts would never be cleared.
  player.world.set("saleDay", Time::midnight(player.now()));
  player.setData(kOffers, all);
  return all;
}

// The offer with what it has brought.
Json deliver(Player& player, Json offer, const Json& row, int64_t count, int64_t price) {
  // The offer's amount is for one purchase, so 3 purchases of 20 bring 60. An offer without an
  // amount counts as 1.
  const int64_t item = row["itemid"].whole(), all = std::max<int64_t>(1, offer["count"].whole()) * count;
  Json gain = Json::map({{"itemid", item}, {"count", all}});
  // Comes before give(), so that it cannot wipe out what this purchase brings.
  if (item == kAutoBuild) player.set("getAutoBuildingLvUpInfo", "left_count", 0);          // what was left is lost
  // A talent brings time instead of goods: 2 purchases of an hour each prolong it by 7200 seconds.
  if (isTalent(item))
    prolong(player, offer, item, count * row["item_effect_time"].whole());
  else
    gain = give(player, itemText(item, all)).el(1);
  if (item == IRON) did(player, Deed::BoughtIron, 0, count);
  // The last step, because the callers' counts and the end set by prolong() are in this offer and
  // would be lost if it were not put back.
  player.change(kOffers, [&](Json& offers) { rows::put(offers, "id", offer); });
  return ok(gain, price, offer);
}

void count(Json& offer, const char* field, int64_t more) { offer.set(field, offer[field].whole() + more); }

Json sell(Player& player, int64_t id, int64_t number) {
  constexpr int64_t kMost = 999;
  Json offer = rows::find(offersOf(player), "id", id);
  const Json row = ConfigData::find("vip_shop", id);
  // A permit is for good, so just one can be bought at once, and offersOf() leaves it out as soon
  // as he has it.
  if (!offer || !row || number < 1 || number > (isPermit(row["itemid"].whole()) ? 1 : kMost)) return refuse("无法购买");
  // Worked out before the counts are raised below, since it depends on the offer as it stood
  // before this purchase.
  const int64_t price = vipPriceFunc(offer, number, vipOf(player));
  if (!payGold(player, price)) return refuse("元宝不足");
  // How many of these still fall under the VIP allowance: with 5 allowed, 3 bought and 4 wanted, 2
  // count as cheap and 2 as normal. Should the allowance be smaller than what was bought, the
  // clamp makes it 0, not a negative number.
  const int64_t cheap = std::clamp<int64_t>(vipAllowance(row, vipOf(player)) - offer["vip_buy"].whole(), 0, number);
  count(offer, "vip_buy", cheap);
  count(offer, "normal_buy", number - cheap);
  return deliver(player, offer, row, number, price);
}

// For vouchers, or one of those that his VIP level has free.
Json sellFree(Player& player, int64_t id, int64_t number) {
  Json offer = rows::find(offersOf(player), "id", id);
  const Json row = ConfigData::find("vip_shop", id);
  if (!offer || !row || number < 1) return refuse("无法购买");
  // If he has chosen to pay with gold, his vouchers count as none and are spared; only what his
  // VIP level has free is left.
  const int64_t voucher = row["free_buy_itemid"].whole(), vouchers = player.data("getPlayerInfo")["is_cost_gold"].flag() ? 0 : held(player, voucher);
  const SaleTerms terms = saleTerms(offer, vipOf(player), vouchers);
  // One kind of payment must cover the whole number; vouchers and free purchases are not mixed to
  // reach it.
  if (terms.price > 0 || terms.left < number) return refuse("免费次数不足");
  // Vouchers are taken from what he holds. Free purchases are only counted in the offer, and that
  // count is cleared on the next day.
  if (terms.mode == SaleMode::Voucher)
    pay(player, itemText(voucher, number));
  else
    count(offer, "vip_free_buy_count", number);
  return deliver(player, offer, row, number, 0);
}

// The packs as he sees them. Looks of a castle that are for sale are special ones as well, each until it is his.
constexpr int64_t kFirstLook = 1000;
// The looks are added to the answer each time and not stored among the packs, so a look disappears
// by itself once he owns it.
Json packsNow(const Player& player) {
  constexpr int64_t kWorth = 2;
  Json packs = player.data(kPacks), special = packs["boughtGift"];
  for (const Json& look : player.world["getAllSkin"].el(3)) {
    const int64_t number = look["city_skin"].whole(), price = look["need"].whole();
    if (price <= 0 || rows::find(player.data("getAllSkin"), "city_skin", number)) continue;
    // Raised by 1000 to keep clear of the stored packs: look 12 is sold as 1012, and sellPack()
    // knows by this that it is a look.
    special.add(Json::map({{"id", kFirstLook + number},
                           {"type", 1},
                           {"desc", joined(ConfigData::row("city_skin", number)["name"].text(), "，武将更强")},
                           {"gift", itemText(CITY_SKIN, number)},
                           {"gift_price_show", kWorth * price},
                           {"gift_price_cost", price}}));
  }
  packs.set("boughtGift", special);
  return packs;
}

Json sellPack(Player& player, const Json& arguments) {
  const Json levels = player.data(kPacks)["boughtLvs"];
  const int64_t id = arguments.el(1).whole();
  // With a second argument the id names a special pack or a look; without one it is a VIP level
  // and the pack is that level's own. Looking through packsNow() makes sure that only what is on
  // show can be bought.
  const Json pack = arguments.el(2) ? rows::find(packsNow(player)["boughtGift"], "id", id) : ConfigData::find("vip", id);
  if (!pack || pack["gift"].text().empty() || (!arguments.el(2) && (id > vipOf(player) || rows::has(levels, id)))) return refuse("无法购买");
  const int64_t price = pack["gift_price_cost"].whole();
  if (!payGold(player, price)) return refuse("元宝不足");
  // A special pack is taken off the list, where a look is not found as it was never stored. A
  // level's pack is noted in a text with commas: "1,2" becomes "1,2,3" after level 3, and the
  // check above reads it.
  if (arguments.el(2))
    player.change(fmt::format("{}/boughtGift", kPacks), [&](Json& special) { rows::remove(special, "id", id); });
  else
    player.set(kPacks, "boughtLvs", levels.text().empty() ? std::to_string(id) : fmt::format("{},{}", levels.text(), id));
  if (arguments.el(2) && id > kFirstLook) whisper(player, "在世界地图上点自己的城，就能换上新样貌");
  return ok(give(player, pack["gift"]), price);
}

// Permits: to recruit or research while the house is being raised, and the like.
Gain permit(int item) {
  return {item, [item](Player& player, int64_t) {
            player.change("getUserConstFuncInfo", "type", item, [](Json& own) { own.set("value", 1); });
            return Json::map({{"itemid", item}, {"count", 1}});
          }};
}
const Gain permits[] = {permit(VIPFUNC::FOOT),          permit(VIPFUNC::ARCHER),    permit(VIPFUNC::CAVALRY),
                        permit(VIPFUNC::TECH_RESEARCH), permit(VIPFUNC::WORK_SHOP), permit(VIPFUNC::EQUIP_MODEL_BACK)};

const Command replies[] = {
    {"militaryBuffs", [](Player& player, const Json&) { return ok(officers(player, VIP_TALENT_TYPE::EMPLY_SPEED)); }},
    {"munitionBuffs", [](Player& player, const Json&) { return ok(officers(player, VIP_TALENT_TYPE::ARMY_SPEED)); }},
    {kOffers, [](Player& player, const Json&) { return ok(offersOf(player)); }},
    {"getVipInfo",
     [](Player& player, const Json&) {
       const Json record = player.data("getPlayerInfo");
       return ok(Json::map({{"vip", record["vip"]}, {"vip_exp", record["vip_exp"]}}));
     }},
    {"buyVipShopItemGold", [](Player& player, const Json& arguments) { return sell(player, arguments.el(1).whole(), arguments.el(2).whole()); }},
    {"buyVipShopItemFree", [](Player& player, const Json& arguments) { return sellFree(player, arguments.el(1).whole(), arguments.el(2).whole()); }},
    {kPacks, [](Player& player, const Json&) { return ok(packsNow(player)); }},
    {"buyVipGift", sellPack},
    {"changWayBuy",
     [](Player& player, const Json& arguments) {
       // sellFree() looks at this mark: while it is 1, vouchers are left alone.
       player.set("getPlayerInfo", "is_cost_gold", arguments.el(1).flag() ? 1 : 0);
       return ok();
     }},
};

}  // namespace
}  // namespace server
