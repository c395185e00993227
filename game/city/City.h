#pragma once

// The player's city, while it shows. A building's type is its position there.
namespace City {
void gotoBuildingByType(int type);                         // brings it to the middle
void openMenuByType(int type, bool highlightUp = false);   // as if it had been tapped
}  // namespace City
