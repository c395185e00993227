#pragma once
#include "server/player.h"

namespace server {

// What the office tells of late: from within the city, and of attacks on it, with the mail that reports them.
void tellOfCity(Player&, std::string_view text);
void tellOfWar(Player&, std::string_view text, int64_t mail, int type);

}  // namespace server
