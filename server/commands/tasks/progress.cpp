#include "server/commands/tasks/progress.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/net/pushes.h"
#include "game/player/hero.h"
#include "server/clock.h"
#include "server/commands/city/city.h"
#include "server/commands/march/raids.h"
#include "server/commands/tasks/welcome.h"
#include "server/heroes.h"
#include "server/pieces.h"
#include "server/purse.h"
#include "server/states.h"

namespace server {
namespace {

constexpr int kMain = 0, kBeatLord = 1001, kForgingOfMany = 1010, kOfTheMap = 10;
constexpr Event kTasks = EventName::TASK_PUSH, kLevelReward = EventName::TASK_LEVEL_UP_PUSH;
constexpr const char *kSteps = "tasks", *kTold = "getAllTaskInfo", *kWon = "wonForTask", *kSeen = "cityGoneAt";

using Need = std::vector<int64_t>;

int64_t levelAt(const Player& player, int64_t pos) {
  constexpr int64_t kFields = 100;
  return pos < kFields ? player.levelOf(pos) : rows::find(player.world["plots"], "building_pos", pos)["building_level"].whole();
}
int64_t begun(const Player& player, int64_t pos) {         // the palace takes long, and his tasks go on meanwhile
  int64_t level = levelAt(player, pos);
  for (const Json& job : player.data("getBuildingTeamInfo"))
    if (pos == BuildingType::PALACE && job["isused"].flag() && job["building_pos"].whole() == pos)
      level = std::max(level, job["building_level"].whole());
  return level;
}
int64_t bestField(const Player& player, int64_t type) {
  int64_t best = 0;
  for (const Json& plot : player.world["plots"])
    if (plot["building_type"].whole() == type) best = std::max(best, plot["building_level"].whole());
  return best;
}
int64_t hasFields(const Player& player, const Need& need) { // "1|2" leads to the second dwelling, but any two will do
  const auto isBuilt = [&](const Json& plot) { return plot["building_type"].whole() == need[0] && plot["building_level"].whole() > 0; };
  return std::ranges::count_if(player.world["plots"], isBuilt) >= need.at(1) ? 1 : 0;
}
int64_t knows(const Player& player, const Need& need) { return rows::find(player.data("getTechFinishedInfo"), "tid", need[0]) ? 1 : 0; }
int64_t isOpen(const Player& player, const Need& need) { return rows::find(player.world["plots"], "building_pos", need[0])["is_unlock"].whole(); }
int64_t wears(const Player& player, const Need& need) { return pieces(player, EQUIPMENT, need[0]).size() ? 1 : 0; }
int64_t hasWon(const Player& player, const Need& need) { return player.data("getPlayerInfo")["mission"]["umid"].whole() > need[0] ? 1 : 0; }
int64_t levelOfHero(const Player& player, const Need& need) {          // of his best one, where he doesn't have that one
  if (const Json hero = heroRow(player, need[0])) return hero["h_lv"].whole();
  int64_t best = 0;
  for (const Json& hero : player.world["heroes"]) best = std::max(best, hero["h_lv"].whole());
  return best;
}
int64_t serves(const Player& player, const Need& need) { return Hero{heroRow(player, need[0])}.duty() == Duty::Army ? 1 : 0; }

// How far he is, and which of the task's numbers he has to reach; without one, once will do. Kinds that aren't here are deeds.
struct Measure {
  int type;
  int64_t (*done)(const Player&, const Need&);
  size_t target = 0;
};
constexpr Measure kMeasures[] = {
    {1, [](const Player& player, const Need& need) { return levelAt(player, need[0]); }, 2},
    {2, hasFields},
    {5, hasWon},
    {21, knows},
    {23, serves},
    {25, knows},
    {31, wears},
    {28, [](const Player& player, const Need&) { return int64_t{player.profile().level()}; }, 1},
    {34, [](const Player& player, const Need& need) { return int64_t{player.data("getWildBattleWinLv")["atk_lv"].whole() >= need[0]}; }},
    {36, [](const Player& player, const Need&) { return player.world["heroes"].size(); }, 1},
    {103, [](const Player& player, const Need& need) { return begun(player, need[0]); }, 2},
    {104, isOpen},
    {kBeatLord,
     [](const Player& player, const Need&) { return int64_t{didInAll(player, Deed::BeatLord) > 0 && player.world[kSeen].whole() <= player.now()}; }},
    {1002, [](const Player& player, const Need&) { return std::min<int64_t>(1, didOf(player, Deed::Recruited, SoldierType::FOOT)); }},
    {1005, hasWon},
    {1006, [](const Player& player, const Need& need) { return didOf(player, Deed::BeatBandits, need[0]); }, 2},
    {1007, [](const Player& player, const Need& need) { return didOf(player, Deed::Recruited, need[0]); }, 2},
    {1008, levelOfHero, 2},
    {1009, [](const Player& player, const Need& need) { return bestField(player, need[0]); }, 2},
    {kForgingOfMany, [](const Player& player, const Need& need) { return didOf(player, Deed::Forged, need[0]); }, 2},
    {100031, [](const Player& player, const Need&) { return std::min<int64_t>(1, player.profile().office()); }},
};

Json rowOf(const Player& player, const Json& guide) {
  const int type = guide["type"].as<int>();
  const std::string text = type == kBeatLord ? preyOf(player)["castle_id"].text() : guide["typeneed"].text();
  const Need need = text.empty() ? Need{0} : numbers(text, '|');
  const auto measure = std::ranges::find(kMeasures, type, &Measure::type);
  const bool isDeed = measure == std::end(kMeasures);
  const int64_t done = isDeed ? didOf(player, type, need[0]) : measure->done(player, need);
  const size_t target = isDeed ? 0 : measure->target;
  const int64_t wanted = target ? need.at(target - 1) : 1;
  return Json::map({{"step", guide["step"]},
                    {"gtype", guide["gtype"]},
                    {"type", type},
                    {"typeneed", text},
                    {"finished", done < wanted ? 0 : 1},
                    {"doValue", std::min(done, wanted)},
                    {"needValue", target ? text : "1"}});
}

// Whether his state has reached a goal of the map before any other.
bool isFirst(Player& player, const Json& step) {
  constexpr const char* kFirst = "firstStates";            // by step
  const Json own = player.profile().state();
  if (const Json first = player.everybody->world[kFirst][step.text()]) return first == own;
  player.everybody->set(kFirst, step.text(), own);
  return true;
}

Json after(const Json& guide) {                            // the next of its line
  Json next;
  for (const Json& row : ConfigData::rows("guide"))
    if (row["gtype"] == guide["gtype"] && row["step"].whole() > guide["step"].whole() && (!next || row["step"].whole() < next["step"].whole()))
      next = row;
  return next;
}

// The main line may have been changed since he got a task of it: then he goes on with the next.
void followChanges(Player& player) {
  Json steps = Json::array();
  for (const Json& step : player.world[kSteps])
    if (ConfigData::find("guide", step.whole()))
      steps.add(step);
    else if (const Json next = after(Json::map({{"gtype", kMain}, {"step", step}})))
      steps.add(next["step"]);
  if (!(steps == player.world[kSteps])) player.world.set(kSteps, steps);
}

// Which lines begin with the end of a main task: one after the other, each when he has what it asks for.
constexpr struct Beginning {
  int64_t main, first;
} kBeginnings[] = {{167, 1310},   {169, 1210}, {177, 1410}, {183, 1110}, {189, 1510},
                   {193, 100000}, {201, 1610}, {270, 1710}, {285, 1810}, {295, 1910}};

bool isOnLine(const Json& steps, int64_t first) {
  const auto line = [](int64_t step) { return ConfigData::row("guide", step)["gtype"]; };
  return std::ranges::any_of(steps, [&](const Json& step) { return line(step.whole()) == line(first); });
}

// What the script of a task brings, and only the server can give: upgrades that run by themselves, and a second queue for a week.
void bring(Player& player, const std::string& script) {
  const std::vector<std::string> steps = fields(script, ';');
  if (std::ranges::count(steps, "5|1")) give(player, "23|30");
  if (std::ranges::count(steps, "5|4")) lendSecondTeam(player, 7);
}

// While he fights, clients open no reward, and afterwards only that of a lone task. With several he is told once more when he is back.
const Hears wins{{Deed::WonMission}, [](Player& player, const Told&) {
                   if (player.world[kSteps].size() > 1) player.world.set(kWon, 1);
                 }};
const Later back{"taskAfterFight", [](Player& player, const Json&) {
                   const Json now = tasksOf(player);
                   const auto waits = [](const Json& task) { return task["gtype"].whole() == kMain && task["finished"].flag(); };
                   if (std::ranges::any_of(now, waits)) player.push(kTasks, Json::array({now}).write());
                 }};

// Before a reward covers the map he sees that the city is gone. His tasks are looked at whenever something has happened.
const Later cityIsGone{"cityIsGone", [](Player&, const Json&) {}};
const Hears cityGoes{{Deed::BeatLord}, [](Player& player, const Told&) {
                       constexpr int64_t kLook = 6;
                       player.world.set(kSeen, player.now() + kLook);
                       cityIsGone.at(player, player.now() + kLook);
                     }};

}  // namespace

Json tasksOf(Player& player) {
  followChanges(player);
  Json all = Json::array();
  for (const Json& step : player.world[kSteps]) {
    Json row = rowOf(player, ConfigData::row("guide", step.whole()));
    if (row["gtype"].whole() == kOfTheMap && row["finished"].flag() && isFirst(player, step)) row.set("finished", 2);
    all.add(row);
  }
  player.setData(kTold, all);
  return all;
}

// The campaign comes earlier with the script of a task, and stays from its end on.
bool isGuidedTo(const Player& player, int64_t milestone) {
  constexpr int64_t kCampaign = 250;
  const int64_t guided = player.world["guided"].whole();
  if (milestone != kCampaign || guided >= milestone) return guided >= milestone;
  return std::ranges::any_of(ConfigData::rows("guide"), [guided](const Json& guide) {
    return guide["gtype"].whole() == kMain && guide["step"].whole() <= guided && std::ranges::count(fields(guide["onget"].text(), ';'), "5|3");
  });
}

Json finishedTask(Player& player, int64_t step) {
  return rows::find(tasksOf(player), "step", step)["finished"].flag() ? ConfigData::row("guide", step) : Json();
}

void endTask(Player& player, int64_t step) {
  const Json guide = ConfigData::row("guide", step);
  Json steps = Json::array();
  for (const Json& other : player.world[kSteps])
    if (other.whole() != step) steps.add(other);
  const Json next = after(guide);
  if (next) {
    steps.add(next["step"]);
    bring(player, next["onget"].text());
  }
  for (const auto& [main, first] : kBeginnings)
    if (step == main && !isOnLine(steps, first)) steps.add(first);
  player.world.set(kSteps, steps);
  if (guide["gtype"].whole() != kMain) return;
  player.world.set("guided", std::max(step, player.world["guided"].whole()));
  player.world.set(kWon, 0);
  welcome(player, "task", step);
}

void remindOfTask(Player& player) {
  if (player.world[kWon].flag()) back.at(player, player.now() + 1);
}

void followTasks(Player& player) {
  followPower(player);
  followStateTasks(player);
  const Json told = player.data(kTold), level = player.data("getPlayerInfo")["ulevel"], before = player.world["toldLevel"];
  if (!told) return;                                       // he hasn't asked yet
  if (const Json now = tasksOf(player); !(now == told)) player.push(kTasks, Json::array({now}).write());
  player.world.set("toldLevel", level);
  for (int64_t reached = before.whole() + 1; before && reached <= level.whole(); ++reached) welcome(player, "level", reached);
  if (before && level.whole() > before.whole() && player.world["levelReward"].whole() <= level.whole()) player.push(kLevelReward);
}

}  // namespace server
