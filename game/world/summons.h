#pragma once
#include "game/core/scope.h"

void startSummons(Scope&);                                 // an officer calls players of his state to his castle: how many, from which level on
