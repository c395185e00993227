#pragma once
void benchState();                                         // takes 2 MB of player state as a login brings it, then 10,000 pushes
