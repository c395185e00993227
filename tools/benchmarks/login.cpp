#include "tools/benchmarks/login.h"

#include "engine/log.h"
#include "engine/time.h"
#include "game/core/session.h"
#include "tools/benchmarks/session.h"
#include "tools/login.h"

void benchLogin() {
  Session session(750, 1334);
  Log::listen([](std::string_view line) {                  // the shell says what each step took
    if (line.ends_with(" ms")) fmt::print("{}\n", line);
  });
  for (const char* which : {"first", "again"}) {
    session.showLogin();
    session.work = 0;
    session.longest = 0;
    const double start = Time::steady();
    tapLogin();
    session.enterGame();
    fmt::print("{}: login_ms {:.0f}  work_ms {:.1f}  longest_frame_ms {:.1f}\n", which, (Time::steady() - start) * 1000, session.work * 1000,
               session.longest * 1000);
    doLogout();
    session.step();
  }
  Log::listen(nullptr);
  fmt::print("work_ms is processor time of all threads; longest_frame_ms counts them as if each core took its share\n");
}
