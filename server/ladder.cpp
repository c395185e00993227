#include "server/ladder.h"

#include "game/core/rows.h"
#include "server/activities.h"
#include "server/endings.h"
#include "server/purse.h"
#include "server/today.h"

namespace server {
namespace {

bool isReady(const LadderStep& step) { return step.isReached && !step.isTaken; }
constexpr const char* kClaimed = "claimed";                // of each activity, the steps

}  // namespace

Ladder::Ladder(int64_t itsActivity, const char* title, std::function<int64_t(const Player&)> far, Steps steps)
    : Ladder(itsActivity, title, [far = std::move(far)](const Player& player, int64_t) { return far(player); }, steps) {}
Ladder::Ladder(int64_t itsActivity, const char* title, std::function<int64_t(const Player&, int64_t)> far, Steps steps)
    : activity(itsActivity), howFar(std::move(far)), renewed(steps) {
  const Fresh entry{activity, {fmt::format("{}/{}", kClaimed, activity)}};
  const RedSpot redSpot{activity, [ladder = *this](const Player& player) { return std::ranges::any_of(ladder.steps(player), isReady); }};
  const Unclaimed rest{activity, title,
                       [ladder = *this](const Player& player) {
                         std::vector<std::string> rewards;
                         for (const LadderStep& step : ladder.steps(player))
                           if (isReady(step)) rewards.push_back(step.reward);
                         return rewards;
                       },
                       renewed == EachDay};
}

int64_t Ladder::markOf(const Player& player, int64_t step) const {
  constexpr int64_t kDay = 100;
  return renewed == EachDay ? step + kDay * (dayOf(player, activityOf(player, activity)["startts"].whole()) - 1) : step;
}

std::vector<LadderStep> Ladder::steps(const Player& player) const {
  std::vector<LadderStep> all;
  const std::string name = std::to_string(activity);
  for (const Json& row : player.world["ladders"][name]) {
    LadderStep step{.id = std::ssize(all) + 1, .need = row.el(1).whole(), .reward = row.el(2).text()};
    step.have = have(player, step.id);
    step.isReached = step.have >= step.need;
    step.isTaken = step.isReached && rows::has(player.world[kClaimed][name], markOf(player, step.id));
    all.push_back(std::move(step));
  }
  return all;
}

Json Ladder::claim(Player& player, int64_t id) const {
  const std::vector<LadderStep> all = steps(player);
  const auto step = std::ranges::find(all, id, &LadderStep::id);
  if (step == all.end() || !isReady(*step)) return {};
  player.change(fmt::format("{}/{}", kClaimed, activity), [&](Json& ids) { ids.add(markOf(player, id)); });
  return give(player, step->reward);
}

Json Ladder::answer(Player& player, int64_t id) const {
  const Json gain = claim(player, id);
  return gain ? ok(gain) : refuse("无法领取");
}

bool Ladder::hasAll(const Player& player) const { return std::ranges::all_of(steps(player), &LadderStep::isTaken); }

}  // namespace server
