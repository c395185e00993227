#pragma once
void benchDialogs();                                       // every dialog for the first time, over the rich player's city; then out of the game
