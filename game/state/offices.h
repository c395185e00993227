#pragma once
#include <array>

#include "game/items/item.h"
#include "game/platform/profile.h"

// The offices of a state, as "uchief" numbers them, and the rules around them. The server counts by the same ones.
namespace Post {
enum Id : int { None = 0, King = 1, Chancellor = 2, Strategist = 3, General = 4 };
}
// What they bring beside their rights, to the king, the chancellor, the strategist, the generals.
using ByOffice = std::array<int, 4>;
constexpr ByOffice kSavedStamina{15, 10, 10, 5};           // by a city war
constexpr ByOffice kCallsADay{4, 3, 3, 2};                 // of friends to his castle
constexpr int ofOffice(const ByOffice& all, int64_t office) {
  return office >= Post::King && office <= Post::General ? all[static_cast<size_t>(office) - 1] : 0;
}
constexpr int kGenerals = 8;                               // places for them
constexpr int64_t kOfficialsPrice = 100;                   // gold for each who has to leave his office and isn't free to go

int64_t appointPrice(const Json& candidates, const Json& chosen, int office);   // rows of {uid, uchief, is_freefire}
int64_t voteWeight(const Json& lord);                      // by his rank, VIP and ballots: his own record
// Of a rank of nobility, by its row: less by what he has learned, in ten thousandths. Silver is never less.
Items rankPrice(const Json& rank, int64_t lessPrestige, int64_t lessGoods);
int64_t challengePrice(int64_t free, int64_t used);        // of the next challenge of a lord who would be king
