#pragma once
#include "game/core/scope.h"
#include "game/ui/widget.h"
#include "game/world/land.h"

// What the window about a land hands to the views: each kind of land has one, which shows those blocks and buttons of the layout that it needs.
// Views keep nothing. They hold a copy of this in what comes later.
struct LandDetail {
  Widget ui{};
  Scope &shown, &life;                                     // of the window; a question that outlives it takes life
  Land land{};
  std::function<void(const Json& changed)> again{};        // shows the same land with these fields new
  Fn close{};

  void write(std::string_view name, std::string_view owner) const;
  void offer(const char* button, Fn act) const;            // shows it
  void hint(std::string_view text) const;
  void drop(const Json& items) const;                      // "1,2,6003": what the place brings
  void protection(int64_t until) const;                    // runs down; nothing when it is over
  void offerMail() const;                                  // to the player who holds it
  void offerNewName() const;                               // of a city of the player's state
  void offerWar() const;                                   // to begin one over it, or to look at it
  bool isOwn() const;                                      // of the player's state
  bool isInSeason() const;                                 // a field of the centre, while states fight for it
};
// Who holds a city, by the number in its record: a state itself, or a lord.
bool isLord(const Json& holder);
bool isHimself(const Json& holder);

void showTown(const LandDetail&), showCapital(const LandDetail&), showFamousCity(const LandDetail&);
void showStateCapital(const LandDetail&), showNeutralCapital(const LandDetail&);
void showCastle(const LandDetail&);
void showField(const LandDetail&);
