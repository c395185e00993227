#pragma once
#include <functional>
#include <map>
#include <optional>

#include "game/config/spot.h"
#include "game/items/castle_orders.h"
#include "game/net/ask.h"

// The player's castle moves: by one of three orders that he has, or pays with gold.
namespace CastleMove {
Request request(Way, Payment, std::optional<Spot> = {});   // books all that changes with it. EventName::CASTLE_MOVED shows him the new place
OnReply keepCastle(int element);                           // for whatever else moves it: the element is its new castle id
// How many orders one move takes, by item, while his castle is under attack in an imperial season. Without a price it is one.
std::map<int, int64_t> prices();
std::function<bool()>& isAttacked();                       // whoever knows of marches tells
}  // namespace CastleMove
