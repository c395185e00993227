#pragma once
#include <initializer_list>

#include "server/player.h"

namespace server {

// What a player does, told once by whoever lets him do it: did(player, Deed::BeatBandits, level). Tasks, activities and rankings count it.
namespace Deed {
enum Id : int {
  // Kinds of cfg_guide.
  Forged = 30,                                             // of: the piece
  TookTown = 35,                                           // its level
  Gathered = 1000,
  BeatBandits = 1006,                                      // their level
  Recruited = 1007,                                        // the troop
  DidBranch = 1015,
  HurriedRecruits = 100003,
  Levied = 100004,
  // What no task asks for.
  Paid = 200000,                                           // the item: of gold and iron, so much
  Charged,                                                 // gold that he has bought
  WonMission,                                              // of the campaign
  WonDuel,                                                 // in the arena
  BeatLord,                                                // the level of his castle
  BeatTown,                                                // its level: fought for it and won, whoever has it now
  WonStateWar,
  Served,                                                  // a Service
  Washed,                                                  // the piece
  BoughtIron,
  BeatEasily                                               // bandits, with few losses; their level
};
}
void did(Player&, int deed, int64_t of = 0, int64_t count = 1);
int64_t didOf(const Player&, int deed, int64_t of);        // in all his time
int64_t didInAll(const Player&, int deed);                 // whatever it was of
int64_t chargedToday(const Player&);                       // gold
int64_t didSince(const Player&, int64_t time, int deed, const std::function<bool(int64_t of)>& counts = {});   // from that day on, for weeks

// Who wants to count something himself, or to give something for it, listens:
//   const Hears lanterns{{Deed::BeatBandits, Deed::WonDuel}, [](Player& player, const Told& told) { ... }};
struct Told {
  int deed;
  int64_t of, count;
};
struct Hears {
  using Act = std::function<void(Player&, const Told&)>;
  Hears(std::initializer_list<Deed::Id>, Act);
};

}  // namespace server
