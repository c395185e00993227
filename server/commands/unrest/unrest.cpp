#include "server/commands/unrest/unrest.h"

#include <cmath>

#include "game/core/dice.h"
#include "game/net/pushes.h"
#include "game/world/land.h"
#include "game/world/terrain.h"
#include "server/activities.h"
#include "server/bonuses.h"
#include "server/changes.h"
#include "server/clock.h"
#include "server/endings.h"
#include "server/people.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr const char *kDeeds = "unrestDeeds", *kPlans = "unrestPlans";   // kPlans: of those that have been planned, with the times of then
constexpr Event kHelps = EventName::USER_BUFF_PUSH;
constexpr int kFirstSpell = 18401, kLastSpell = 18406;     // helps for a few minutes, and what hinders

// The tyrant is the same for all: his time, his soldiers, and when he fell.
const Player& keeperOf(const Player& player, int64_t id) { return id == Unrest::Tyrant ? *player.everybody : player; }
Player& keeperOf(Player& player, int64_t id) { return id == Unrest::Tyrant ? *player.everybody : player; }
bool isForAll(Unrest::Id id, std::string_view what) { return id == Unrest::Tyrant && what != "score" && what != "bought"; }

bool meets(const Player& player, const Json& plan) { return plan && player.profile().level() >= plan["level"].whole(); }
Json planOf(const Player& player, Unrest::Id id) {
  const std::string name = std::to_string(id);
  const Json next = player.world["unrest"][name], planned = keeperOf(player, id).world[kPlans][name];
  return !meets(player, next) ? Json() : planned ? planned : next;
}
int64_t endOf(const Json& plan) { return plan["steps"].el(plan["steps"].size()).el(2).whole(); }

struct Step {
  int64_t number = 0, from = 0, until = 0;                 // until 0: all are over
};
Step stepOf(const Player& player, Unrest::Id id) {
  const Json plan = planOf(player, id);
  Step step{.from = plan["startts"].whole()};
  for (const Json& row : plan["steps"]) {                  // who has been beaten goes before his time
    const int64_t end = row.el(2).whole(), beaten = deed(player, id, row.el(1).text()).whole();
    step = {row.el(1).whole(), step.until ? step.until : step.from, beaten ? beaten : end};
    if (step.until > player.now()) return step;
  }
  return {};
}

Json activity(const Player& player, Unrest::Id id) {
  const Json plan = planOf(player, id);
  const Step step = stepOf(player, id);
  if (step.until == 0) return {};
  const int64_t told = id == Unrest::Tyrant ? step.from : step.until;
  return Json::map({{"aid", id},
                    {"startts", plan["startts"]},
                    {"endts", endOf(plan)},
                    {"avalue", fmt::format("{},{},{}", step.number, told, plan["army"].whole())}});
}

}  // namespace

void followUnrest(Player& player) {
  constexpr int64_t kMostOfADay = 72000;                   // who comes each evening meets it each time, and nobody twice a day
  for (const std::string& name : player.world["unrest"].fields()) {
    const int64_t id = std::stoll(name);
    Player& keeper = keeperOf(player, id);
    Json next = player.world["unrest"][name], planned = keeper.world[kPlans][name];
    if (!meets(player, next)) continue;
    const int64_t end = endOf(planned);
    if (!planned || (end <= player.now() && next["startts"].whole() >= std::max(end, planned["startts"].whole() + kMostOfADay))) {
      if (planned) {
        endNow(player, id);                                // while its plan is still known
        next.remove("score");                              // nobody has done anything in the new one
      }
      keeper.set(kPlans, name, planned = next);
    }
    runs(player, Json::map({{"aid", id}, {"startts", planned["startts"]}, {"endts", endOf(planned)}}));
  }
}

Unrest unrestNow(const Player& player, Unrest::Id id) { return {activity(player, id)}; }
int64_t stepEnds(const Player& player, Unrest::Id id) { return stepOf(player, id).until; }
int64_t stepBegan(const Player& player, Unrest::Id id) { return stepOf(player, id).from; }

int64_t foughtFor(const Player& player, Unrest::Id id) {
  const Json plan = planOf(player, id);
  const int64_t start = plan["startts"].whole();
  int64_t end = start;
  for (const Json& row : plan["steps"]) {
    const int64_t step = row.el(1).whole();
    const bool isOver = id == Unrest::South ? step >= SouthStep::Ends : id == Unrest::Tyrant && step == TyrantStep::Slain;
    if (!isOver) end = row.el(2).whole();
  }
  return std::max<int64_t>(0, std::min(player.now(), end) - start);
}

int campAt(const Player& player, Spot spot) {
  const float lot = lotOf(spot, 40);
  const auto runs = [&](Unrest::Id id, std::initializer_list<int> steps) { return std::ranges::count(steps, stepOf(player, id).number) > 0; };
  if (lot < 0.2f) return runs(Unrest::Bandits, {1, 2}) ? unrestNow(player, Unrest::Bandits).army() : LandType::BANDITS;
  if (lot < 0.4f && runs(Unrest::South, {SouthStep::Runs, SouthStep::RunsOn})) return lot < 0.25f ? LandType::SOUTHERN_ELITE : LandType::SOUTHERNERS;
  if (lot >= 0.4f && lot < 0.5f && runs(Unrest::Snowmen, {1})) return LandType::SNOWMAN;
  if (lot >= 0.5f && lot < 0.7f && runs(Unrest::Traitors, {1})) return LandType::TRAITORS;
  constexpr std::pair<float, int> kRare[] = {{0.97f, LandType::BANDITS}, {0.98f, LandType::POWDER_TRAIN}, {0.99f, LandType::FLEEING_BOSS}};
  const auto* const found = std::ranges::find_if(kRare, [lot](const auto& kind) { return lot < kind.first; });
  return found == std::end(kRare) ? LandType::FIRST_GENERAL : found->second;
}

bool tyrantHolds(const Player& player, Spot spot) {
  const int step = spot == Spot::capital() ? unrestNow(player, Unrest::Tyrant).step() : 0;
  return step == TyrantStep::Vanguard || step == TyrantStep::Master;
}

Json deed(const Player& player, Unrest::Id id, std::string_view what) {
  const Json deeds = (isForAll(id, what) ? *player.everybody : player).world[kDeeds][std::to_string(id)];
  return deeds["since"] == planOf(player, id)["startts"] ? deeds[what] : Json();
}

void keepDeed(Player& player, Unrest::Id id, std::string_view what, const Json& value) {
  Player& keeper = isForAll(id, what) ? *player.everybody : player;
  const Json since = planOf(player, id)["startts"];
  keeper.change(fmt::format("{}/{}", kDeeds, static_cast<int>(id)), [&](Json& deeds) {
    if (!deeds || !(deeds["since"] == since)) deeds = Json::map({{"since", since}});
    deeds.set(what, value);
  });
}

int64_t scoreOf(const Player& player, Unrest::Id id) { return planOf(player, id)["score"].whole() + deed(player, id, "score").whole(); }
void score(Player& player, Unrest::Id id, int64_t more) { keepDeed(player, id, "score", deed(player, id, "score").whole() + more); }

namespace {

bool isSouthern(int landType) { return landType == LandType::SOUTHERNERS || landType == LandType::SOUTHERN_ELITE; }

void cast(Player& player, int first) {                     // one of three: those that help have odd numbers, the others hinder
  constexpr int64_t kLasts = 300;
  give(player, fmt::format("500|{}", first + 2 * roll(0, (kLastSpell - kFirstSpell) / 2)));
  player.push(kHelps, ownBuffs(player).write());
  pushAt(player, player.now() + kLasts + 1, kLandsChanged);              // his castle shows it meanwhile
}

}  // namespace

void hasBeaten(Player& player, int landType) {
  constexpr struct {
    int landType;
    Unrest::Id of;
    int64_t score;
  } kWorth[] = {{LandType::SOUTHERNERS, Unrest::South, 5},
                {LandType::SOUTHERN_ELITE, Unrest::South, 15},
                {LandType::SNOWMAN, Unrest::Snowmen, 1},
                {LandType::TRAITORS, Unrest::Traitors, 10}};
  for (const auto& worth : kWorth)
    if (worth.landType == landType)
      score(player, worth.of, isSouthern(landType) ? std::llround(static_cast<double>(worth.score) * southernLoot(player)) : worth.score);
  if (isSouthern(landType)) cast(player, kFirstSpell);
}

bool hasFled(const Player& player, int landType, Spot camp) {
  constexpr int kSeed = 41;
  return isSouthern(landType) && static_cast<double>(lotOf(camp, kSeed)) < southernEscapes(player);
}

bool bewitch(Player& player) {
  const int step = unrestNow(player, Unrest::South).step();
  if (step != SouthStep::Runs && step != SouthStep::RunsOn) return false;
  Json left = Json::array();
  for (const Json& help : ownBuffs(player))
    if (const int64_t id = help["buffid"].whole(); id < kFirstSpell || id > kLastSpell || id % 2 == 0) left.add(help);
  player.setData("getUserBuffInfo", left);
  cast(player, kFirstSpell + 1);
  return true;
}

int southernSpell(const Player& player) {
  for (int spell = kFirstSpell; spell <= kLastSpell; ++spell)
    if (ownBuffRate(player, spell) > 0) return spell % 2 ? 1 : 2;
  return 0;
}

void rewardVictors(Player& player, int64_t state, int step) {              // whether or not they were there
  const bool isMaster = step == TyrantStep::Master;
  const std::string drops = player.world["tyrantDrops"].el(isMaster ? 2 : 1)["defeat"].text();
  const auto reward = [&](Player& lord) {
    if (lord.profile().state() != state) return;
    sendGift(lord, "董卓之乱",
             isMaster ? "本国已讨平董卓，全国主公均有奖励，奖励已随信送到，请主公收下。"
                      : "本国已击败董卓军前锋吕布，全国主公均有奖励，奖励已随信送到，请主公收下。",
             drops);
  };
  reward(player);
  for (const Json& each : others(player))
    if (Player* const other = lord(player, each["uid"].whole())) reward(*other);
}

void hasKilled(Player& player, int64_t soldiers) {
  constexpr int64_t kForAPoint = 100;
  const int step = unrestNow(player, Unrest::Tyrant).step();
  if (step != TyrantStep::Vanguard && step != TyrantStep::Master) return;                // somebody else was quicker
  const std::string army = fmt::format("killed{}", step);
  const int64_t killed = deed(player, Unrest::Tyrant, army).whole() + soldiers;
  keepDeed(player, Unrest::Tyrant, army, killed);
  score(player, Unrest::Tyrant, soldiers / kForAPoint);
  if (killed < planOf(player, Unrest::Tyrant)["soldiers"].whole()) return;
  keepDeed(player, Unrest::Tyrant, std::to_string(step), player.now());
  rewardVictors(player, player.profile().state(), step);
  player.everybody->push(kActivitiesChanged);
}

}  // namespace server
