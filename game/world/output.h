#pragma once
#include "game/items/item.h"
#include "game/state/season.h"
#include "game/world/land.h"

// What a town that a state holds makes for its people, and how far it is. The panel on the map and the levy follow one rule.
struct CastleOutput {
  Items goods{};                                           // some of which will come
  Items cost{};                                            // of a levy; none for what is special
  int64_t start = 0, end = 0;                              // of the time that it takes
  int64_t offered = 0;                                     // from then on the map calls him
  bool isOffered = false, isReady = false;
  bool isSpecial = false;                                  // something rare in a few shares, for whoever comes first
  int64_t shares = 0;                                      // that are left; below 0 nobody counts them
};
CastleOutput outputAt(const Json& castle, const Land&, const Season&, int64_t now);   // castle: the answer to "getCastleInfo"

Items kindsOf(const Json& ids);                            // "30001,11004"; what nobody knows is left out
bool isHastened();                                         // a buff of the server makes it faster
