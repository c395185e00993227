#pragma once
#include "game/core/memo.h"
#include "game/items/remedy.h"
#include "game/ui/widget.h"

// What the shelves of the shop know of the one who looks at them.
struct ShopVisit {
  Widget ui;
  Scope& shown;
  Source wish{};                                           // what he was sent here for; wish.then follows a purchase
  Json goal{};                                             // {type, id} of the goods to point at
  bool goldFirst = false;                                  // he keeps his vouchers
  bool arrives = true;                                     // the shelf has just been opened: it shows its top, or the goal
  Fn reload{};                                             // after a purchase
  Memo skip{shown};                                        // the question before a robe
};
Source sourceFor(const Source& wish, const Json& goal, int item);   // of a purchase: his wish, or the shop's own offer

// Each draws what the server says of its shelf, also after every purchase. The visit outlasts the drawing.
void drawSale(ShopVisit&, const Json& offers);
void drawPacks(ShopVisit&, const Json& bought);
void drawGoods(ShopVisit&, const Json& goods);
void drawRobes(ShopVisit&, const Json& robes);

void drawPackItem(const Widget& cell, const Item&);        // in a vip_item_gift2
