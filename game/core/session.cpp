#include "game/core/session.h"

namespace {
std::vector<SessionPart*>& parts() {
  static std::vector<SessionPart*> all;                    // modules enter themselves before main() starts
  return all;
}
std::vector<RunPart*>& runParts() {
  static std::vector<RunPart*> all;
  return all;
}
std::unique_ptr<Scope>& current() {
  static std::unique_ptr<Scope> scope;
  return scope;
}
}  // namespace

SessionPart::SessionPart() { parts().push_back(this); }
SessionPart::~SessionPart() { std::erase(parts(), this); }

RunPart::RunPart() { runParts().push_back(this); }
RunPart::~RunPart() { std::erase(runParts(), this); }

void forgetRun() {
  for (RunPart* part : runParts()) part->drop();
}

Scope& session() { return *current(); }

void renewSession() {
  if (current()) current()->end();
  for (SessionPart* part : parts()) part->drop();
  if (!current()) current() = std::make_unique<Scope>();
  for (SessionPart* part : parts()) part->make(*current());
}
