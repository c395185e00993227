#pragma once
void benchCity();                                          // the rich player's city in full size, while its map moves all the time
