#pragma once
#include <optional>

#include "game/core/scope.h"
#include "game/world/lands.h"
#include "game/world/view.h"
#include "game/world/world.h"

// The field that the player has chosen: four corners around it, how long it is protected, and what a tap on it opens.
class Selection {
 public:
  Selection(const Lands& itsLands, WorldView& itsView) : lands(itsLands), view(itsView) {}
  void choose(Spot, World::Opens);
  void clear();
  void renew();                                            // after each answer of the server
  explicit operator bool() const { return chosen.has_value(); }

 private:
  void open(const Land&, Spot, World::Opens) const;
  void chooseEmpty(Spot, World::Opens);
  void mark(Point middle, int side, const Json& castleId);
  void tellProtection(const Land&);

  const Lands& lands;
  WorldView& view;
  std::optional<Spot> chosen;                              // of a land its first field: the land itself may leave meanwhile
  bool isEarly = false;                                    // chosen before the server has told what stands there
  Scope lasting;                                           // as long as it is chosen
};
