#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/basics.h"
#include "engine/json.h"

// Rows of the server list: in which order they are offered, and how they look.
struct ServerGroup {
  std::string sign{};                                      // all names of its servers begin so
  Json servers = Json::array();                            // the newest first
  int64_t lowest = 0, highest = 0, seq = 0, index = 0;     // numbers under that sign; the highest weight and index in it
  std::string name() const;                                // "山河1-山河10服"
};
std::vector<ServerGroup> groupServers(const Json& list);   // ten by ten
Json getRecommendServer(const Json& list);                 // three at most, new ones first
Json getCommonlyUsedServerList(const Json& list);          // where the player has been on this device, the latest first
void rememberServer(int64_t index);                        // he goes there now

struct ServerState {
  const char *text, *listText, *icon;
  Color color;
};
const ServerState& serverState(const Json& server);
