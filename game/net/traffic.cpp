/*
 * Passes each told frame to the one registered watcher, or drops it when there is none; a secret
 * frame loses its text first.
 */
#include "game/net/traffic.h"

#include "engine/log.h"
#include "game/core/session.h"

namespace {
struct State {
  Traffic::Watcher watcher{};
};
AppState<State> my;
}  // namespace

void Traffic::watch(Watcher watcher) { my->watcher = std::move(watcher); }
bool Traffic::watched() { return static_cast<bool>(my->watcher); }

void Traffic::tell(Frame frame) {
  if (!watched()) return;
  if (frame.secret) frame.text.clear();
  Errors::guarded("traffic", [&] { my->watcher(frame); }, Errors::Harm::Slight);
}
