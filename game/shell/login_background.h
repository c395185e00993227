#pragma once
#include "engine/basics.h"
#include "game/ui/widget.h"

// The picture behind the start, the login and the loading screen, with the title of the game; and the music of them all.
namespace LoginBackground {
void playStart(Fn opened);
void playLoop(const Widget& parent);                       // anew at each call: a patch may have brought another picture
void playBgMusic();                                        // unless the player has switched it off
void clear();
void showAlone();                                          // on a new scene, for pictures of what stands before it
}  // namespace LoginBackground
