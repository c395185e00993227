#include "game/heroes/washes.h"

#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/ui/countdown.h"

namespace {

void fetch();
struct State {
  Scope& session;
  int count = 0;
  Deadline next{session, fetch};
};
SessionState<State> my;

void fetch() {
  ask(my->session, Request("getHeroWashInfo").wait(Wait::Quiet).tell(Tell::Silent).once(), [](const Reply& reply) {
    const Json washes = reply.el(2);
    const int before = std::exchange(my->count, washes["cur_count"].as<int>());
    my->next.due(my->count < kMostFreeWashes ? washes["next_ts"].whole() : 0);
    if (my->count != before) EventCenter::dispatchEvent(EventName::HERO_WASH_UPDATE, my->count);
  });
}
const Loads entry{Loads::TOOLS, fetch};

}  // namespace

int freeWashes() { return my->count; }
