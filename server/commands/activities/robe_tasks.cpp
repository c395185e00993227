// Tasks of war: two of them earn a robe.
#include "game/core/rows.h"
#include "server/activities.h"
#include "server/deeds.h"
#include "server/endings.h"
#include "server/ladder.h"
#include "server/purse.h"

namespace server {
namespace {

// Measures a lord's deeds since the activity began against a table of tasks, and gives the reward
// once two tasks are finished. Progress is counted anew from the deeds at each request; only the
// claim is stored, as a flag. statusOf joins the two, and the claim, the red spot and the
// unclaimed reward all go by its answer.
constexpr int64_t kActivity = 138;
constexpr const char* kTaken = "robeTaken";
using enum StepStatus::Id;

// Kinds of tasks: what counts, where its numbers say how often, and which of these deeds do.
constexpr struct {
  int64_t kind;
  Deed::Id deed;
  // An index from 0 into the task's numbers. For kind 1 and the numbers 1,30,3 it is 2, so three
  // wins are needed, and counts takes only lords of level 30 or more.
  size_t need;
  bool (*counts)(int64_t of, const std::vector<int64_t>& numbers);
} kKinds[] = {{1, Deed::BeatLord, 2, [](int64_t level, const std::vector<int64_t>& numbers) { return level >= numbers[1]; }},
              {2, Deed::BeatTown, 1, [](int64_t level, const std::vector<int64_t>&) { return level > 0; }},
              {3, Deed::BeatBandits, 1, [](int64_t, const std::vector<int64_t>&) { return true; }},
              {4, Deed::BeatTown, 2, [](int64_t level, const std::vector<int64_t>&) { return level >= 16 && level <= 19; }},
              {5, Deed::BeatTown, 1, [](int64_t level, const std::vector<int64_t>&) { return level == 20 || level == 21; }}};

Json tasks(const Player& player) {
  const int64_t start = activityOf(player, kActivity)["startts"].whole();
  Json all = Json::array();
  for (const Json& task : player.world["robeTasks"]) {
    // Each kind in robeTasks must have its row in kKinds, since the row found is used directly.
    const auto& kind = *std::ranges::find(kKinds, task.el(1).whole(), &std::remove_cvref_t<decltype(kKinds[0])>::kind);
    const std::vector<int64_t> needed = numbers(task.el(2).text());
    // done is left uncapped for the comparison, while the client sees at most the need: 7 wins of
    // 5 show as 5 and finished.
    const int64_t need = needed.at(kind.need), done = didSince(player, start, kind.deed, [&](int64_t of) { return kind.counts(of, needed); });
    all.add(Json::map({{"id", all.size() + 1},
                       {"desc_type", task.el(1)},
                       {"require_do", task.el(2)},
                       {"do_count", std::min(done, need)},
                       {"need_count", need},
                       {"finish", done >= need ? 1 : 0}}));
  }
  return all;
}
StepStatus::Id statusOf(const Player& player) {
  constexpr int64_t kNeeded = 2;
  // The flag is asked first, for after the claim the tasks still count as finished and would make
  // the status Ready again.
  if (player.world[kTaken].flag()) return Taken;
  const Json all = tasks(player);
  return std::ranges::count_if(all, [](const Json& task) { return task["finish"].flag(); }) >= kNeeded ? Ready : Open;
}

Json claim(Player& player) {
  if (statusOf(player) != Ready) return refuse("未达成领取条件");
  // From here on statusOf answers Taken, so a second request is refused.
  player.world.set(kTaken, 1);
  return ok(give(player, player.world["robeReward"]));
}

const Unclaimed unclaimed{kActivity, "雪夜甄姬", [](const Player& player) {
                            // Makes a list with the reward once when it is ready but not fetched,
                            // and an empty list otherwise.
                            return std::vector<std::string>(statusOf(player) == Ready ? 1 : 0, player.world["robeReward"].text());
                          }};
const Fresh fresh{kActivity, {kTaken}};
const RedSpot redSpot{kActivity, [](const Player& player) { return statusOf(player) == Ready; }};
const Command replies[] = {
    {"getAct138Info",
     [](Player& player, const Json&) { return activityOf(player, kActivity) ? ok(tasks(player), statusOf(player)) : refuse("活动已关闭"); }},
    {"getAct138Reward", [](Player& player, const Json&) { return claim(player); }}};

}  // namespace
}  // namespace server
