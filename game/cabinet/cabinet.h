#pragma once
#include "engine/json.h"

// The offices of the cabinet: which are open to the player, and where something waits for him.
struct Cabinet {
  enum Office : int { Treasury = 1, Guards, Counsellor, Books, DrillGround };   // as the server numbers their levels

  static Cabinet now();
  static int levelFor(Office);                             // of the cabinet itself
  bool isTold() const;                                     // else nobody knows what is open
  int64_t lordFor(Office) const;                           // the player's own level; 0 while nobody has told
  bool isOpen(Office) const;
  bool calls(Office) const;

  int64_t level = 0, lord = 0, time = 0;
  bool treasuryHasRoom = false, guardsHaveRoom = false;    // for one more hero
  Json told{};                                             // the answer to "getMilitaryOpenInfo"
};
