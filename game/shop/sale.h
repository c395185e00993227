#pragma once
#include <vector>

#include "engine/json.h"

// A special offer, as the server tells it. What it is about stands in "vip_shop", under the same number.
struct SaleOffer {
  Json row{};

  int64_t id() const { return row["id"].whole(); }
  int64_t end() const { return row["endts"].whole(); }     // of what helps for a time, and was bought before
  bool runs() const;
};

// On what terms the next piece of one is sold.
enum class SaleMode { Voucher, Free, VipPrice, Talent, Normal };
struct SaleTerms {
  SaleMode mode{};
  int64_t price = 0;
  int64_t left = 0;                                        // how many more on the same terms
};
SaleTerms saleTerms(const Json& offer, int vip, int64_t vouchers);   // vouchers: 0 for who would rather pay gold
int64_t vipPriceFunc(const Json& offer, int64_t count, int vip);   // of so many: with vip_buy and normal_buy of today
int64_t vipAllowance(const Json& sale, int vip);           // how many he may buy at the VIP price; sale: a row of "vip_shop"
bool isTalent(int64_t item);                               // helps for a time, and lies in no bag

std::vector<Json> offersFor(const Json& offers, int vip);  // those that he is shown
