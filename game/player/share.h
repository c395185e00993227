#pragma once
#include "game/core/scope.h"

// Sharing with the whole server: some is free each day, the rest costs gold.
void shareItem(Scope&, const char* command, int64_t id);   // a hero, jewel, book or treasure
void shareMail(Scope&, const char* command, int64_t mail, Fn then = {});   // the report of a fight, "shareBattleLog", or of scouts, "shareSpyLog"
