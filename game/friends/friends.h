#pragma once
#include <functional>
#include <string_view>

#include "game/ui/question.h"

// Friends, for screens that show other players.
namespace friends {
bool open(Tell);                                           // he has reached the level to have some
void invite(Scope&, int64_t uid);                          // both tell him how it went
void invite(Scope&, std::string_view name);
void check(Scope&, int64_t uid, std::function<void(bool isFriend)> then);
}  // namespace friends
