#include "game/world/war_groups.h"

#include <optional>

#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/player/player_events.h"
#include "game/ui/countdown.h"
#include "game/ui/managers.h"
#include "game/world/world.h"

namespace {

struct State {
  Scope& session;
  Json all = Json::array();
  std::optional<Deadline> next{};
};
SessionState<State> my;

int64_t firstEnd() {
  int64_t first = 0;
  for (const Json& group : my->all)
    if (const int64_t end = group["end_ts"].whole(); end > 0 && (first == 0 || end < first)) first = end;
  return first;
}

void awaitFight() {
  constexpr int64_t kFights = 5;                           // seconds, until the server has done with a group
  const int64_t end = firstEnd();
  my->next->due(end ? end + kFights : 0);
}

void take(const Json& groups) {
  const auto isGone = [&](const Json& old) { return !rows::find(groups, "gtid", old["gtid"].whole()); };
  const bool hasFought = std::ranges::any_of(my->all, isGone);
  my->all = groups;
  awaitFight();
  if (!hasFought) return;
  EventCenter::dispatchEvent(EventName::HERO_BACK);
  EventCenter::dispatchEvent(EventName::NATION_WAR_END);
}

const Loads entry{Loads::WORLD, [] {
                    my->next.emplace(my->session, [] { WarGroups::fetch(); });
                    WarGroups::fetch();
                  }};

}  // namespace

Json WarGroups::at(const Json& castleId) {
  Json found = Json::array();
  for (const Json& group : my->all)
    if (group["aim_pos"].whole() == castleId.whole()) found.add(group);
  return found;
}

void WarGroups::fetch(Fn then) {
  Request question("getAllGroups");
  question.wait(Wait::Quiet).failed(awaitFight);           // what it missed is asked for again
  ask(my->session, std::move(question), [then = std::move(then)](const Reply& reply) {
    take(reply.el(2));
    if (then) then();
  });
}

void WarGroups::declare(Scope& scope, const Json& land) {
  yesno(scope, {.text = runs("对这个地点发起国战么？")}, [land] {
    ask(my->session, Request("createAtkGroup", Land{land}.castleId()), [land](const Reply&) {
      fetch();
      World::refresh();
      openDialog("cst_nw_info", land);
    });
  });
}
