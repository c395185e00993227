#pragma once

// Three buildings are shown to the player once he has them. What he has seen is kept by the server.
int guideOf(int building);                                 // its number in cfg_guide2; 0 for any other
void endGuide(int building);                               // he has been there, and isn't led there again

// The steps of each, of which the first leads to the building.
bool wasLed(int guide, int step);
void keepLed(int guide, int step, Fn then = {});           // the server keeps it too
