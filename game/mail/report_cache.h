#pragma once
#include "game/net/ask.h"

// What reports say in full. The last ten that were read show at once when they are opened again.
enum class Report { Battle, Gathering, Scouting };
// share: the number under which another player shares it. A refusal is told; refused follows, also after a lost line.
void getReport(Scope&, Report, int64_t mail, const Json& share, OnReply done, Fn refused = {});
