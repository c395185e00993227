#pragma once
#include "game/core/scope.h"
#include "game/platform/profile.h"

void dismiss(Scope&, const Profile& official, Fn then);    // from his office: asks, pays and tells
