#pragma once
#include "game/core/session.h"
#include "game/net/ask.h"
#include "tests/stage.h"

// Asks the local game as a client would, and hears what it answers, a refusal too.
struct AskingStage : Stage {
  template <class... A> Json ask(const char* command, const A&... arguments) {
    Json reply;
    ::ask(session(), Request(command, arguments...).tell(Tell::Silent).refused([&](const Reply& why) { reply = why; }),
          [&](const Reply& all) { reply = all; });
    pass(0.1);
    return reply;
  }
};
