#pragma once
#include <functional>
#include <vector>

#include "game/config/ids.h"
#include "server/player.h"

namespace server {

// A war that several armies fight together: states for a town, players for a castle or against a snowman. It is fought for all to see, and kept by
// one player, who reckons it; the others find it under a number of its own.
struct War {
  Json row{};
  explicit operator bool() const { return static_cast<bool>(row); }
  int64_t id() const { return row["gtid"].whole(); }
  BATTLE_TYPE::Id kind() const { return row["g_type"].as<BATTLE_TYPE::Id>(); }
  Json aim() const { return row["aim_pos"]; }              // a castle id
  int landType() const { return row["land_type"].as<int>(); }    // of what stands there
  int64_t lord() const { return row["uid"].whole(); }      // who has begun it; 0: a state
  int64_t state() const { return row["state"].whole(); }   // that attacks
  int64_t attacked() const { return row["def_uid"].whole(); }    // the lord of the castle
  int64_t begun() const { return row["create_ts"].whole(); }
  int64_t end() const { return row["end_ts"].whole(); }    // then it is fought; others may come until then
};

std::vector<War> warsOf(const Player&);                    // his own, and those of others around him
War warWith(const Player&, const Json& id);                // one of them; without a row when it is over
War warFor(const std::vector<War>&, const Json& castleId); // the first; without a row when nobody fights for it
void joinWars(Player&);                                    // who is new finds the wars of those who have come before: none is there twice

// What its keeper does with it.
std::vector<War> ownWars(const Player&);
void keepWar(Player&, const War&);
void dropWar(Player&, const War&);
struct Kept {
  Player& keeper;
  War war{};                                               // as he knows it
};
Kept keptBy(Player&, const War&);
std::vector<Player*> fellowPlayers(const Player&);         // lords of other accounts, in the same world
War asShared(const Player& keeper, War);                   // as they know it
void eachLord(Player& keeper, const War&, const std::function<void(Player& lord, const War& his)>&);   // he, then they

}  // namespace server
