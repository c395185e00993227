#pragma once
#include "game/platform/profile.h"
#include "game/ui/question.h"
#include "game/ui/widget.h"

// Another player in a list, whose cell is made of "player_row": his office where the record tells it, else the flag of his state.
void drawProfile(const Widget& cell, const Profile&, bool offline = false);
std::string officePicture(int level);                      // the badge of an office
void openProfile(int64_t uid);                             // his card; the player's own as well
void writeMail(int64_t uid);                               // a letter to him
bool mayWriteTo(int64_t uid, Tell = Tell::Toast);          // whether the player may send him one; Silent only asks
