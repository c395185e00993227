#include "game/buildings/materials.h"

#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/net/ask.h"

namespace {

struct State {
  Scope& session;
  Materials::News now{};
};
SessionState<State> my;

Json reservation(int64_t pos, Materials::Status status) {
  const Json row = rows::find(my->now.reserved, "pos", pos);
  return Materials::Queue{row}.status() == status ? row : Json();
}

}  // namespace

void Materials::fetch(Scope& scope) {
  ask(scope, Request("getUserPeopleInfo").wait(Wait::Box).store([](const Reply& reply) { take({reply.el(2), reply.el(3), reply.el(4)}); }));
}

void Materials::take(const News& news) {
  for (const auto part : {&News::people, &News::queues, &News::reserved})
    if (news.*part) my->now.*part = news.*part;
  EventCenter::dispatchEvent(EventName::MATERIALS_CHANGED);
}
void Materials::addQueue(const Json& queue) {
  Json all = my->now.queues;
  rows::put(all, "pos", queue);
  take({.queues = all});
}
void Materials::forget() { my->now = {}; }

Materials::People Materials::people() { return {my->now.people}; }

Json Materials::queues() {
  Json all = Json::array();
  for (const Json& queue : my->now.queues) {               // what it had made before a reserved production began still lies there
    const Json before = reservation(Queue{queue}.pos(), Done);
    all.add(before ? before : queue);
  }
  return all;
}
Json Materials::reservedAt(int64_t pos) { return reservation(pos, Working); }
int Materials::working() {
  return static_cast<int>(std::ranges::count_if(queues(), [](const Json& queue) { return Queue{queue}.status() == Working; }));
}

Item Materials::productOf(const Json& queue) {
  const Items made = getRewardTable(queue["out_put"]);
  return made.empty() ? Item() : made.front();
}
