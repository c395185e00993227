#pragma once
#include <string>
#include <string_view>

#include "engine/json.h"
#include "game/core/events.h"
#include "game/platform/profile.h"

namespace EventName {
inline constexpr Event MUSIC_ENABLE{"music_enable"};       // switched on: whoever shows a screen plays its music
}

// Who is logged in, and how this device is set up.
namespace User {
// The login writes these.
inline int64_t uid = 0;                                    // of the player on his server; 0 while nobody is logged in
inline std::string uidkey;                                 // his part of the cipher: never logged, never written anywhere
inline Json server;                                        // his row of the server list: index, name, sign_name, snum, address
inline std::string main_server;                            // "host:port"
inline Json branch_server;                                 // where his role is: uid, address, binding, ustate
inline std::string sincode;                                // from the main server, for the branch servers
struct Account {
  int binding = 0;
  bool isNewUser = true;
  int status = 0;
};
inline Account account;
inline bool anti_addiction = false;                        // he has played too long and was told to leave
int64_t serverId();                                        // the index of his server
std::string serverName();
Profile profile();                                         // what his server says about him; nothing before the game is loaded
void renewProfile();
struct Keeper {
  Keeper(Json (*now)(), void (*renew)());                  // the player's state, which stands above, enters itself
};
void clear();                                              // at logout; the server and the account stay

// Switches of the device: sounds, help with troops, and what it may be notified of.
// clang-format off
enum class Switch {
  Music, Sound, AutoAddSoldier, Push, NightPush, Mubin, Attacked, Zhencha, Blood, Tili, Equip, Tech, Build, Zuofang, Xisui, Xilian, Jubao, Caiji,
  Zhengshou, Chengfang, CaijiAtked, Banquet
};
// clang-format on
bool isEnabled(Switch);
void setEnabled(Switch, bool enable);
std::string_view serverField(Switch);                      // its name in the settings that the server keeps; "" where it keeps none

// What a developer has chosen for this device.
void initFromLocal();                                      // with each login view
void setServerListMode(int mode);                          // 1: the local list of game servers, 2: the online one
void setMainServerUrl(std::string_view url);               // of the web back-end; "": as the host says
}  // namespace User
