#pragma once
void benchWorld();                                         // ten minutes of flight over the map of the world, in all directions
