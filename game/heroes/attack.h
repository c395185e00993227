#pragma once
#include "engine/json.h"
#include "game/core/scope.h"

// All that heroes are sent to, from the set-up in which the player chooses them.
enum class AttackKind {
  Camp,                                                    // bandits and others who stand on the map
  LandWar,                                                 // for a field of the centre
  LandWarJoined,
  LandWarDefended,
  Help,                                                    // they defend a castle or a town of his state
  CityWar,
  CityWarJoined,
  StateWar,                                                // his side follows from the state that has begun it
  CapitalWar,
  WorldBoss,
};

struct AttackOrder {
  AttackKind kind{};
  Json land{};                                             // the record of the target; of a state war or a boss theirs
  Json group{};                                            // that they join
  int64_t begins = 0;                                      // when that fights: who is still on his way comes too late
  Fn done{};                                               // they are on their way
};
void attack(const AttackOrder&);
