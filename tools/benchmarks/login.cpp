#include "tools/benchmarks/login.h"

#include "engine/log.h"
#include "engine/time.h"
#include "tools/benchmarks/session.h"
#include "tools/login.h"

void benchLogin() {
  constexpr int kWidth = 75, kHeight = 134;                // without a graphics card the painting would hide all else
  Session session(kWidth, kHeight);
  session.showLogin();
  Log::listen([](std::string_view line) {                  // the shell says what each step took
    if (line.ends_with(" ms")) fmt::print("{}\n", line);
  });
  session.work = session.longest = 0;
  const double start = Time::steady();
  tapLogin();
  session.enterGame();
  Log::listen(nullptr);
  fmt::print("login_ms {:.0f}\nwork_ms {:.1f}\nlongest_frame_ms {:.1f}\n", (Time::steady() - start) * 1000, session.work * 1000,
             session.longest * 1000);
}
