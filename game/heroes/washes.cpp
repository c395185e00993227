#include "game/heroes/washes.h"

#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/ui/countdown.h"

namespace {

struct State {
  Scope& session;
  Json record{};
  Deadline next{session, [] { fetchWashes(); }};
};
SessionState<State> my;

const Loads entry{Loads::TOOLS, [] { fetchWashes(); }};

}  // namespace

int freeWashes() { return my->record["cur_count"].as<int>(); }
int64_t nextFreeWash() { return my->record["next_ts"].whole(); }

void fetchWashes(Tell refusal) {
  ask(my->session, Request("getHeroWashInfo").wait(Wait::Quiet).tell(refusal).once(), [](const Reply& reply) { keepWashes(reply.el(2)); });
}

void keepWashes(const Json& record) {
  const bool isNew = record != my->record;
  my->record = record;
  my->next.due(freeWashes() < kMostFreeWashes ? nextFreeWash() : 0);
  if (isNew) EventCenter::dispatchEvent(EventName::HERO_WASH_UPDATE, freeWashes() >= kMostFreeWashes);
}
