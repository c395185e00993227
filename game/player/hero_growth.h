#pragma once
#include <vector>

#include "engine/json.h"

// How strong a hero is, and how strong he may become. Aptitudes: of attack, defence and soldiers; all is their sum, made of base and quality.
struct Growth {
  int64_t attack = 0, defence = 0, soldiers = 0, all = 0, base = 0, quality = 0;
  bool operator==(const Growth&) const = default;
};

// Aptitude that his lady and his robes add: each value is rounded by itself.
struct GivenAptitude {
  std::vector<double> lady{}, robes{};
  double sum() const;
};

// Heroes are records of the server.
namespace ConfigData {
Growth getHeroInitInc(int hero);                           // as he comes
Growth getHeroMaxInc(const Json& hero, const GivenAptitude&);   // washed to the end, at his quality
Growth std_getHeroInc(const Json& hero, const GivenAptitude&, int quality = 0);   // as he is now, or would be at that quality
Growth std_getHeroIncWithoutFemale(const Json& hero);      // without what his lady and his robes bring
Growth getFamousHeroInc(const Json& hero);                 // of a famous general, whoever holds him: each value is rounded by itself
int64_t getMostWash(int quality);                          // of wash_inc: washed to the end
int64_t getHeroForce(const Json& hero);                    // the sum of these three
struct Force {
  static constexpr double kAttack = 1.8, kDefence = 3.35;  // what a point weighs, where a soldier weighs 1
  double attack = 0, defence = 0, soldiers = 0;
};
Force forceOf(const Json& hero);
double getHeroBattleForce(const Json& hero);               // a plain sum of what he fights with

bool isHigherFemaleHero(int lady, int quality);            // brings much aptitude
bool checkFheroSpecial(int hero, int lady);                // not bound to somebody else
}  // namespace ConfigData
