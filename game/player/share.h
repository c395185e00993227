#pragma once
#include "game/core/scope.h"

// Shares a hero, jewel, book or treasure with the whole server: some are free each day, the others cost gold.
void shareItem(Scope&, const char* command, int64_t id);
