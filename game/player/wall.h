#pragma once
#include "engine/json.h"

// Whether the wall of the player's city is broken: WALL_UPDATE tells.
namespace UinfoInterface {
void checkWall();                                          // asks for it
void tellWall(const Json& reply);                          // what another command of the wall has answered
}  // namespace UinfoInterface
