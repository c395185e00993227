#pragma once
#include "game/wars/capital_war.h"

// What a hero can be told to do on the field of the capital war.
struct WarOrder {
  enum Kind { Go, Attack, Return, Sneak, Duel } kind{};
  int base = 0;                                            // where to; for a duel where he stands
  bool operator==(const WarOrder&) const = default;
};
struct WarOrderLook {
  const char *caption, *style;                             // of its button
  int64_t price;                                           // gold
  const char* question;                                    // before it is paid
};
const WarOrderLook& lookOf(WarOrder::Kind);
std::vector<WarOrder> ordersAt(int base, int state, const WarBases&);   // of a lord of that state, whose hero stands there
void give(Scope&, const WarHero&, WarOrder, Fn answered);  // asks before it costs anything

// For gold, wherever he stands: new soldiers for one who has lost all of his, and an assault at once by one who waits.
void rescue(Scope&, const WarHero&, const char* question = "花费{2}元宝救援武将  {1}");   // {1}: his name, {2}: the price
void charge(Scope&, const WarHero&);
