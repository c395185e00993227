#pragma once
#include "game/items/items.h"

// What the treasure bowl holds today: eight bags and an offer for gold. From time to time he may open a bag, and one of it all he may buy.
struct Bowl {
  enum State { Closed, Open, Bought };
  struct Bag {
    Item item{};
    int64_t price = 0;                                     // in silver; of the offer in gold
    int state = Closed;
  };
  std::vector<Bag> bags{};
  Bag offer{};
  int64_t opens = 0;                                       // from then on he may open the next bag
  bool bought = false;
  bool tomorrow = false;                                   // the bags are open, and show in no order what there will be the next day

  Bag bag(int slot) const { return slot > 0 && slot <= std::ssize(bags) ? bags[static_cast<size_t>(slot - 1)] : Bag(); }
  bool canOpen(int64_t now) const { return !bags.empty() && !tomorrow && opens <= now; }
};
Bowl readBowl(const Json& record);                         // without bags: it says nothing

Bowl& todaysBowl();                                        // as the server told last; asked for while the session loads
