// Seven days of tasks. They follow what a lord has and has done, and each day opens the next.
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/tasks/guide_types.h"
#include "server/activities.h"
#include "server/commands/tasks/progress.h"
#include "server/endings.h"
#include "server/ladder.h"
#include "server/purse.h"
#include "server/states.h"
#include "server/today.h"

namespace server {
namespace {

// Below this name, by activity, stand the ids of the tasks whose reward he has had.
constexpr const char* kTaken = "sevenDaysTaken";
using enum StepStatus::Id;

int64_t levelOf(const Player& player, const char* field) { return player.data("getPlayerInfo")[field].whole(); }

// What a sentence counts, and the screen where more of it is done.
struct Measure {
  // The number with which a goal begins; it goes back to the client in desc, together with the
  // amount needed.
  int64_t sentence;
  int way;
  // Worked out from the player's records at each call, so there is no progress of a task to be
  // saved or kept in step.
  int64_t (*done)(const Player&);
  // Goes out as task_type, and is 0 for all but the recharge.
  int64_t type = 0;
};
constexpr int64_t kRecharge = 1017;
// tasks() finds the measure by the sentence number of the goal, so a number used in the goals
// needs a row here.
constexpr Measure kMeasures[] = {
    {401, PANEL_GUIDE_TYPE::PANEL_MAPPVE, [](const Player& player) { return levelOf(player, "ulevel"); }},
    {402, PANEL_GUIDE_TYPE::PANEL_CITY, [](const Player& player) { return player.levelOf(BuildingType::PALACE); }},
    {403, PANEL_GUIDE_TYPE::PANEL_CHARGE, [](const Player& player) { return didInAll(player, Deed::Charged); }, kRecharge},
    {406, PANEL_GUIDE_TYPE::PANEL_CITY, [](const Player& player) { return didInAll(player, Deed::Recruited); }},
    {407, PANEL_GUIDE_TYPE::PANEL_WORLD, [](const Player& player) { return didInAll(player, Deed::BeatBandits); }},
    {408, PANEL_GUIDE_TYPE::PANEL_WORLD, [](const Player& player) { return player.data("getWildBattleWinLv")["atk_lv"].whole(); }},
    {409, PANEL_GUIDE_TYPE::PANEL_WORLD, [](const Player& player) { return didInAll(player, Deed::Gathered); }},
    {411, PANEL_GUIDE_TYPE::NONE, [](const Player& player) { return player.world["heroes"].size(); }},
    {412, PANEL_GUIDE_TYPE::PANEL_EQUIP_COMB, [](const Player& player) { return didInAll(player, Deed::Forged); }},
    {414, PANEL_GUIDE_TYPE::PANEL_TECH, [](const Player& player) { return player.data("getTechFinishedInfo").size(); }},
    {418, PANEL_GUIDE_TYPE::NONE, [](const Player& player) { return levelOf(player, "upower"); }}};

// Without a record of the activity the answer is 0, less than any day of the goals, so tasks()
// then has nothing Ready.
int64_t todayOf(const Player& player, int64_t activity) {
  const Json record = activityOf(player, activity);
  return record ? dayOf(player, record["startts"].whole()) : 0;
}

Json goals(const Player& player, int64_t activity) { return player.world[activity == 401 ? "sevenDays" : "sevenDaysAgain"]; }

// A task is called by its day, its page and its place there: 213.
Json tasks(const Player& player, int64_t activity) {
  constexpr int64_t kDay = 100, kPage = 10;
  // Ids are kept apart by activity, since both activities number their tasks in the same way.
  const Json taken = player.world[kTaken][std::to_string(activity)];
  const int64_t today = todayOf(player, activity);
  const Json prize = player.world["sevenDaysPrizes"].el(activityOf(player, activity)["avalue"].whole());
  Json all = Json::array();
  // Goals are nested as days, pages and tasks, and the ids come from the places alone. To move a
  // goal is to change its id, and with it what the ids already saved as taken stand for.
  for (int64_t day = 1; const Json& pages : goals(player, activity)) {
    for (int64_t page = 1; const Json& each : pages) {
      // The first entry of a page is its heading, which info() sends, so the task at place 1 is
      // the second entry.
      for (int64_t place = 1; place < each.size(); ++place) {
        const Json task = each.el(place + 1);
        const auto* const measure = std::ranges::find(kMeasures, task.el(1).whole(), &Measure::sentence);
        // Day 2, page 1, place 3 gives 200 + 10 + 3 = 213. With up to nine pages in a day and nine
        // tasks on a page the digits stay apart; page 1, place 11 would be the same as page 2,
        // place 1.
        const int64_t id = day * kDay + page * kPage + place, done = measure->done(player), need = task.el(2).whole();
        // Taken is asked first, since a task that was rewarded still meets its need. A need met
        // too early leaves the task Open: on day 2 a task of day 3 cannot be claimed, however much
        // he has done.
        const StepStatus::Id status = rows::has(taken, id) ? Taken : done >= need && day <= today ? Ready : Open;
        all.add(Json::map({{"day", day},
                           {"pos", page},
                           {"tid", id},
                           {"status", status},
                           {"desc", Json::array({task.el(1), said(need)}).write()},
                           {"do_count", done},
                           {"need_count", need},
                           {"link_info", measure->way},
                           {"task_type", measure->type},
                           {"reward", task.el(3).text() == "prize" ? prize : task.el(3)},
                           {"rand_seq", place}}));
      }
      ++page;
    }
    ++day;
  }
  return all;
}

// Sends the headings of the pages and the flat list of tasks side by side; day and pos tell which
// task belongs under which heading.
Json info(const Player& player, int64_t activity) {
  const Json record = activityOf(player, activity);
  if (!record) return refuse("活动已关闭");
  Json all = Json::array();
  for (int64_t day = 1; const Json& pages : goals(player, activity)) {
    for (int64_t page = 1; const Json& each : pages) all.add(Json::map({{"day", day}, {"pos", page++}, {"desc", Json::array({each.el(1)}).write()}}));
    ++day;
  }
  return ok(record["avalue"].whole(), todayOf(player, activity), all, tasks(player, activity));
}

// Only the id comes from the client. Status and reward are worked out here from the same list that
// info() sends.
Json claim(Player& player, int64_t activity, int64_t id) {
  const Json task = rows::find(tasks(player, activity), "tid", id);
  if (task["status"].whole() != Ready) return refuse("无法领取");
  // Noted as taken before the reward is given. The list is then built once more, so that the
  // answer shows the task as Taken.
  player.change(fmt::format("{}/{}", kTaken, activity), [&](Json& taken) { taken.add(id); });
  return ok(give(player, task["reward"]), Json::array({rows::find(tasks(player, activity), "tid", id)}));
}

// The activity is a template argument so that each instance is a plain function of the player, as
// the tables below hold them.
template <int64_t activity> bool calls(const Player& player) { return static_cast<bool>(rows::find(tasks(player, activity), "status", Ready)); }

// Leaves out what is already taken as well as tasks whose need is not met or whose day has not
// come.
template <int64_t activity> std::vector<std::string> rest(const Player& player) {
  std::vector<std::string> rewards;
  for (const Json& task : tasks(player, activity))
    if (task["status"].whole() == Ready) rewards.push_back(task["reward"].text());
  return rewards;
}

const Unclaimed unclaimed[] = {{401, "七日狂欢", rest<401>}, {402, "举国联欢", rest<402>}};
// These paths have to match the one that claim() builds from kTaken and the number of the
// activity.
const Fresh fresh[] = {{401, {"sevenDaysTaken/401"}}, {402, {"sevenDaysTaken/402"}}};
const RedSpot redSpots[] = {{401, calls<401>}, {402, calls<402>}};
const Command replies[] = {{"getAct401Info", [](Player& player, const Json&) { return info(player, 401); }},
                           {"getAct402Info", [](Player& player, const Json&) { return info(player, 402); }},
                           {"getAct401Reward", [](Player& player, const Json& arguments) { return claim(player, 401, arguments.el(1).whole()); }},
                           {"getAct402Reward", [](Player& player, const Json& arguments) { return claim(player, 402, arguments.el(1).whole()); }}};

}  // namespace
}  // namespace server
