#pragma once
#include <vector>

#include "server/player.h"

namespace server {

// The field of the capital war: 1 to 3 are the camps of the states, 11 to 13 the passes, 10 the capital. Its heroes are those of made-up players
// and of those who play. A hero is a row:
//   gcid, uid, uname, state, h_id, hlv, city, blood, status, send_count, seq, end_ts    as clients know them
//   kills, row, best                                      soldiers that he has killed; heroes beaten one after the other, now and at most
//   to, arrives                                           while he marches
//   troop                                                 his record, as fight() takes it
namespace HeroInWar {
enum Status : int { Waits = 0, Beaten = 2, Gone = 3 };
}
inline constexpr int kCapitalBase = 10;

class CapitalField {
 public:
  CapitalField(const Player&, Json record);                // "bases", who holds which, and "heroes"
  Json record() const;                                     // as it is now
  void begin(int64_t holder);                              // of the capital, when a war opens
  int64_t stateAt(int64_t base) const { return holders[std::to_string(base)].whole(); }

  std::vector<Json> heroes{};
  void enter(const Json& lord, const Json& hero);          // at the camp of his state
  Json baseRecord(int64_t base) const;                     // as "getCenterWarCityInfo" lists it
  int64_t placeOf(const Json& hero) const;                 // among those of his side at his base
  bool leads(int64_t from, int64_t to) const;              // a road
  void march(Json& hero, int64_t to, int64_t seconds) const;
  void arrive(Json& hero, int64_t at);
  Json assault(Json& hero);                                // the fight with the first enemy at his base; nothing without one

  struct News {                                            // what clients are told
    Json fights = Json::array();
    int64_t killed = 0;
    bool capitalFell = false;
  };
  News move(int64_t pace);                                 // all do what they do in so many seconds

 private:
  std::vector<Json*> sideAt(int64_t base, bool defends);   // who can fight there, in their order
  void reinforce();
  void lead(int64_t pace);
  void fightAt(int64_t base, News&);
  Json duel(Json& attacker, Json& defender);

  const Player& player;
  Json all, holders;
};

}  // namespace server
