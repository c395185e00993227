#include "tools/benchmarks/dialogs.h"

#include <malloc.h>

#include <algorithm>

#include "engine/draw/picture.h"
#include "engine/log.h"
#include "engine/scheduler.h"
#include "engine/time.h"
#include "game/core/session.h"
#include "game/ui/managers.h"
#include "tools/benchmarks/session.h"
#include "tools/login.h"

namespace {

constexpr int kWidth = 750, kHeight = 1334;

void pass(Session& session, double seconds) {
  for (const double end = Time::steady() + seconds; Time::steady() < end;) session.turn();
}

void tell(std::string_view when) {
  const std::string report = pictures::report();
  malloc_trim(0);
  fmt::print("{}: {} MB, {}", when, memoryInMb(), report.substr(report.rfind('\n', report.size() - 2) + 1));
}

}  // namespace

void benchDialogs(std::string_view word) {
  Session session(kWidth, kHeight);
  session.showLogin();
  tell("login");
  tapLogin();
  session.enterGame();
  pass(session, 2);
  tell("city");

  std::vector<std::pair<double, std::string>> slow;
  for (const std::string& name : DialogList::names()) {
    if (name.find(word) == name.npos) continue;
    const DialogSpec& spec = *DialogList::spec(name);
    session.longest = 0;
    timers().next([&] { DialogList::open(name, Args(spec.sample)); });
    for (const double end = Time::steady() + 0.15; Time::steady() < end;) session.step();   // also with what the answers bring
    slow.emplace_back(session.longest * 1000, name);
    if (DialogList::shown(name)) hostOf(spec.host).closeDialogByName(name);
  }
  std::ranges::sort(slow, std::greater());
  for (const auto& [milliseconds, name] : slow)
    if (milliseconds > kUpdate * 1000 / 2)
      fmt::print("  {:.1f} ms {}{}\n", milliseconds, name, milliseconds > kUpdate * 1000 ? "   stops the game" : "");
  tell(fmt::format("{} dialogs", slow.size()));
  doLogout();
  pass(session, 2);
  tell("logged out");
}
