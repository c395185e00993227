#pragma once
#include <string>
#include <vector>

#include "engine/json.h"

// What a hero is worth with all that helps him, the same on every screen.
struct HeroValue {
  const char *key, *title;                                 // key: the field of his record without "h_"
  enum Form { Number, Percent } form{};                    // percents are counted in hundredths
  int64_t (*help)(const Json& hero){};                     // what the player's buffs and houses add
  int64_t of(const Json& hero) const;
  std::string text(int64_t value) const;
};
const HeroValue& heroValue(std::string_view key);

struct HeroChange {
  const HeroValue* value;
  int64_t from, to;
};
std::vector<HeroChange> changesOf(const Json& before, const Json& now);   // nothing for two heroes
void tellChanges(const std::vector<HeroChange>&);          // a toast for each
