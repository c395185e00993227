#include "game/campaign/progress.h"

#include <set>

#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/player/lord.h"
#include "game/player/vip.h"

namespace {

struct State {
  Scope& session;
  int next = 0;                                            // 0: not asked yet
  Json stars{}, starsForPlans{};
  std::set<int> plain{};                                   // chapters without missions on the side
};
SessionState<State> my;

Request progress() {
  return Request("getMissionInfo").tell(Tell::Toast).store([](const Reply& reply) {
    my->next = std::max(1, reply.el(2)["umid"].as<int>());
    my->stars = reply.el(3);
    my->starsForPlans = reply.el(4);
  });
}

}  // namespace

int campaign::next() { return my->next ? my->next : Uinfo::getMissionId() + 1; }

int campaign::starsOf(const Mission& mission) {
  const Json& stars = mission.kind() == Mission::Plans ? my->starsForPlans : my->stars;
  return std::clamp(rows::find(stars, "mid", mission.id())["star"].as<int>(), 0, kMostStars);
}

bool campaign::canSweep(const Mission& mission) {
  const bool won = mission.kind() == Mission::Plans || (mission.isLast() && mission.id() < next());
  return won && (starsOf(mission) == kMostStars || (mission.isLast() && UinfoInterface::checkVipSwapMission()));
}

int campaign::vipThatSweeps() {
  constexpr int kNever = 99;
  const Json all = ConfigData::rows("vip");
  const auto found = std::find_if(all.begin(), all.end(), [](const Json& row) { return row["swap_mission"].whole() == 1; });
  return found == all.end() ? kNever : (*found)["vip"].as<int>();
}

void campaign::fetch(Scope& scope, Fn then) {
  if (my->next) return then();
  ask(scope, progress().ended([then = std::move(then)](bool) { then(); }));
}
void campaign::fetchAgain(Scope& scope, Fn then) {
  ask(scope, progress(), [then = std::move(then)](const Reply&) { then(); });
}

// Their counters change with every visit, so only chapters without any are remembered.
void campaign::fetchSideMissions(Scope& scope, int chapter, std::function<void(const Json& byKind)> then) {
  if (my->plain.contains(chapter)) return then({});
  ask(scope, Request("getChapterAllSpecialMission", chapter).tell(Tell::Silent), [chapter, then = std::move(then)](const Reply& reply) {
    if (reply.el(2).size() == 0) my->plain.insert(chapter);
    then(reply.el(2));
  });
}

void campaign::won(const Mission& mission, int stars) {
  if (mission.kind() != Mission::Main || !my->next) return;
  if (mission.id() >= my->next) {
    my->next = mission.id() + 1;
    my->plain.erase(mission.chapter());
  }
  if (mission.isLast() && stars > starsOf(mission)) rows::put(my->stars, "mid", Json::map({{"mid", mission.id()}, {"star", stars}}));
}
