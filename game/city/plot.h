#pragma once
#include "engine/json.h"
#include "game/ui/widget.h"

// What a building or a field does. An empty plot is UNLOCK; NONE does not even show.
enum class BuildingState { NONE, LOCK, UNLOCK, NORMAL, UNDER_BUILT, UNDER_DELETE, TRANSFORM, PRODUCING };

// A place of the town with what stands there: a building, or a field.
class Plot {
 public:
  virtual void start(BuildingState work, const Json& row) = 0;   // row: of the building queue
  virtual void tick(BuildingState work, int64_t left) = 0; // seconds
  virtual void finish(const Json& row) = 0;
  virtual void canUp(bool) = 0;                            // an arrow says that its next level can be built
  virtual void show(bool) = 0;                             // all of it
  virtual const Widget& item() const = 0;                  // on the map

 protected:
  ~Plot() = default;
};

// The buildings inside the walls, or the fields around them.
class TownArea {
 public:
  TownArea(const TownArea&) = delete;
  TownArea& operator=(const TownArea&) = delete;
  virtual Plot* at(int64_t pos) = 0;                       // null: there is no such place
  virtual void finished(int pos, BuildingState work) = 0;  // its plot shows that already
  virtual void refetchPlots(Fn then) = 0;                  // then: what is new has its place, or nothing came
  virtual void openMenu(int pos, bool highlightUp) = 0;    // as if it had been tapped
  virtual void closeMenu() = 0;

 protected:
  enum Kind { CITY, FIELDS };
  explicit TownArea(Kind);                                 // for the rest of the session
  virtual ~TownArea();
};
