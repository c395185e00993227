#pragma once
#include "server/player.h"

namespace server {

// Who is hired for a time: 1 a smith to forge, 2 a researcher, 3 an officer for the yield, 4 a smith to recast.
bool isSmith(int64_t kind);                                // 1 and 4
Json hires(Player&, int kind);                             // as his building tells them
Json talentOffer(Player&, int kind);
Json talentYield(Player&);                                 // what the officer adds to each resource, in ten-thousandths
int64_t talentOn(const Player&, std::string_view production);   // who helps there now; 0 for nobody
int64_t talentSeconds(const Player&, std::string_view production);   // by which he may shorten each job once

}  // namespace server
