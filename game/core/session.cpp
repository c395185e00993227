#include "game/core/session.h"

namespace {
std::vector<SessionPart*>& parts() {
  static std::vector<SessionPart*> all;                    // modules enter themselves before main() starts
  return all;
}
std::vector<Fn>& forgetters() {
  static std::vector<Fn> all;
  return all;
}
std::unique_ptr<Scope>& current() {
  static std::unique_ptr<Scope> scope;
  return scope;
}
}  // namespace

SessionPart::SessionPart() { parts().push_back(this); }
SessionPart::~SessionPart() { std::erase(parts(), this); }

void onForget(Fn call) { forgetters().push_back(std::move(call)); }
void forgetRun() {
  for (const Fn& call : forgetters()) call();
}

Scope& session() { return *current(); }

void renewSession() {
  if (current()) current()->end();
  for (SessionPart* part : parts()) part->drop();
  if (!current()) current() = std::make_unique<Scope>();
  for (SessionPart* part : parts()) part->make(*current());
}
