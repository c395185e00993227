/*
 * Keeps a count per item for the session; an item that was never set counts as 0, and portrait()
 * and bubble() give empty records.
 */
#include "game/player/holdings.h"

#include <map>

#include "game/core/session.h"

namespace {
struct State {
  Scope& session;
  std::map<int, int64_t> counts{};
};
SessionState<State> my;
}  // namespace

int64_t Holdings::count(int item) {
  const auto found = my->counts.find(item);
  return found == my->counts.end() ? 0 : found->second;
}

void Holdings::set(int item, int64_t count) { my->counts[item] = count; }
Json Holdings::portrait(int64_t) { return {}; }
Json Holdings::bubble(int64_t) { return {}; }
