#pragma once
#include <string>
#include <vector>

#include "game/net/pushes.h"
#include "server/player.h"

namespace server {

// An army of a player on the map. It goes on whether he is there or not, and outlasts the program. Beside what stands here its row has way (the
// seconds that it takes), load "1|500" for when it is home, and whatever else its errand keeps with it.
struct Army {
  Json row{};
  int64_t id() const { return row["id"].whole(); }
  std::string errand() const { return row["errand"].text(); }
  std::vector<int64_t> heroes() const;
  Json aim() const { return row["aim"]; }                  // a castle id
  int64_t war() const { return row["group"].whole(); }     // the number of the one that it goes to
  bool isOnItsWay() const { return row["phase"].text() == "out"; }   // there
  bool isThere() const { return row["phase"].text() == "there"; }
  bool isReturning() const { return row["phase"].text() == "home"; }
  int64_t start() const { return row["start"].whole(); }   // of what it does now
  int64_t end() const { return row["end"].whole(); }
  bool staysAt(std::string_view errand, const Json& castleId) const;   // sent there for this, and not on its way any more
};

// What they are sent for enters itself:
//   const Errand attack{"attack", {.duty = HERO_STATU::IN_ATK, .arrives = [](Player& player, const Army& army) { ...; turnHome(player, army); }}};
class Errand {
 public:
  using Act = std::function<void(Player&, Army)>;
  struct Deeds {
    int duty = 0;                                          // of its heroes meanwhile: their in_attack
    const char *out = "battle", *there = "battle", *home = "battle";   // the lists in which his client finds it
    Act arrives{};                                         // ends with stay() or turnHome()
    Act leaves{};                                          // the same, when its time there is over or it is called back; without it: turnHome()
  };
  Errand(const char* name, Deeds);
};

// Who is to hear that heroes are home: const Homecoming soldiers{fillWhoComesHome};
struct Homecoming {
  using Act = void (*)(Player&, const std::vector<int64_t>& heroes);
  explicit Homecoming(Act);
};

Json whyNot(const Player&, std::string_view heroes);       // the refusal when one of them can't go; nothing when all can
int64_t marchSeconds(const Player&, const Json& aim, int landType);   // from his castle, as his client foretells it
int64_t secondsFed(const Player&, const Json& aim, int landType);   // for which they eat, as the dialog foretells it; they may come sooner
std::string marchFood(const Player&, std::string_view heroes, int64_t seconds);   // the price of it
int64_t setOut(Player&, const char* errand, const Json& army, int64_t seconds);   // army: heroes "12,7", aim, its own fields. Returns its id
void stay(Player&, const Army&, int64_t seconds);
void turnHome(Player&, const Army&);                       // at the pace at which it came
Army alone(Player&, Army, int64_t hero);                   // one of those who stay somewhere, as an army that can turn home; the others stay

inline constexpr Event kArmiesMoved = EventName::CASTLE_ATK_DEF_INFO,
                       kSetsOut = EventName::AREA_NEW_ARMY_PATH;  // his own and those against him; one that others see

std::vector<Army> armies(const Player&);
Army armyOf(const Player&, int64_t id);                    // without a row once it is home
Json marchSeen(const Player&, const Army&);                // as the maps of others show it; nothing while it stays somewhere
std::vector<Player*> neighbours(const Player&);            // the lords of other accounts who live in the same area, and see it
void loseSoldiers(Player&, const Json& fought);            // his heroes, as the log of their fight leaves them

}  // namespace server
