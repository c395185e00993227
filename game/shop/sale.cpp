/*
 * Joins the server's counters for a special offer with the "vip_shop" row of the same id, to find
 * its terms and prices and whether the player is shown it. saleTerms() settles the next piece,
 * vipPriceFunc() adds up a whole purchase, and both rest on vipAllowance(). Nothing is kept
 * between calls.
 */
#include "game/shop/sale.h"

#include "game/config/config_data.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/items/item.h"
#include "game/player/player_ids.h"

bool SaleOffer::runs() const { return end() > getSvcTime(); }

bool isTalent(int64_t item) { return item == VIP_TALENT_TYPE::ARMY_SPEED || item == VIP_TALENT_TYPE::EMPLY_SPEED; }

int64_t vipAllowance(const Json& sale, int vip) {
  // One limit for each VIP level from 0: with "0|2|5" level 2 may buy 5, and a level beyond the
  // list none.
  const std::vector<int64_t> limits = numbers(sale["vip_max_buy"].text(), '|');
  const auto level = static_cast<size_t>(vip);
  return level < limits.size() ? limits[level] : 0;
}

int64_t vipPriceFunc(const Json& offer, int64_t count, int vip) {
  const Json row = ConfigData::row("vip_shop", offer["id"].whole());
  const int64_t price = row["vip_gold"].whole();
  const int64_t cheap = std::clamp<int64_t>(vipAllowance(row, vip) - offer["vip_buy"].whole(), 0, count);
  int64_t sum = times(price, cheap);
  // With vip_gold 10, gold_inc 5, max_gold 30, normal_buy 1 and one cheap piece left, three cost
  // 10 + 20 + 25 = 55.
  for (int64_t i = 1; i <= count - cheap; ++i)
    sum = plus(sum, std::min(row["max_gold"].whole(), plus(price, times(row["gold_inc"].whole(), plus(offer["normal_buy"].whole(), i)))));
  return sum;
}

SaleTerms saleTerms(const Json& offer, int vip, int64_t vouchers) {
  const Json row = ConfigData::row("vip_shop", SaleOffer{offer}.id());
  // The order decides: a voucher goes before a free piece, and that before the VIP price.
  if (row["free_buy_itemid"].whole() > 0 && vouchers > 0) return {SaleMode::Voucher, 0, vouchers};
  const int64_t free = row["vip_free_buy"].whole() - offer["vip_free_buy_count"].whole();
  if (row["vip_free_level"].whole() <= vip && free > 0) return {SaleMode::Free, 0, free};
  const int64_t cheap = vipAllowance(row, vip) - offer["vip_buy"].whole();
  return {cheap > 0                    ? SaleMode::VipPrice
          : isTalent(Item::of(row).id) ? SaleMode::Talent
                                       : SaleMode::Normal,
          vipPriceFunc(offer, 1, vip), std::max<int64_t>(0, cheap)};
}

// Of the talents that run out by themselves only the running one shows, or all that his VIP level opens.
std::vector<Json> offersFor(const Json& offers, int vip) {
  constexpr int64_t kAlone[] = {314, 315}, kTalents[] = {316, 317, 318};
  std::vector<Json> all, resting;
  for (const Json& offer : offers) {
    const int64_t id = SaleOffer{offer}.id();
    const bool runs = SaleOffer{offer}.runs();
    (!runs && std::ranges::count(kTalents, id) ? resting : all).push_back(offer);
    if (runs && std::ranges::count(kAlone, id)) return all;
  }
  // At VIP 11 the clamp gives 2, so the resting talents are added only if exactly two came.
  if (std::ssize(resting) == std::clamp(vip - 9, 0, 3)) all.insert(all.end(), resting.begin(), resting.end());
  return all;
}
