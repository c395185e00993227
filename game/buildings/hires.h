#pragma once
#include <cstdint>
#include <optional>
#include <vector>

#include "engine/json.h"
#include "game/core/events.h"

namespace EventName {
inline constexpr Event BLACKSMITH_EMPLOYED{"blacksmith_employed"};   // or his time is over
}

// Somebody who can be hired: a row of the table.
struct Talent {
  Json row{};
  static Talent of(int id);
  explicit operator bool() const { return static_cast<bool>(row); }
  int kind() const { return row["talent"].as<int>(); }
  int quality() const { return row["qua"].as<int>(); }
};

// Whom a building offers: one for silver, a better one for gold. The table has such a row for each of its steps.
struct HireOffer {
  Json row{};

  int kind() const { return row["talent_type"].as<int>(); }
  int forSilver() const { return row["coin_employ"].as<int>(); }
  int forGold() const { return row["gold_employ"].as<int>(); }
};

// People whom the player hires for a time: 1 a smith to forge, 2 a researcher, 3 an officer for the yield, 4 a smith to recast.
// The answers of their buildings list them.
struct Hire {
  int kind = 0, talent = 0;                                // talent: of the table
  int64_t end = 0, now = 0;                                // now: when the answer was made
  bool active() const { return end > now; }
};
std::vector<Hire> readHires(const Json&);
std::optional<Hire> lastHire(const std::vector<Hire>&, int kind);   // the first of that kind, also when his time is over
std::optional<Hire> activeHire(const std::vector<Hire>&, int kind);

int64_t talentStrength(int talent);                        // seconds that he saves, or ten-thousandths of yield; 0 for nobody
bool isBetterTalent(int talent, int than);                 // of the same kind; anybody is better than nobody
