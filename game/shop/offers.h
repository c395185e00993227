#pragma once
#include "game/items/items.h"

// Something on a shelf for some currency, one of three in a row: the layout "offer".
struct Offer {
  int id = 0;
  Item goods{}, price{};
  bool isSold = false;                                     // it stays there under a stamp
  std::string tag{};                                       // a word over it, in place of its count
};
void drawOffer(const Widget& cell, const Offer&);          // a touch of the thing explains it; its price stands on btn_buy
