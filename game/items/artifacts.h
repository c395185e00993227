#pragma once
#include "game/items/artifact.h"
#include "game/items/remedy.h"

// The artifacts of the player's state on the screen.
Artifact artifactOf(int type);

std::vector<std::string> artifactProps(int type, int level, int star, const char* text);   // "攻击+120" by "{1}+{2}"
Source forArtifact(int type);                              // where a shortage arose

void drawArtifact(const Widget& cell, int type);
void drawArtifactStars(const Widget& row, int star);       // a moon counts five
