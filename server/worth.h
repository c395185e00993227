#pragma once
#include <map>

#include "game/config/abilities.h"
#include "server/player.h"

namespace server {

// Kinds beside those of ABILITY_TYPE. Rates are ten-thousandths; gear alone gives the last four.
namespace AbilityKind {
enum Id : int {
  AttackRate = 11,
  DefenceRate = 21,
  SoldierRate = 41,
  Dodge = 80,
  Crit = 90,
  Break = 120,                                             // so much of the other's defence counts for nothing
  Spared = 160,                                            // and the troop: what it suffers is less
  Harm = 170,                                              // and the troop: what it does is more
  Siege = 200,                                             // attack, on towns and castles
  Guard = 210,                                             // defence, of them
  Leading = 1001,                                          // 统 and 统御, 勇 and 武力: see getHeroForce()
  Valour = 1002,
  Might = 1003,
  Control = 1004
};
}

// What makes a hero stronger, by kind. His record, his force and his fights read nothing else.
class Worth {
 public:
  void add(int64_t kind, int64_t value);
  int64_t operator[](int64_t kind) const;

 private:
  std::map<int64_t, int64_t> values;
};

// Whatever gives heroes something enters itself:
//   const Strength office(Strength::Rank, [](const Player&, const Json&, Worth& worth) { worth.add(ABILITY_TYPE::ABILITY_TYPE_ATK, 60); });
// The hero is his row with his troop, h_military. What serves only one troop or season is added when it does.
struct Strength {
  enum Where { Always, InFights };                         // InFights: his client adds it to his record by itself, or it lasts for a while
  enum Source { Himself, Gear, Science, Artifacts, Rank, Lady, Books, Jewels };          // of a lord's power, as his card lists them
  using Give = std::function<void(const Player&, const Json& hero, Worth&)>;
  Strength(Give, Where = Always);
  Strength(Source, Give);
};
Worth worthOf(const Player&, const Json& hero, Strength::Where = Strength::Always, Strength::Source upTo = Strength::Jewels);
void strengthen(Json& hero, const Worth&);                 // his record
int64_t powerOf(const Json& hero);                         // by that: his force, and whatever makes his blows harder and those of others weaker

}  // namespace server
