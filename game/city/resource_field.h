#pragma once
#include <optional>
#include <vector>

#include "engine/basics.h"

// The fields around the town, four areas of sixteen places. What belongs to one place is reached through BuildingManager.
// How their levels are called: config/level_stages.h.
namespace ResourceField {
void create();                                             // on the map of the city, once a session
void refreshWithServer(Fn then = {});                      // then: also after a failure
void doUnlockField(int pos);                               // with the pieces of its plan
void findItemAndDo(int pos, bool press);                   // leads the player to a field and its upgrade; press: and opens that

struct Field {
  int pos, type, level;
  bool canUp;
};
std::vector<Field> getAllFieldsInfo2();                    // those the server has told of, without a gap in their area
int getResItemByTypeLv(int area, int level);               // the position of one below that level, or 0

// From the city, whose map they share.
std::optional<Point> raided();                             // where robbers are
bool touched();                                            // closes their menu; false when none was open
void tapped(Point inWorld);
}  // namespace ResourceField
