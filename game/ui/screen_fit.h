#pragma once
#include <vector>

#include "game/ui/widget.h"

// Screens taller than the canvas of 750 x 1334: panels grow, windows keep clear of the rounded top.
float windowDrop();                                        // 0 down to -25, on very tall frames
void expandUIBackground(Widget root, bool isWhole);        // as large as the scene; wood reaches on to the edges of the frame
void itemAdaptPhoneSize(const std::vector<Widget>&);       // taller by the extra height
void standAt(const Widget& tip, Point middle);             // there, or as near as it is wholly on the screen
void standOver(const Widget& tip, const Widget& part);     // without one it stays where it is

// Clears the scene for the login. Where the frame is wider than the canvas, a picture covers what lies beside the scene.
void adaptLoginScene();
