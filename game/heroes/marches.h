#pragma once
#include <optional>
#include <vector>

#include "game/config/spot.h"
#include "game/core/scope.h"
#include "game/net/ask.h"

namespace EventName {
inline constexpr Event MARCHES_CHANGED{"marches_changed"}; // his own, or those against his castle
}

// What the player's heroes do on the map of the world, in one form whatever the server calls it.
enum class MarchKind { Attack, Help, Guard, Gather, StateWar, CityWar, Activity, Capital };
struct March {
  enum Phase { Out, Back, There, Mustering, Unknown };     // Mustering: they wait for others before they go
  struct Leg {                                             // on which they are now
    Spot from{}, to{};
    int64_t start = 0, end = 0;
    std::vector<Spot> points{};                            // where the way turns, with both ends
  };
  MarchKind kind{};
  Phase phase = Out;
  std::vector<int> heroes{};
  std::optional<Spot> aim{};                               // where they are to act
  int64_t until = 0;                                       // then comes the next phase
  std::optional<Leg> leg{};
  Json row{};                                              // as the server told it: its ids go back as they came

  Json group() const { return row["gtid"]; }               // with which they march
  Json team() const { return row["teamid"]; }              // of the player in it
};
std::vector<March> readMarches(const Json& groups);        // as "getMyHeroBattleInfo" lists them

const std::vector<March>& marches();
const std::vector<March::Leg>& attacks();                  // by other players, on his castle; without times
bool hasArrived(int hero);                                 // with a group, and waits there for the fight
void fetchMarches(Fn then = {});                           // the server tells of most changes by itself

// The questions that change a march. How: 1 or 2 by the first or second item for it, 3 or 4 the same bought for gold, 5 free.
Request hurry(const March&, int how);
Request recall(const March&, int how);
