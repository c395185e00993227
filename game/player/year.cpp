#include "game/player/year.h"

#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"

namespace {

struct State {
  Scope& session;
  Json time{};
};
SessionState<State> my;

void keep(const Json& time) {
  my->time = time;
  EventCenter::dispatchEvent(EventName::SEASON_UPDATE);
}

const Loads entry{Loads::WORLD, [] {
                    onDecoded(my->session, EventName::SEASON_PUSH, keep);
                    my->session.on(EventName::PROCESS_ACTIVE, [](const Json&) { Year::fetch(); });
                    Year::fetch();
                  }};

}  // namespace

Json Year::now() { return my->time; }
int Year::season() { return my->time["open"].whole() == 1 ? my->time["season"].as<int>() : 0; }
void Year::fetch(Fn then) {
  ask(my->session, Request("getCurrentSeasonDay").quiet(), [then = std::move(then)](const Reply& reply) {
    keep(reply.el(2));
    if (then) then();
  });
}
