/*
 * Reads the platform's price information once, when constructed, and answers from that copy: the
 * rows for gold, an amount as text, and the price of a pack.
 */
#include "game/shop/price_list.h"

#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/platform/platform.h"

PriceList::PriceList() : all(Json::parse(Platform::callNativeSelfFunc("getPriceInfo").text())) {}

std::vector<Json> PriceList::gold() const {
  const Json prices = all["price"];
  std::vector<Json> rows(prices.begin(), prices.end());
  // By the second element downwards, hence the minus, then by price upwards: kind 2 at 30 comes
  // before kind 1 at 6, and that before kind 1 at 30.
  std::ranges::stable_sort(rows, {}, [](const Json& row) { return std::pair(-row.el(2).whole(), row.el(1).whole()); });
  return rows;
}

std::string PriceList::text(int64_t money) const {
  constexpr std::string_view kPlace = "%d";
  const std::string tag = all["tag"].text(), number = std::to_string(money);
  const size_t place = tag.find(kPlace);
  // A tag of "$%d" and 30 make "$30"; without the placeholder only the number is left.
  return place == std::string::npos ? number : tag.substr(0, place) + number + tag.substr(place + kPlace.size());
}

std::optional<PriceList::Pack> PriceList::pack(const Json& offer) const {
  enum Kind { ByType = 1, ByRatio };
  constexpr int kGoldUnit = 10;                            // as the server counts gold in orders
  const Json gift = all["gift"];
  if (gift["type"].whole() == ByRatio) {
    // With a ratio of 0.5, 60 gold make 60 * 10 * 0.5 = 300.
    const auto price = [&](const char* gold) { return rounded(offer[gold].real() * kGoldUnit * gift["ratio"].real()); };
    return Pack{price("sell_gold"), price("max_gold")};
  }
  if (gift["type"].whole() == ByType)
    for (const Json& row : gift["price"])
      if (row.el(2) == offer["type"]) return Pack{row.el(1).whole(), row.el(4).whole()};
  // No matching row or another type gives no price, and the caller has to do without the pack.
  return {};
}
