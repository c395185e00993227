#pragma once
#include "game/ladies/lady.h"

// A lady who could serve a hero.
struct Candidate {
  Lady lady{};
  bool recommended = false;                                // he is the one whom she strengthens
  bool callable = false;                                   // the player has enough of her tokens
  bool owned = false;
};
std::vector<Candidate> candidatesFor(int hero, const Json& owned, const Json& tokens);   // in the order of the list
