/*
 * Holds the lists in which modules enter themselves: session parts, forgetters and loading work by
 * step. renewSession ends the session's scope first and drops the states afterwards, so endings
 * still find the states they use; a dropped state is made anew at its next use.
 */
#include "game/core/session.h"

#include <map>

#include "engine/scheduler.h"

namespace {
// A static inside a function is made at the first call, so modules can enter themselves in
// whatever order their files are initialised.
std::vector<SessionPart*>& parts() {
  static std::vector<SessionPart*> all;                    // modules enter themselves before main() starts
  return all;
}
std::vector<Fn>& forgetters() {
  static std::vector<Fn> all;
  return all;
}
std::vector<Fn>& worksOf(Loads::Step step) {
  static std::map<Loads::Step, std::vector<Fn>> all;
  return all[step];
}
Fn& wayOut() {
  static Fn way;
  return way;
}
}  // namespace

SessionPart::SessionPart() { parts().push_back(this); }
SessionPart::~SessionPart() { std::erase(parts(), this); }

void onForget(Fn call) { forgetters().push_back(std::move(call)); }
void forgetRun() {
  for (const Fn& call : forgetters()) call();
}

Scope& session() {
  static Scope scope;
  return scope;
}

void renewSession() {
  session().end();
  for (SessionPart* part : parts()) part->drop();
}

Loads::Loads(Step step, Fn work) { worksOf(step).push_back(std::move(work)); }
const std::vector<Fn>& Loads::of(Step step) { return worksOf(step); }

// Puts the former way back when it goes, so nested ones must end in reverse order.
Leaves::Leaves(Fn way) : before(std::exchange(wayOut(), std::move(way))) {}
Leaves::~Leaves() { wayOut() = std::move(before); }
void doLogout() { timers().next(wayOut()); }
