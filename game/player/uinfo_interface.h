#pragma once

// What the player's state does by itself: pushes and the clock keep it current.
namespace UinfoInterface {
void initEvents();                                         // with each login, before anything is loaded
void checkWall();                                          // asks whether the city's wall is broken: WALL_UPDATE
}  // namespace UinfoInterface
