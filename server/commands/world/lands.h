#pragma once
#include <map>
#include <optional>
#include <set>

#include "game/world/land.h"
#include "server/commands/wars/wars.h"

namespace server {

// What stands on the fields of the world. Towns and castles have their places, camps and resources lie by a rule of x and y where the land allows
// it, so all players find the same; what a player has changed wins over that.
class Realm {
 public:
  explicit Realm(Player&);
  Json at(Spot) const;                                     // its record, as the map gets it; nothing on an empty field
  Json places() const;                                     // all towns and castles
  bool isFree(Spot) const;                                 // nothing stands in the way there
  bool takesCastle(Spot) const;                            // who wishes to settle there may: hills and roads make way for him, water doesn't
  std::optional<Spot> near(Spot) const;                    // a free field as close to that as there is, with some room around
  Spot anywhere(int area) const;                           // where that is so
  Json openField(Spot) const;                              // in the centre states fight even for what is empty, in an imperial season

 private:
  Json withWar(Json land) const;                           // and who fights for it

  Player& player;
  std::map<int64_t, War> wars;                             // by the castle id of where they are fought
  std::map<int64_t, Json> settled;                         // towns and castles, by castle id
  std::set<int64_t> built;                                 // every field that they cover
  std::set<int64_t> hidden;                                // above a castle, or under its name
  bool isImperial;                                         // the centre has cities of another kind
};

// What else the map shows of a lord's castle: const OnCastles calls{[](Json& castle, const Json& lord, const Player* played, int64_t now) { ... }};
struct OnCastles {
  using Add = std::function<void(Json& castle, const Json& lord, const Player* played, int64_t now)>;      // played: nobody when he is made up
  OnCastles(Add);
};

Spot placeNamed(const Json& castleId);                     // by a client: off the map unless it is the number of one there
Land landAt(Player&, const Json& castleId);               // what stands there; without a row on an empty field
void settleApart(Player&);                                 // where no other lord has his castle
Json areasOf(const Player&);                               // as the boss of the world has left them open
int64_t holderOf(const Player&, Spot town);                // the state that has it now
std::vector<Spot> lostTowns(const Player&, int64_t state); // which it had when the world began, and another has now
void holdField(Player&, Spot, const Json& state);          // it wins a field of the centre, or gives it up: 0

}  // namespace server
