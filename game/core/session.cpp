#include "game/core/session.h"

namespace {
std::vector<SessionPart*>& parts() {
  static std::vector<SessionPart*> all;                    // modules enter themselves before main() starts
  return all;
}
std::unique_ptr<Scope>& current() {
  static std::unique_ptr<Scope> scope;
  return scope;
}
}  // namespace

SessionPart::SessionPart() { parts().push_back(this); }
SessionPart::~SessionPart() { std::erase(parts(), this); }

Scope& session() { return *current(); }

void renewSession() {
  if (current()) current()->end();
  for (SessionPart* part : parts()) part->drop();
  if (!current()) current() = std::make_unique<Scope>();
  for (SessionPart* part : parts()) part->make(*current());
}
