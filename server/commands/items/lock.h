#pragma once
#include "server/player.h"

namespace server {

// The lock on what is precious: whether it is set, and that isn't its password.
bool locked(const Player&, const Json& password);
constexpr const char* kLocked = "物品锁密码错误";

}  // namespace server
