#pragma once
#include "engine/json.h"
#include "game/core/scope.h"

// Sharing with the whole server: some is free each day, the rest costs gold.
void shareItem(Scope&, const char* command, int64_t id);   // a hero, jewel, book or treasure
struct MailShares {                                        // what he may share today, of MAIL_SHARE
  Json row{};

  int64_t left() const { return row["max"].whole() - row["count"].whole(); }   // for nothing
  int64_t price() const { return row["gold"].whole(); }    // after that
};
void shareMail(Scope&, const char* command, int64_t mail, Fn then = {});   // the report of a fight, "shareBattleLog", or of scouts, "shareSpyLog"
