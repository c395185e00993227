#pragma once
#include <map>
#include <string>

#include "engine/json.h"

// What the client knows of its build and of the account that the player signed in with.
struct Variant {
  std::string name, channel;
  std::string login_id, login_session;  // "" when logged out
  Json login_type = -1;                 // -1 logged out, 1 own account form, 2 a guest, or what else the SDK says
  std::string payurl;
  std::map<std::string, bool, std::less<>> switches;  // of the SDK, each asked once
};
Variant& variant();
