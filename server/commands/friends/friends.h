#pragma once
#include "server/player.h"

namespace server {

void askToBeFriends(Player&, int64_t uid);                 // a made-up player invites him, if he isn't his friend yet

}  // namespace server
