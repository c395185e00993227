#pragma once
#include "engine/json.h"
#include "game/core/scope.h"
#include "game/ui/widget.h"

// What a building or a field does. An empty plot is UNLOCK; NONE does not even show.
enum class BuildingState { NONE, LOCK, UNLOCK, NORMAL, UNDER_BUILT, UNDER_DELETE, TRANSFORM, PRODUCING };

// The buildings inside the walls, or the fields around them: those who draw them hear of the work of the building queues here.
class TownArea {
 public:
  TownArea(const TownArea&) = delete;
  TownArea& operator=(const TownArea&) = delete;
  virtual void started(BuildingState work, const Json& row) = 0;           // row: of the building queue
  virtual void ticked(BuildingState work, const Json& time) = 0;           // {buildingPos, buildingType, leftTime}
  virtual void finished(BuildingState work, const Json& row) = 0;
  virtual void canUp(int pos, bool) = 0;
  virtual void show(int pos, bool) = 0;
  virtual Widget itemAt(int pos) = 0;                                      // what stands there, on the map; else nothing
  virtual void refetchPlots(Fn then) = 0;                                  // then: also what is new has its place
  virtual void go(int pos, double seconds, Fn arrived) = 0;                // at once when it is in the middle already
  virtual void openMenu(int pos, bool highlightUp) = 0;                    // as if it had been tapped
  virtual void closeMenu() = 0;

 protected:
  enum Kind { CITY, FIELDS };
  explicit TownArea(Kind);                                                 // for the rest of the session
  virtual ~TownArea();
};

// The whole town by positions: 101 to 999 are fields, their kind times 100 and a number; for the others the type is the position.
namespace BuildingManager {
bool isResourceFiled(int64_t pos);
bool isResourceFiledType(int type);

constexpr double kGoSeconds = 0.5;
void gotoBuilding(int pos, Fn arrived = {}, double seconds = kGoSeconds);  // shows the city first
void openMenu(int pos, bool highlightUp = false);

void updateBuildingLvUpState();                                            // asks the server which can be upgraded
void updateBuildingLvUpState_local();
void hideBuildingPos(int pos), showBuildingPos(int pos);                   // the wall always shows
Widget itemAt(int pos);                                                    // what stands there; else nothing
bool checkBuildingHide(int pos);                                           // it stays hidden until a task opens it
void openBuildingPos(int pos);                                             // it shows from now on
void cleanHidePos();
}  // namespace BuildingManager
