// Tokens of an activity are taken from him or exchanged when it is over, so his items are counted again.
#include "game/core/session.h"
#include "game/player/activity.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"

namespace {

constexpr int kWithTokens[] = {111, 195, 196};             // those of an unrest follow it themselves

struct State {
  Scope& session;
  std::vector<int> running{};
};
SessionState<State> my;

void follow() {
  std::vector<int> running;
  std::ranges::copy_if(kWithTokens, std::back_inserter(running), Uinfo::checkActIsOpen);
  if (!std::ranges::includes(running, std::exchange(my->running, running))) refetch(my->session, {InfoType::ITEM});
}

const Loads entry{Loads::TOOLS, [] {
                    follow();
                    my->session.on(EventName::INFO_CHANGED, [](const Json& kind) {
                      if (kind.text() == InfoType::ACTIVITY.name) follow();
                    });
                  }};

}  // namespace
