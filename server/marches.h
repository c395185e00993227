#pragma once
#include <string>

#include "server/player.h"

namespace server {

// Armies of a player on the map. They go on whether he is there or not, and outlast the program. Each is a row of his world:
//   id, errand, heroes "12,7", aim (a castle id), way (its seconds), phase "out", "there" or "home" with its start and end, load "1|500" for
//   when they are home, and whatever else its errand keeps with it.
// What they are sent for enters itself:
//   const Errand attack{"attack", {.duty = HERO_STATU::IN_ATK, .arrives = [](Player& player, Json army) { ...; turnHome(player, army); }}};
class Errand {
 public:
  using Act = std::function<void(Player&, Json army)>;
  struct Deeds {
    int duty = 0;                                          // of its heroes meanwhile: their in_attack
    const char *out = "battle", *there = "battle", *home = "battle";   // the lists in which his client finds it
    Act arrives{};                                         // ends with stay() or turnHome()
    Act leaves{};                                          // the same, when its time there is over or it is called back; without it: turnHome()
  };
  Errand(const char* name, Deeds);
};

Json whyNot(const Player&, std::string_view heroes);       // the refusal when one of them can't go; nothing when all can
int64_t marchSeconds(Player&, const Json& aim, int landType);   // from his castle, as his client foretells it
int64_t secondsFed(Player&, const Json& aim, int landType);   // for which they eat, as the dialog foretells it, even where they arrive sooner
std::string marchFood(const Player&, std::string_view heroes, int64_t seconds);   // the price of it
int64_t setOut(Player&, const char* errand, Json army, int64_t seconds);   // army: heroes, aim and its own fields. Answers with its id
void stay(Player&, Json army, int64_t seconds);
void turnHome(Player&, Json army);                         // at the pace at which it came
Json alone(Player&, Json army, int64_t hero);              // one of those who stay somewhere, as an army that can turn home; the others stay

Json armies(const Player&);
bool isOnItsWay(const Json& army);                         // there
bool isThere(const Json& army);
bool isReturning(const Json& army);
bool staysAt(const Json& army, std::string_view errand, const Json& castleId);   // sent there for this, and not on its way any more
Json marchSeen(const Player&, const Json& army);           // as the maps of others show it; nothing while it stays somewhere
std::vector<Player*> neighbours(const Player&);            // the lords of other accounts who live in the same area, and see it
void loseSoldiers(Player&, const Json& fought);            // his heroes, as the log of their fight leaves them

}  // namespace server
