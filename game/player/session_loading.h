#pragma once
#include "game/net/ask.h"

namespace EventName {
inline constexpr Event RENEWED{"renewed"};                 // by Uinfo::renew(): what was kept is as after a login
}

namespace Uinfo {
// Loads all that the server says about the player, once after each login. progress: how far, in percent, and what the loading screen says.
void init(std::function<void(int percent, const std::string& caption)> progress, Fn onFinish);
void renew();                                              // the same under the running game: after a long sleep or a new login nothing is sure
}  // namespace Uinfo
namespace UinfoInterface {
void initEvents();                                         // what keeps it current; with each login, before anything is loaded
}
namespace ConfigData {
void initServerCfg();                                      // rows of the server in place of our own
}
void takeBundle(const Reply&, const Json&);                // all that the loading of a session brings at once
