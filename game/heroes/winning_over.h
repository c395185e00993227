#pragma once
#include "game/core/scope.h"
#include "game/heroes/captive.h"

void winOver(Scope&, const Captive&, std::function<void(int hero)> then);   // he names his price; then: once he has joined
