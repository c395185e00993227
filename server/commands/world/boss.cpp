// The boss of the world, the same for everybody: each lord strikes him once a day, the others weaken him too. His end opens an area.
#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/net/pushes.h"
#include "game/player/hero.h"
#include "server/clock.h"
#include "server/commands/battle/fights.h"
#include "server/commands/tasks/welcome.h"
#include "server/commands/world/lands.h"
#include "server/fight.h"
#include "server/purse.h"
#include "server/today.h"

namespace server {
namespace {

constexpr Event kBossChanged = EventName::WORLD_BOSS_UPD;
constexpr const char *kBoss = "worldBoss", *kAttack = "worldBossAttack";

int64_t strength(const Player& player) { return player.everybody->world[kBoss]["sumBlood"].whole(); }

void weaken(Player& player, int64_t soldiers) {
  player.everybody->set(kBoss, "sumBlood", std::max<int64_t>(0, strength(player) - soldiers));
  player.everybody->push(kBossChanged);
}

// Other lords do their part.
const Later others{"bossStruck", [](Player& everybody, const Json&) {
                     constexpr int64_t kPause = 1800, kSoldiers = 24000;
                     if (strength(everybody) == 0) return;
                     weaken(everybody, kSoldiers);
                     others.at(everybody, everybody.now() + kPause);
                   }};

Json info(Player& player, const Json&) {
  if (strength(player) == 0 || isNewcomer(player)) return refuse("");
  Json boss = player.everybody->world[kBoss];
  boss.set("atkCount", doneToday(player, kAttack));
  return ok(boss);
}

Json strike(Player& player, const Json& arguments) {
  const std::vector<int64_t> heroes = numbers(arguments.el(1).text());
  const Json all = player.world["heroes"];
  const auto isThere = [&](int64_t id) { return Hero{rows::find(all, "h_id", id)}.duty() == Duty::Army && std::ranges::count(heroes, id) == 1; };
  if (strength(player) == 0) return refuse("首领已撤退");
  if (doneToday(player, kAttack) > 0) return refuse("今日次数已用完");
  if (heroes.empty() || !std::ranges::all_of(heroes, isThere)) return refuse("请选择武将");

  const Json boss = player.everybody->world[kBoss];
  const int64_t number = nextFight(player);
  constexpr int kNamed = 10001;                            // as a lord is, by his own name
  const Troops own = troopsOf(player, heroes), guard = troopsOf(Json::map({{"t", kNamed}, {"s", -1}, {"n", boss["name"]}}), boss["heroes"].text());
  Json log = fight("boss", own, grown(guard, powerOf(own) * 3 / 2), number);  // no army alone beats him
  int64_t killed = 0;
  for (const Json& hero : log["hero_info"]["def_hero"]) killed += hero["h_blood_before"].whole() - hero["h_blood"].whole();
  constexpr int64_t kForSilver = 2, kForExperience = 200, kBrave = 20;   // soldiers; who is weak is paid for his courage
  const int64_t level = player.profile().level(), next = ConfigData::find("lv_role", level)["role_exp"].whole();
  log.set("rob_info", give(player, fmt::format("1|{},11|{}", killed / kForSilver + 100 * level, killed / kForExperience + next / kBrave)));
  keepFight(player, number, log);
  countToday(player, kAttack);
  weaken(player, killed);
  return ok(log);
}

const Command replies[] = {
    {"getWorldBossInfo", info}, {"atkWorldBoss", strike}, {"getWorldMap", [](Player& player, const Json&) { return ok(areasOf(player)); }}};

}  // namespace

Json areasOf(const Player& player) {
  constexpr int64_t kWaits = -1, kForCastles = 2;
  Json all = Json::array();
  for (Json area : player.data("getWorldMap")) {
    if (area["open"].whole() == kWaits && strength(player) == 0) area.set("open", kForCastles);
    all.add(area);
  }
  return all;
}

}  // namespace server
