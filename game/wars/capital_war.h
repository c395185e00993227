#pragma once
#include <map>
#include <string>
#include <vector>

#include "game/core/events.h"
#include "game/core/scope.h"

namespace EventName {
inline constexpr Event CAPITAL_WAR_CHANGED{"capital_war_changed"};   // anything of what stands here
inline constexpr Event CAPITAL_WAR_ARRIVAL{"capital_war_arrival"};   // one of the player's heroes stands at another base: his number
}  // namespace EventName

// A place that the states fight for: 1 to 3 are their camps, 11 to 13 the passes, 10 is the capital.
struct WarBase {
  int id = 0, state = 0;                                   // who holds it
  int64_t defenders = 0, attackers = 0;                    // soldiers

  bool isCamp() const { return id < kCapital; }
  bool isFought() const { return attackers > 0; }
  bool operator==(const WarBase&) const = default;
  static constexpr int kCapital = 10;
};
using WarBases = std::map<int, WarBase>;                   // by their numbers
std::string baseName(int base);

// One of the player's heroes in the war. The server has two forms for him.
struct WarHero {
  Json row{};

  explicit operator bool() const { return static_cast<bool>(row); }
  int id() const { return row["h_id"].as<int>(); }
  Json entry() const { return row["gcid"]; }               // by which the server knows him there
  int base() const { return row["city"].as<int>(); }       // 0 before it is known
  int status() const { return row["status"].as<int>(); }
  int64_t soldiers() const { return row["blood"].whole(); }
  int64_t rescues() const { return row[row["send_count"] ? "send_count" : "rsq_time"].whole(); }
  int64_t until() const { return row["end_ts"].whole(); }  // he can be rescued, when he has no soldiers
  int64_t nextFight() const { return row["meet_ts"].whole(); }
  int place() const { return row["fight_seq"].as<int>(); } // among those who wait for the fight at his base
};
WarHero readWarHero(const std::string& pushed);            // fields between "|"; nothing for a broken text

// The war over the capital without a screen, as the server tells of it.
namespace CapitalWar {
const WarBases& bases();
const std::vector<WarHero>& heroes();                      // of the player, who came last behind
WarHero hero(int id);
Json level();                                              // of this war: level, kill_count, need_count; nothing before it is known
struct Fight {
  Json row{};                                              // who fought, and what each side has lost
  int64_t time = 0;                                        // when it was heard of, by the device
};
const Fight& lastFight();

void follow(Scope&);                                       // asks for all of it anew, and keeps it right until that scope ends
}  // namespace CapitalWar
