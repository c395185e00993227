#pragma once
#include "server/player.h"

namespace server {

void askToBeFriends(Player&, int64_t uid);                 // a made-up player invites him, if he isn't his friend yet
void meetFriend(Player&, int64_t uid);                     // points of friendship, a few times a day: for a new friend, for a letter

}  // namespace server
