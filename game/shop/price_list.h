#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/json.h"

// What gold and packs cost in real money, as the program that hosts the client says.
class PriceList {
 public:
  struct Pack {
    int64_t money = 0, full = 0;                           // what is charged, and what it would cost otherwise
  };
  PriceList();                                             // asks for it anew

  std::vector<Json> gold() const;                          // rows for Platform::buyItem(): the month card, then the cheaper before the dearer
  std::string text(int64_t money) const;                   // "￥30"
  std::optional<Pack> pack(const Json& offer) const;       // nothing: it isn't sold here

 private:
  Json all;
};

constexpr int kMonthCard = 2;                              // the kind of a row; all others are gold
