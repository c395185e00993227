/*
 * Adds up what makes a hero stronger and turns the sum into the figures of his row. Whoever gives
 * something registers a function through a Strength constructor, and these stand in one list
 * shared by the whole program. worthOf() runs those that fit and collects their gifts by kind,
 * strengthen() writes that sum into the fields of the hero, and powerOf() reads the raised fields,
 * so it has to come last.
 */
#include "server/worth.h"

#include "game/core/amount.h"
#include "game/player/hero_growth.h"

namespace server {
namespace {

using namespace ABILITY_TYPE;

struct Entry {
  Strength::Give give;
  Strength::Where where;
  Strength::Source source;
};
// A static inside a function is made at its first use, so a Strength in another source file can
// enter itself whichever file is initialised first.
std::vector<Entry>& entries() {
  static std::vector<Entry> all;                           // they enter themselves before main() starts
  return all;
}

struct Field {
  const char* name;
  int kind, rate = 0;
};
constexpr Field kFields[] = {{"h_atk", ABILITY_TYPE_ATK, AbilityKind::AttackRate},
                             {"h_def", ABILITY_TYPE_DEF, AbilityKind::DefenceRate},
                             {"h_blood_max", ABILITY_TYPE_BLOOD_ONE_COLOUM, AbilityKind::SoldierRate},
                             {"h_storm", ABILITY_TYPE_FORCIABLE_ATK},
                             {"h_guard", ABILITY_TYPE_FORCIABLE_DEF},
                             {"h_female_fdef", ABILITY_TYPE_FEMALE_FORCIABLE_DEF},
                             {"h_dodge", AbilityKind::Dodge},
                             {"h_crit", AbilityKind::Crit},
                             {"h_break", AbilityKind::Break},
                             {"h_atk_castle_atk", AbilityKind::Siege},
                             {"h_atk_castle_def", AbilityKind::Guard},
                             {"h_a", AbilityKind::Leading},
                             {"h_b", AbilityKind::Valour},
                             {"h_strong", AbilityKind::Might},
                             {"h_control", AbilityKind::Control}};

}  // namespace

// Both kinds of blood go into one sum, and strengthen() reads it under the one-column kind.
void Worth::add(int64_t kind, int64_t value) { values[kind == ABILITY_TYPE_BLOOD_4_COLOUM ? int64_t{ABILITY_TYPE_BLOOD_ONE_COLOUM} : kind] += value; }
int64_t Worth::operator[](int64_t kind) const {
  const auto found = values.find(kind);
  return found == values.end() ? 0 : found->second;
}

Strength::Strength(Give give, Where where) { entries().push_back({std::move(give), where, Himself}); }
Strength::Strength(Source source, Give give) { entries().push_back({std::move(give), Always, source}); }

// Sources count in the order of the enum: upTo = Gear takes Himself and Gear. Always and InFights
// exclude each other, so whoever wants both asks twice.
Worth worthOf(const Player& player, const Json& hero, Strength::Where where, Strength::Source upTo) {
  Worth worth;
  for (const Entry& entry : entries())
    if (entry.where == where && entry.source <= upTo) entry.give(player, hero, worth);
  return worth;
}

void strengthen(Json& hero, const Worth& worth) {
  constexpr int64_t kWhole = 10000;
  const int64_t troop = hero["h_military"].whole();
  // The rate is taken of the old value, without the count, and cut to a whole: own 255, count 60,
  // rate 1000 give 255 + 60 + 25 = 340. With neither, the field stays untouched. A second call
  // would raise the raised value again.
  const auto raise = [&](const char* field, int64_t count, int64_t rate = 0) {   // a rate is one of what he had before
    if (const int64_t own = hero[field].whole(); count || rate) hero.set(field, own + count + own * rate / kWhole);
  };
  for (const auto& [name, kind, rate] : kFields) raise(name, worth[kind], rate ? worth[rate] : 0);
  // The troop is part of the kind: troop 2 reads 162 here and 172 below. From 10 on, Spared would
  // run into Harm.
  raise("h_spared", worth[AbilityKind::Spared + troop]);
  raise("h_harm", worth[AbilityKind::Harm + troop]);
}

int64_t powerOf(const Json& hero) {
  constexpr double kWhole = 10000, kCrit = 0.6, kBreak = 0.3;           // what all blows gain by it
  const auto rate = [&hero](const char* field) { return hero[field].real() / kWhole; };
  // Each share is capped at three quarters, so the divisor can't fall below 0.25 * 0.25 and these
  // two raise the force sixteenfold at most. A crit of 2000 makes 1 + 0.6 * 0.2 = 1.12.
  const double strikes = (1 + rate("h_harm")) * (1 + kCrit * rate("h_crit")) * (1 + kBreak * rate("h_break")),
               suffers = (1 - std::min(0.75, rate("h_spared"))) * (1 - std::min(0.75, rate("h_dodge")));
  return rounded(std::floor(static_cast<double>(ConfigData::getHeroForce(hero)) * strikes / suffers));
}

}  // namespace server
