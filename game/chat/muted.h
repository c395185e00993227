#pragma once
#include "game/core/scope.h"
#include "game/platform/profile.h"

// Whom the king has silenced, for a time. Only he can.
namespace Muted {
void fetch(Fn then = {});                                  // again, as the server knows them
Json now();                                                // {uid, ts, start, uname, ulevel, uphoto, ustate}: ts is when it ends
void add(Scope&, const Profile&, int64_t seconds);
void remove(Scope&, int64_t uid, Fn then);
}  // namespace Muted
