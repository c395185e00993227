#pragma once
#include <map>
#include <string>

#include "game/platform/platform.h"

// What the client knows of its build, and of the account that the player signed in with.
struct Variant {
  std::string name, channel, payurl;
  std::string login_id, login_session;                     // "" when logged out
  Json login_type = -1;
  Platform::OnLogin onLogin;                               // who waits for a login
  std::map<std::string, bool, std::less<>> switches;       // of the host, each asked once
};
Variant& variant();

bool ownForm();                                            // builds without an SDK have their own account form, and can't pay
bool hostWants(std::string_view operation);
Json withPlayer(Json message);                             // the SDK wants to know with everything who plays
std::string gameLoginId();

// By the names that the host knows: "switchAccount", "askExitApplication", "shareScreenShots", "onNaverCafeJoined".
void hostCalls(std::string_view hook);
void signedIn(const Json& answer);                         // the SDK's word after a login
void payEnded(const Json& answer);                         // iOS: comes besides the answer to the order
