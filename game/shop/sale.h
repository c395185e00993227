#pragma once
#include <vector>

#include "engine/json.h"

// On what terms the next piece of a special offer is sold. The offer is a row of the server, the rest stands in "vip_shop".
enum class SaleMode { Voucher, Free, VipPrice, Talent, Normal };
struct SaleTerms {
  SaleMode mode{};
  int64_t price = 0;
  int64_t left = 0;                                        // how many more on the same terms
};
SaleTerms saleTerms(const Json& offer, int vip, int64_t vouchers);   // vouchers: 0 for who would rather pay gold
bool isTalent(int64_t item);                               // helps for a time, and lies in no bag

std::vector<Json> offersFor(const Json& offers, int vip);  // those that he is shown
