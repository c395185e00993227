/*
 * Holds the server's record of free washes for the session and asks again when the next one is
 * due. Every record goes through keepWashes, which also resets the deadline; at twelve there is
 * nothing to wait for.
 */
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

void awaitNext() { my->next.due(freeWashes() < kMostFreeWashes ? nextFreeWash() : 0); }

const Loads entry{Loads::TOOLS, [] { fetchWashes(); }};

}  // namespace

int freeWashes() { return my->record["cur_count"].as<int>(); }
int64_t nextFreeWash() { return my->record["next_ts"].whole(); }

void fetchWashes(Tell refusal) {
  Request question("getHeroWashInfo");
  question.wait(Wait::Quiet).tell(refusal).once().failed(awaitNext);         // what it missed is asked for again
  ask(my->session, std::move(question), [](const Reply& reply) { keepWashes(reply.el(2)); });
}

void keepWashes(const Json& record) {
  // Compared before the old record is overwritten, so an unchanged answer resets the deadline but
  // sends no event.
  const bool isNew = record != my->record;
  my->record = record;
  awaitNext();
  if (isNew) EventCenter::dispatchEvent(EventName::HERO_WASH_UPDATE, freeWashes() >= kMostFreeWashes);
}
