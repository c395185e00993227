#pragma once
void benchFights();                                        // who wins against whom, by thousands of fights of the local game
