#pragma once
#include "engine/json.h"

// How the player shows in the chat: the bubble around his words, and the crown on his head. Crowns are 1 and 2, 0 is none.
namespace ChatLook {
int bubble(), crown();
int ownCrown();                                            // the one he has, shown or not
void setBubble(int bubble), setCrown(int crown);           // the server has agreed
}  // namespace ChatLook
namespace Uinfo {
Json getBubble(int64_t bubble);                            // bubble and note of what frames his words
}
