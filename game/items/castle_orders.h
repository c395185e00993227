#pragma once

// Orders by which a castle moves.
namespace CastleMove {
enum Way : int { Anywhere = 1, There = 2, FirstTime = 3, ToTheCentre = 4 };   // There: to the spot that he has chosen
enum Payment : int { Held = 1, Bought = 2 };
inline constexpr int kFirstOrder = 11000, kOrder = 11001, kOrderThere = 11002;   // items
}  // namespace CastleMove
