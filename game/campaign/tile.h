#pragma once
#include "game/campaign/rules.h"
#include "game/core/scope.h"
#include "game/ui/runs.h"
#include "game/ui/widget.h"

// What a place on the map of a chapter shows.
struct Tile {
  int id = 0;                                              // of the mission; 0: nothing stands there
  int ground = 0;                                          // which camp or castle; 0: nobody has seen it
  int troop = 0;                                           // who holds it
  std::string caption{};
  Color ink = kWhite;
  enum { None, Won, Next } mark = None;
  bool isClosed = false;                                   // nothing to fight there: still ahead, or won for good
  Item brings{};
  std::string opens{};                                     // the picture of a field
  Runs info{};
  int64_t end = 0;                                         // a countdown instead
  std::optional<int> stars{};
  std::string_view light{};                                // ButtonEffect
  int from = 0;                                            // the mission that has just opened it
};

Tile missionTile(const Mission&);                          // of the road
// Those on the side, by the records that the server has of them.
Tile harvestTile(const Json& row);                         // "end": when it can be opened again
Tile armouryTile(const Json& row);
Tile artifactTile(const Json& row);
Tile plansTile(const Json& row);
Tile heroTile(const Json& row);

void drawTile(Scope& shown, const Widget& place, const Tile&);
void flyOut(const Widget& from, const Widget& to);         // what the second place brings comes from the first one
