#pragma once
#include "server/player.h"

namespace server {

// What the buildings of the city make, a ProduceType each and one thing of it at a time.
Json allProductions(Player&);                              // as the client is told
Json findProduction(Player&, std::string_view type);       // nothing when there is none
void replaceProduction(Player&, std::string_view type, const Json& row);
// row: what will have been made, as the command that collects it wants to know. data: what the client is told of it.
void produce(Player&, std::string_view type, int64_t seconds, Json row, Json data = Json::map());
Json collect(Player&, std::string_view type);              // nothing while it is still at work

// With a free speed-up that monsters have left, for what the building at that position makes.
Json helpProduction(Player&, int pos, int64_t seconds);
int64_t shortenRecruiting(Player&, int pos, int64_t seconds);   // in that barracks; answers by how many, 0 when nobody is in training

}  // namespace server
