#pragma once
#include <functional>

#include "game/core/scope.h"

// What the web back-end says about the game: mainServer, serverlist, news. Its settings for the client are applied on the way.
// A list that nobody can read ends the run.
namespace ServerList {
using OnList = std::function<void(const Json& reply)>;
void get(Scope&, OnList);                                  // with a text on the scene that says so; the back-end recommends some servers
void getComplete(Scope&, OnList);
}  // namespace ServerList
