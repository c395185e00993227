#pragma once
#include "engine/json.h"
#include "game/world/land.h"

// What a hero brings from a resource of the map, and how long he stays there. Ruins are visited: they have a treasure as well.
namespace Gathering {
bool isRuin(const Land&);
int item(const Land&);                                     // silver, wood, ..., or gold

struct Rates {
  int64_t most = 0, anHour = 0;                            // what the place has when it is full, and what he gathers there
  int level = 0;                                           // that he needs
};
Rates rates(const Land&);
int64_t hours(int quality);                                // as long as he can carry more
int64_t secondsFor(const Rates&, int64_t count);
int64_t secondsLeft(const Rates&, const Json& detail, int quality);   // detail: what the server says of the place now
int64_t harvest(const Rates&, const Json& detail, int quality);   // without what helps him
}  // namespace Gathering
