#pragma once
#include "game/core/scope.h"
#include "game/platform/profile.h"

// Whom he doesn't want to hear, neither in the chat nor by letters.
namespace Ignored {
void fetch();                                              // again, as the server knows them
Json all();                                                // {buid, uname, ulevel, uphoto, ustate}
bool has(int64_t uid);
void add(Scope&, const Profile&);
void remove(Scope&, int64_t uid, Fn then);
}  // namespace Ignored
