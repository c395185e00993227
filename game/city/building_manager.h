#pragma once
#include "game/city/city.h"

// The whole town by positions: 101 to 999 are fields, their kind times 100 and a number; for the others the type is the position.
namespace BuildingManager {
bool isResourceFiled(int64_t pos);
bool isResourceFiledType(int type);

void gotoBuilding(int pos, Fn arrived = {}, double seconds = City::kGoSeconds);   // shows the city first
void openMenu(int pos, bool highlightUp = false);
void closeMenu();                                          // whichever is open

void updateBuildingLvUpState();                            // asks the server which can be upgraded
void updateBuildingLvUpState_local();
void hideBuildingPos(int pos), showBuildingPos(int pos);   // the wall always shows
Widget itemAt(int pos);                                    // what stands there; else nothing
bool checkBuildingHide(int pos);                           // it stays hidden until a task opens it
void openBuildingPos(int pos);                             // it shows from now on
void cleanHidePos();
void ani_getNewBuilding(int pos, int type, Fn then = {});  // flies to its place; then: also where nothing stands

// A picture in a bubble over a place, one each: the first stays until it is taken away. Nothing where nothing stands.
void add_BuildingBubble(int pos, std::string_view picture, Fn tap = {}, bool glows = false);   // without an act of its own a tap takes it away
void remove_BuildingBubble(int pos);
}  // namespace BuildingManager
